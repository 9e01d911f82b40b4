import type { Accounts } from "./accounts/Accounts";
import type { Clock } from "./Clock";
import type { GuardedFetch } from "./http/guardedFetch";
import type { Limits } from "./accounts/Limits";
import type { Log } from "./Log";
import type { Mailer } from "./mail/Mailer";
import type { Folders } from "./folders";
import type { Settings } from "./settings";
import type { Store } from "./store/Store";

/** What the server's parts work with; tests pass their own. */
export interface Services {
  settings: Settings;
  folders: Folders;
  clock: Clock;
  store: Store;
  accounts: Accounts;
  limits: Limits;
  mailer: Mailer;
  /** Reads addresses that users give, and refuses those of private networks. */
  fetchOutside: GuardedFetch;
  log: Log;
}
