/** Subjects and texts of the mails that the server writes. */
export const texts = {
  // The 15 minutes are only told here, not enforced, so they must match how long a code is
  // accepted. The same goes for the times in the texts below.
  code: (code: string) => ({
    subject: `${code} is your Quaver Mill login code`,
    text: `Your login code is:

${code}

Enter it on the page where you asked for it. It can be used for 15 minutes.

If you didn't ask for a code, you can ignore this email. Please don't give the code to anybody.`,
  }),

  // `accounts.requestPasswordReset` builds the link from the site's address and a `reset` token.
  reset: (link: string) => ({
    subject: "Set your Quaver Mill password",
    text: `To choose a new password, open this link within a day:

${link}

If you didn't ask for it, you can ignore this email: your password stays as it is.`,
  }),

  verification: (link: string) => ({
    subject: "Confirm your email address for Quaver Mill",
    text: `To confirm that this address is yours, open this link within three days:

${link}`,
  }),

  // The account keeps its old address until a `newEmail` token is used in `accounts.signIn`.
  newAddress: (link: string) => ({
    subject: "Confirm your new email address for Quaver Mill",
    text: `To use this address for your Quaver Mill account from now on, open this link within a day:

${link}

If you didn't ask for it, you can ignore this email.`,
  }),

  // A `deletion` token only signs the page in; the account goes with the separate call of
  // `deleteAccount`.
  deletion: (link: string) => ({
    subject: "Delete your Quaver Mill account",
    text: `To go to the page where you can delete your account, open this link within a day:

${link}

Deletion is permanent. If you didn't ask for it, you can ignore this email: nothing is deleted.`,
  }),
};
