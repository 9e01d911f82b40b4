import { createHash } from "node:crypto";
import {
  copyFileSync,
  existsSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from "node:fs";
import path from "node:path";
import { brotliCompressSync } from "node:zlib";
import { build } from "vite";
import { getAllAudioPackageURLs } from "../imports/audio/samples/AudioPackageLoader";

const root = path.resolve(import.meta.dirname, "..");
const served = path.join(root, "dist", "client");
const next = path.join(root, "dist", "client-next");
const former = path.join(root, "dist", "client-former");
const stampFile = path.join(root, "dist", "client-inputs");
const inputs = ["client", "imports", "platform", "types", "vite.config.ts", "package-lock.json"];

// The configuration is read through tsx, which needs no file extensions.
process.env.VITE_CONFIG_NATIVE_IGNORE_WARNING = "true";

/** Builds the client when any file it is made from has changed since. */
async function buildClient(): Promise<void> {
  const stamp = fingerprint();
  if (existsSync(stampFile) && readFileSync(stampFile, "utf8") === stamp) return;
  console.log("Building the client …");
  await build({
    root: path.join(root, "client"),
    configFile: path.join(root, "vite.config.ts"),
    logLevel: "warn",
    build: { outDir: next },
  });
  await buildServiceWorker(next);
  packFiles(next);
  keepFormerFiles();
  // The server goes on serving the former build until the new one is whole.
  rmSync(former, { recursive: true, force: true });
  if (existsSync(served)) renameSync(served, former);
  renameSync(next, served);
  rmSync(former, { recursive: true, force: true });
  writeFileSync(stampFile, stamp);
}

/** Open pages of the former build still load parts of it on demand. Those of the one before are gone. */
function keepFormerFiles(): void {
  const list = ".vite/former-files.json";
  const listed = path.join(served, list);
  const older = existsSync(listed) ? (JSON.parse(readFileSync(listed, "utf8")) as string[]) : [];
  const assets = path.join(served, "assets");
  const kept = (existsSync(assets) ? readdirSync(assets) : []).filter(
    (name) => !older.includes(name) && !existsSync(path.join(next, "assets", name)),
  );
  for (const name of kept) copyFileSync(path.join(assets, name), path.join(next, "assets", name));
  writeFileSync(path.join(next, list), JSON.stringify(kept));
}

/** The worker of the offline mode, which must know every file of the build. */
async function buildServiceWorker(folder: string): Promise<void> {
  const files = readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile() && entry.name !== "index.html" && !entry.name.startsWith("."))
    .map((entry) => "/" + path.relative(folder, path.join(entry.parentPath, entry.name)))
    .filter((file) => !file.startsWith("/.vite/"));
  const name = createHash("sha256").update(files.sort().join()).digest("hex").slice(0, 16);
  const sounds = getAllAudioPackageURLs();
  await build({
    configFile: false,
    logLevel: "warn",
    publicDir: false,
    define: { CLIENT_BUILD: JSON.stringify({ files, sounds, name }) },
    build: {
      outDir: folder,
      emptyOutDir: false,
      lib: {
        entry: path.join(root, "platform/offline/serviceWorker.ts"),
        formats: ["iife"],
        name: "serviceWorker",
        fileName: () => "sw.js",
      },
    },
  });
}

/** Leaves a packed copy beside each text file, for the server to send. */
function packFiles(folder: string): void {
  for (const name of readdirSync(folder, { recursive: true, encoding: "utf8" })) {
    if (!/\.(js|css|svg|json|wasm)$/.test(name)) continue;
    const file = path.join(folder, name);
    const text = readFileSync(file);
    if (text.length > 1000) writeFileSync(`${file}.br`, brotliCompressSync(text));
  }
}

function fingerprint(): string {
  const hash = createHash("sha256");
  const add = (file: string) => hash.update(file).update(readFileSync(path.join(root, file)));
  for (const input of inputs) {
    if (path.extname(input)) {
      add(input);
      continue;
    }
    const files = readdirSync(path.join(root, input), { recursive: true, withFileTypes: true })
      .filter((entry) => entry.isFile() && !/\.test\.tsx?$/.test(entry.name))
      .map((entry) => path.relative(root, path.join(entry.parentPath, entry.name)));
    files.sort().forEach(add);
  }
  return hash.digest("hex");
}

await buildClient();
