/*
 * Prepares the project and keeps its processes running together. Packages and sounds come first,
 * and the client build too unless --dev is given, when Vite serves the page beside a watched
 * server. The children share one fate: as soon as one exits or a signal arrives, end stops the
 * rest.
 */
import { spawn } from "node:child_process";
import path from "node:path";
import { ensureInstalled, root, runScript } from "./ready.mjs";

const development = process.argv.includes("--dev");

ensureInstalled();
if (runScript("sounds/build.ts") !== 0) process.exit(1);
if (!development && runScript("tools/buildClient.ts") !== 0) process.exit(1);

const children = development
  ? [
      node(["--watch-preserve-output", "--watch", "--import", "tsx", "server/start.ts"], developmentServer()),
      node([path.join("node_modules", "vite", "bin", "vite.js")], {
        ...process.env,
        // The configuration is bundled before it is read, so it needs no file extensions.
        VITE_CONFIG_NATIVE_IGNORE_WARNING: "true",
      }),
    ]
  : [node(["--import", "tsx", "server/start.ts"], process.env)];

function node(args, env) {
  return spawn(process.execPath, args, { cwd: root, stdio: "inherit", env });
}

/** Vite serves the page at the address people open; the server stands behind it. */
function developmentServer() {
  const port = Number(process.env.PORT ?? 3000);
  return {
    ...process.env,
    PORT: String(port + 1),
    ROOT_URL: `http://localhost:${port}`,
    QM_DEVELOPMENT: "1",
  };
}

let ending = false;
/**
 * The first call decides the exit code. Children stopped here emit "exit" and call this again,
 * which the flag turns away.
 */
function end(code) {
  if (ending) return;
  ending = true;
  process.exitCode = code;
  for (const child of children) if (child.exitCode === null) child.kill("SIGTERM");
}
// A child ended by a signal has a null code, which counts as 0.
for (const child of children) child.on("exit", (code) => end(code ?? 0));
for (const signal of ["SIGINT", "SIGTERM"]) process.on(signal, () => end(0));
