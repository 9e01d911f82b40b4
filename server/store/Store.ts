import { Calls } from "./Calls";
import { Codes } from "./Codes";
import { Database } from "./Database";
import { OneTimeTokens } from "./OneTimeTokens";
import { SignIns } from "./SignIns";
import { Users } from "./Users";
import { Visits } from "./Visits";

/** Everything the server keeps: the database, and one member for each kind of record. */
export class Store extends Database {
  readonly users = new Users(this);
  readonly signIns = new SignIns(this);
  readonly codes = new Codes(this);
  readonly tokens = new OneTimeTokens(this);
  readonly calls = new Calls(this);
  readonly visits = new Visits(this);
}
