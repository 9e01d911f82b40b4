/*
 * Joins the tables of the server into one object that is itself the database. Each member gets
 * that same object, so their writes share one connection, and a single `change` can span several
 * kinds of record and fail or succeed as a whole.
 */
import { Announcements } from "./Announcements";
import { Attributes } from "./Attributes";
import { Calls } from "./Calls";
import { Codes } from "./Codes";
import { Database } from "./Database";
import { Lists } from "./Lists";
import { Medleys } from "./Medleys";
import { Nominations } from "./Nominations";
import { OneTimeTokens } from "./OneTimeTokens";
import { References } from "./References";
import { SignIns } from "./SignIns";
import { SongFiles } from "./SongFiles";
import { Songs } from "./Songs";
import { Users } from "./Users";
import { Visits } from "./Visits";

/** Everything the server keeps: the database, and one member for each kind of record. */
export class Store extends Database {
  /**
   * Field initialisers run after the constructor of `Database` has finished, so the members
   * receive a base that is already set up.
   */
  readonly users = new Users(this);
  readonly signIns = new SignIns(this);
  readonly codes = new Codes(this);
  readonly tokens = new OneTimeTokens(this);
  readonly calls = new Calls(this);
  readonly visits = new Visits(this);
  readonly songs = new Songs(this);
  readonly medleys = new Medleys(this);
  readonly lists = new Lists(this);
  readonly attributes = new Attributes(this);
  readonly references = new References(this);
  readonly nominations = new Nominations(this);
  readonly announcements = new Announcements(this);
  readonly songFiles = new SongFiles(this);
}
