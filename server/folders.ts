import path from "node:path";

const root = path.resolve(import.meta.dirname, "..");

export const clientFolder = path.join(root, "dist", "client");
export const soundFolder = path.join(root, "sounds", "packages");
export const contentFolder = path.join(root, "content");
