import "./accounts";
import "./lists";
import "./music";
import "./references";
import "./staff";
import "./support";
import "./user";
import "./visits";
