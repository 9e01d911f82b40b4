import { makeStub } from "./makeStub";

/** Gives the number of the user's songs that play with the preset. */
export const rpcCountSongsUsingBandPreset = makeStub<{ presetId: string }, number>(
  "user.bandPresets.countSongsWithPreset",
);
export const rpcUpdateUserName = makeStub<{ firstName: string; lastName: string }>("user.setName");
/** The offset is in minutes. */
export const rpcUpdateTZ = makeStub<{ utcOffset: number; timeZone: string }>("user.setTimeZone");
export const rpcSubmitChangeOfEmail = makeStub<{ email: string }>("user.addEmail");
export const rpcSendAccountDeletionConfirmationEmail = makeStub("user.sendAccountDeletionConfirmationEmail");
