/*
 * Registers the calls with which users change their own record: lists of codes, preferences, band
 * presets, name and address. A schema parses the argument first, and the handler then changes the
 * record inside `store.users.update`, where a throw carries the refusal to the caller. The
 * handlers that send mail are registered with `outside: true` and wrap their token write in
 * `store.change` themselves. They store a token, build a link around it and hand `mailOut` a
 * callback that can spend the token again.
 */
import { z } from "zod";
import { preferenceSettings } from "../../imports/user/preferenceSettings";
import { MethodError } from "../../types/MethodError";
import { bandField } from "../../types/schemas/fields";
import { timeSignatures } from "../../types/TimeSignature";
import { mailOut } from "../mail/mailOut";
import { texts } from "../mail/texts";
import { emailExists } from "./accounts";
import { emailField, nameFields } from "./emailField";
import { method, noArgument, writingMethod } from "./method";

/**
 * The sizes are compared with the length of the JSON text, so quotes, brackets and member names
 * count too.
 */
const mostPresets = 1000;
const largestBand = 30_000;
const largestPreference = 2000;
const longestPresetName = 80;

const Code = z.string().min(1).max(100);
const PresetId = z.string().min(1).max(100);

writingMethod("user.milestones.record", Code, ({ user, store }, code) =>
  store.users.update(user._id, ({ milestones }) => addOnce(milestones, code)),
);

// Puts a new list in place of the old one, so the next recorded code starts from nothing.
writingMethod("user.milestones.resetAll", noArgument, ({ user, store }) =>
  store.users.update(user._id, (doc) => (doc.milestones = [])),
);

writingMethod("user.hiddenMessages.add", Code, ({ user, store }, code) =>
  store.users.update(user._id, ({ profile }) => addOnce(profile.hiddenMessages, code)),
);

writingMethod("user.announcements.read", Code, ({ user, store }, code) =>
  store.users.update(user._id, ({ profile }) => addOnce(profile.announcementsRead, code)),
);

/**
 * Changes the list in place, so it must be the one inside the document that `update` hands out.
 * Repeated calls leave one entry, and the order of first arrival stays.
 */
function addOnce(list: string[], entry: string): void {
  if (!list.includes(entry)) list.push(entry);
}

const PreferenceValue = z.union([z.boolean(), z.number(), z.string(), z.array(z.string()), z.null()]);

writingMethod(
  "user.preferences.set",
  z.object({ key: z.string(), value: PreferenceValue }),
  ({ user, store }, { key, value }) => {
    // Looks at own keys only. With `in`, inherited names such as "constructor" would pass as
    // settings.
    if (!Object.hasOwn(preferenceSettings, key))
      throw new MethodError("bad-request", "This setting is not known to the server. Please reload.");
    // A string of 1998 plain letters makes 2000 characters with its quotes and is still saved; one
    // more letter is refused.
    if (JSON.stringify(value).length > largestPreference)
      throw new MethodError("bad-request", "This setting is too long to be saved");
    store.users.update(user._id, ({ profile }) => (profile.preferences[key] = value));
  },
);

/**
 * Turns null into undefined, so that a member sent as null counts as not sent. It does not clear
 * what is stored.
 */
const absent = z.null().transform(() => undefined);

/** A preset may come with only the members that have changed. */
const Preset = z.object({
  _id: PresetId,
  name: z
    .string()
    .transform((name) => name.slice(0, longestPresetName))
    .or(absent)
    .optional(),
  timeSignature: z.enum(timeSignatures).or(absent).optional(),
  band: bandField.or(absent).optional(),
  builtInId: PresetId.or(absent).optional(),
});

// Adds a preset or changes the stored one with the same id. Merging is by whole members: a given
// band replaces the stored band entirely, while a member left out keeps its stored value.
writingMethod("user.bandPresets.upsert", Preset, ({ user, store }, preset) => {
  if (preset.band && JSON.stringify(preset.band).length > largestBand)
    throw new MethodError("bad-request", "This preset is too large to be saved");
  // Without this step `Object.assign` would copy undefined over stored values. From { _id: "a",
  // name: null } only the id is left, so the stored name survives.
  const given = Object.fromEntries(Object.entries(preset).filter(([, value]) => value !== undefined));
  store.users.update(user._id, ({ bandPresets }) => {
    const stored = bandPresets.find(({ _id }) => _id === preset._id);
    // The limit holds for new presets only. A user who already has 1000 can still change each of
    // them.
    if (stored) Object.assign(stored, given);
    else if (bandPresets.length < mostPresets) bandPresets.push({ ...given, _id: preset._id });
    else throw new MethodError("bad-request", "You have too many presets. Please delete some first.");
  });
});

writingMethod(
  "user.bandPresets.delete",
  z.object({ presetId: PresetId }),
  ({ user, store }, { presetId }) => {
    // The band is taken from the preset before it leaves the list, because the songs and medleys
    // need it afterwards. An unknown id ends the call quietly, so deleting twice does no harm.
    const preset = user.bandPresets.find(({ _id }) => _id === presetId);
    if (!preset) return;
    // The user was promised that songs with the preset go on sounding the same; default bands are just reset.
    if (!presetId.startsWith("d:")) {
      store.attributes.replacePreset(user._id, presetId, preset.band);
      store.medleys.replacePreset(user._id, presetId, preset.band);
    }
    store.users.update(user._id, (doc) => {
      doc.bandPresets = doc.bandPresets.filter(({ _id }) => _id !== presetId);
    });
  },
);

// Only reads, so it is registered with `method` and not with `writingMethod`.
method(
  "user.bandPresets.countSongsWithPreset",
  z.object({ presetId: PresetId }),
  ({ user, store }, { presetId }) => store.attributes.countWithPreset(user._id, presetId),
);

// `nameFields` has already trimmed the names and refused an empty first name. Assigning just these
// members leaves the rest of the profile as it was.
writingMethod("user.setName", z.object(nameFields), ({ user, store }, names) =>
  store.users.update(user._id, ({ profile }) => Object.assign(profile, names)),
);

method(
  "user.addEmail",
  z.object({ email: emailField }),
  async (context, { email }) => {
    const { user, store, limits, settings } = context;
    const owner = store.users.findByEmail(email);
    // The user's own address passes this test; only one that belongs to another account is
    // refused.
    if (owner && owner._id !== user._id) throw emailExists();
    // Counted after the check above, so a refused address uses up nothing, and before the token,
    // so a user over the limit leaves none behind.
    limits.use("mail", user._id);
    // The new address is kept with the token. The user's record stays unchanged in this call.
    const token = store.change(() => store.tokens.add("newEmail", user._id, email));
    const link = `${settings.rootUrl}/change-email/${token}`;
    await mailOut(context, { kind: "newAddress", to: email, ...texts.newAddress(link) }, () =>
      store.tokens.spend(token),
    );
  },
  { outside: true },
);

method(
  "user.sendAccountDeletionConfirmationEmail",
  noArgument,
  async (context) => {
    const { user, store, limits, settings } = context;
    limits.use("mail", user._id);
    const token = store.change(() => store.tokens.add("deletion", user._id));
    const link = `${settings.rootUrl}/delete-account/${token}`;
    // Goes to the first address of the record, which must therefore have at least one.
    const to = user.emails[0]!.address;
    await mailOut(context, { kind: "deletion", to, ...texts.deletion(link) }, () =>
      store.tokens.spend(token),
    );
  },
  { outside: true },
);
