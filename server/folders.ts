import path from "node:path";

const root = path.resolve(import.meta.dirname, "..");

/** What the server reads besides its data; tests bring their own. */
export interface Folders {
  /** The built client. */
  client: string;
  /** The audio packages. */
  sounds: string;
  content: string;
}

export const folders: Folders = {
  client: path.join(root, "dist", "client"),
  sounds: path.join(root, "sounds", "packages"),
  content: path.join(root, "content"),
};
