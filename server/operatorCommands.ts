/*
 * Carries out what an operator types at the command line. `runCommand` picks an entry of
 * `commands` by the first word and gives it the remaining words; the entry returns the text to
 * show, or throws a `CommandError` that says what is wrong. Writes go through `store.change`, so
 * the commands can work on the same database file as a running server. The helpers at the end turn
 * missing words and unknown addresses into such errors.
 */
import { readFileSync } from "node:fs";
import path from "node:path";
import { roleNames } from "../imports/roles/permissionTables";
import { newRecordId } from "../types/newRecordId";
import { AnnouncementSchema } from "../types/schemas/AnnouncementSchema";
import { loadSongFiles } from "./content/loadSongFiles";
import { mailOut } from "./mail/mailOut";
import { texts } from "./mail/texts";
import { makeBackup } from "./Maintenance";
import { checked } from "./methods/checked";
import type { Services } from "./Services";
import type { StoredUser } from "./store/StoredUser";

/**
 * The few services that commands use. A caller can thus bring its own store without a whole
 * server.
 */
type OperatorServices = Pick<Services, "settings" | "store" | "mailer" | "log">;

interface Command {
  usage: string;
  does: string;
  /** Gives what to tell the operator. */
  run(services: OperatorServices, words: string[]): string | Promise<string>;
}

/** What is wrong with a command, in words for the operator. */
export class CommandError extends Error {}

/**
 * The keys are the words an operator types first. An entry added here also appears in the usage
 * text.
 */
const commands: Record<string, Command> = {
  role: {
    usage: "role <address> [-]<role>",
    does: `gives a role, or takes it with "-": ${roleNames.join(", ")}`,
    run({ store, log }, [address, word]) {
      const user = userOf(store, address);
      // "-admin" gives the role "admin", which differs from the typed word, so `gives` is false
      // and the role is taken away.
      const role = required(word, "Which role?").replace(/^-/, "");
      const gives = role === word;
      if (!(roleNames as readonly string[]).includes(role))
        throw new CommandError(`There is no role "${role}", only ${roleNames.join(", ")}`);
      store.change(() =>
        store.users.update(user._id, (doc) => {
          // The role is taken out first in both cases, so giving it twice leaves one entry:
          // ["admin", "metrics"] given "admin" becomes ["metrics", "admin"].
          doc.roles = [...doc.roles.filter((each) => each !== role), ...(gives ? [role] : [])];
        }),
      );
      log.info("role changed", { user: user._id, role, gives });
      return `${address} ${gives ? "now has" : "no longer has"} the role "${role}"`;
    },
  },
  announce: {
    usage: "announce <file.json> | announce end <id>",
    does: "publishes an announcement, ends one",
    run({ store }, [word, id]) {
      const now = new Date(store.clock.now());
      // The word "end" is taken before file names, so a file called just that has to be given with
      // a path.
      if (word === "end") {
        const announcement = store.announcements.find(required(id, "Which announcement?"));
        if (!announcement) throw new CommandError(`There is no announcement "${id}"`);
        // The record stays in the store and merely gets a hiding time. The other members are
        // passed along because `write` replaces the whole record.
        store.change(() => store.announcements.write({ ...announcement, hideAt: now }));
        return "Ended";
      }
      const record: unknown = JSON.parse(readFileSync(required(word, "Which file?"), "utf8"));
      // The order matters: a posting time from the file would win over now, while the new id comes
      // last and so wins over one from the file. A record that fails the check throws before
      // anything is written.
      const announcement = { postedAt: now, ...checked(AnnouncementSchema, record), _id: newRecordId() };
      store.change(() => store.announcements.write(announcement));
      return `Published as ${announcement._id}`;
    },
  },
  songs: {
    usage: "songs <folder>",
    does: "makes the songs of a folder public",
    run: (services, [folder]) => `${loadSongFiles(services, required(folder, "Which folder?"))} songs loaded`,
  },
  verify: {
    usage: "verify <address>",
    does: "mails a link that confirms the address",
    async run(services, [address]) {
      const { store, settings } = services;
      const user = userOf(store, address);
      // The token must be stored before the mail goes out, as the link in it is of no use without
      // it.
      const token = store.change(() => store.tokens.add("verification", user._id));
      const to = user.emails[0]!.address;
      const text = texts.verification(`${settings.rootUrl}/verify-email/${token}`);
      await mailOut(services, { kind: "verification", to, ...text }, () => store.tokens.spend(token));
      return "Mailed";
    },
  },
  backup: {
    usage: "backup [file]",
    does: "copies the database, also while the server runs",
    async run({ store, settings }, [word]) {
      // Colons and dots are awkward in file names, so 10:20:30.000Z becomes 10-20-30-000Z.
      const time = new Date(store.clock.now()).toISOString().replace(/[:.]/g, "-");
      // A relative name counts from the working directory. The answer shows the full path, so the
      // operator can find the file.
      const file = path.resolve(word ?? path.join(settings.dataFolder, `backup-${time}.db`));
      await makeBackup(store, file);
      return `Written to ${file}`;
    },
  },
};

/**
 * The longest usage has 40 characters, so 42 keeps the descriptions in one column. A longer one
 * would need a larger number.
 */
const usage = Object.values(commands)
  .map(({ usage, does }) => `  npm run admin -- ${usage.padEnd(42)} ${does}`)
  .join("\n");

export async function runCommand(services: OperatorServices, [name, ...words]: string[]): Promise<string> {
  // Own keys only, so that "constructor" is no command. No word at all and an unknown word both
  // end in the usage text.
  const command = name !== undefined && Object.hasOwn(commands, name) ? commands[name] : undefined;
  if (!command) throw new CommandError(`Commands:\n${usage}`);
  return command.run(services, words);
}

/**
 * Addresses are looked up trimmed and in small letters, while the error repeats the address as it
 * was typed.
 */
function userOf(store: OperatorServices["store"], address: string | undefined): StoredUser {
  const user = store.users.findByEmail(required(address, "Whose address?").trim().toLowerCase());
  if (!user) throw new CommandError(`No account has the address ${address}`);
  return user;
}

/**
 * An empty word counts as missing too.
 */
function required(word: string | undefined, question: string): string {
  if (!word) throw new CommandError(question);
  return word;
}
