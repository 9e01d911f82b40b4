/** The release that this client and server are of: a release number and a point number. */
export const currentVersion = "408.0";
