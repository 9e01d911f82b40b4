/*
 * Configures Vite for developing and building the client. While developing, Vite serves the page
 * and passes the listed routes on to the server.
 */
import tailwindcss from "@tailwindcss/vite";
import react from "@vitejs/plugin-react";
import path from "node:path";
import { defineConfig } from "vite";
import { fillPage } from "./server/http/page";
import { readSettings } from "./server/settings";

const port = Number(process.env.PORT ?? 3000);
/**
 * With the default port the page is on 3000 and the server on 3001.
 */
const server = `http://localhost:${port + 1}`;

/**
 * Since `root` is the client folder, `dist/client` lies outside it, and Vite empties such a folder
 * only when `emptyOutDir` says so.
 */
export default defineConfig({
  root: path.resolve(import.meta.dirname, "client"),
  publicDir: path.resolve(import.meta.dirname, "client/public"),
  plugins: [
    react(),
    tailwindcss(),
    {
      name: "settings",
      apply: "serve",
      // Applies while serving only; a build leaves the page unfilled.
      transformIndexHtml: (page) => fillPage(page, readSettings().client),
    },
  ],
  build: {
    outDir: path.resolve(import.meta.dirname, "dist/client"),
    emptyOutDir: true,
    manifest: true,
    license: { fileName: "licenses.md" },
    target: "es2022",
    assetsInlineLimit: 2048,
  },
  server: {
    port,
    strictPort: true,
    // The server stands on the next port while Vite serves the page.
    proxy: Object.fromEntries(
      [
        "/data",
        "/audio/",
        "/fetch-",
        "/a2",
        "/centri",
        "/disablesw",
        "/manifest.webmanifest",
        "/opensearch.xml",
        "/privacy-policy.json",
        "/terms-document.html",
        "/typeform-survey.html",
      ].map((route) => [route, { target: server, ws: route === "/data" }]),
    ),
  },
});
