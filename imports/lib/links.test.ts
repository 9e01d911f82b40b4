/*
 * Checks the two gatekeepers for addresses: one falls back to the library, the other to nothing.
 */
import { expect, test } from "vitest";
import { safeExternalUrl, safeInternalPath } from "./links";

test("only paths of this site are followed after a sign-in", () => {
  expect(safeInternalPath("/app/songs/x?list=y#z")).toBe("/app/songs/x?list=y#z");
  const elsewhere = [
    "//evil.example",
    "/\\evil.example",
    "/\t/evil.example",
    "https://evil.example",
    "app",
    "",
  ];
  // Undefined is the case of no path being given at all.
  for (const path of [...elsewhere, undefined]) expect(safeInternalPath(path)).toBe("/app");
});

test("only web pages are linked to", () => {
  expect(safeExternalUrl("https://example.org/a?b")).toBe("https://example.org/a?b");
  // The parser trims the leading space, so the second still counts as a script; "/app" has no
  // scheme and doesn't parse alone.
  for (const address of ["javascript:alert(1)", " javascript:alert(1)", "data:text/html,x", "/app", null])
    expect(safeExternalUrl(address)).toBeUndefined();
});
