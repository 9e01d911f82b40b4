// @vitest-environment jsdom
import type { ErrorEvent } from "@sentry/browser";
import { expect, test } from "vitest";
import { breadcrumbFilter, reportFilter } from "./filters";

// Needs a real DOM, because the filter looks up the song's link, name and label from the clicked
// element.
test("a click is told in words, and the contact form is nobody's business", () => {
  document.body.innerHTML = `<a class="songIndexItem-link" href="/app/songs/aaaabbbbccccdddd1">
    <b class="songIndexItem-name">Old Joe Clark</b><i class="songIndexItem-label">in A</i></a>`;
  // The click lands on the name inside the link, so the filter has to climb to the link itself.
  const event = { target: document.querySelector("b") };
  const click = (message: string) => breadcrumbFilter({ category: "ui.click", message }, { event })?.message;
  expect(click("div#app > div.songIndexList.not-a-list > a.songIndexItem-link > b")).toBe(
    "Song (library): aaaabbbbccccdddd1 - Old Joe Clark [in A]",
  );
  // The same target is inside a song link, but this path names none, so it is only shortened: the
  // app root, the tag before ".bar" and the outline class go.
  expect(click("div#app > span.bar > button.btn.btn-outline.play")).toBe(".bar > button.btn.play");
  expect(breadcrumbFilter({ category: "ui.input", message: "form.contactForm-form > input" })).toBeNull();
  expect(breadcrumbFilter({ category: "xhr" })).toBeNull();
});

/**
 * The smallest event that passes every check by default; each case spoils one part. The empty
 * frames still count as a stack trace, which the renaming asks for.
 */
const report = (value: string, url = "https://example.org/", agent = "") =>
  ({
    exception: { values: [{ type: "Error", value, stacktrace: { frames: [] } }] },
    request: { url, headers: { "User-Agent": agent } },
  }) as unknown as ErrorEvent;

test("reports that nobody can act on are dropped, and wrapped errors get their own name", () => {
  expect(reportFilter(report("x", "file:///x.html"))).toBeNull();
  // Passing undefined keeps the default address, so only the browser can be the reason for the
  // drop.
  expect(reportFilter(report("x", undefined, "Mozilla (Trident/7.0)"))).toBeNull();
  // The type comes from before the colon, the value from the rest of the first line, and the stack
  // text goes.
  const kept = reportFilter(report("TypeError: no song\n    at play (a.js:1)"))!;
  expect(kept.exception!.values![0]).toMatchObject({ type: "TypeError", value: "no song" });
});
