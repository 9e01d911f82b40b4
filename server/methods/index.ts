import "./lists";
import "./music";
import "./references";
import "./user";
