/*
 * Runs the tests of the listed folders in Node, without a browser DOM.
 */
import { defineConfig } from "vitest/config";

export default defineConfig({
  test: {
    include: ["{types,imports,platform,server,client,sounds,tools}/**/*.test.{ts,tsx}"],
    environment: "node",
    testTimeout: 20_000,
  },
});
