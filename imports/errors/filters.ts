/*
 * Decides what goes into error reports. One filter sees each breadcrumb, the trail of events
 * before an error, and the other sees the finished report; null from either drops it. Clicks on
 * songs are rewritten from the page as it is at that moment, while other clicks are only
 * shortened.
 */
import type { Breadcrumb, BreadcrumbHint, ErrorEvent } from "@sentry/browser";

const contactForm = ".contactForm-form";

/** Shortens what was clicked to what a reader needs; drops what says nothing or is nobody's business. */
export function breadcrumbFilter(crumb: Breadcrumb, hint?: BreadcrumbHint): Breadcrumb | null {
  const { category = "", message = "" } = crumb;
  if (category === "xhr") return null;
  if (category.startsWith("ui.") && message.includes(contactForm)) return null;
  if (category !== "ui.click" || !message) return crumb;
  // Event targets can also be the document or the window, which have no `closest`; for those the
  // path alone is used.
  const target = (hint?.event as Event | undefined)?.target;
  return { ...crumb, message: describeClick(message, target instanceof Element ? target : null) };
}

function describeClick(path: string, target: Element | null): string {
  // "div#app > span.bar > button.btn.btn-outline.play" becomes ".bar > button.btn.play". Tags go
  // only where a class or id follows, so a bare "div" stays.
  const short = path
    .replace(/^\S*#app > /, "")
    .replace(/(^| )(?:div|span)(?=[.#])/g, "$1")
    .replace(/.btn-(?:lower|outline|block|raised|sm|lg)\b/g, "");
  const link = target?.closest(".songIndexItem-link");
  if (!link || !short.includes("a.songIndexItem-link")) return short;
  const place = short.includes(".songIndexList.not-a-list") ? "library" : "list";
  // The first run of 14 to 19 word characters in the address; shorter parts such as "app" and
  // "songs" don't match. Without one the id is left empty.
  const id = /[\w]{14,19}/.exec(link.getAttribute("href") ?? "")?.[0] ?? "";
  const name = link.querySelector(".songIndexItem-name")?.textContent ?? "";
  const label = link.querySelector(".songIndexItem-label")?.textContent;
  return `Song (${place}): ${id} - ${name}${label ? ` [${label}]` : ""}`;
}

const oldBrowser = /MSIE|Trident\/7\./;

/** Drops what nobody can act on, and gives errors wrapped in errors their own name. */
export function reportFilter(event: ErrorEvent): ErrorEvent | null {
  const exception = event.exception?.values?.[0];
  // A report without an exception is kept before any other check is made.
  if (!exception) return event;
  const message = exception.value ?? "";
  const headers = event.request?.headers as Record<string, string> | undefined;
  // Pages opened from a file, and reports that name no address, end here.
  if (!event.request?.url?.startsWith("http")) return null;
  if (oldBrowser.test(headers?.["User-Agent"] ?? "")) return null;
  if (/vc_request_action/i.test(message)) return null;
  if (message.startsWith("The connection to the server was lost")) return null;
  // Only a one-line message followed by a stack line matches, since the dot doesn't cross line
  // breaks.
  const wrapped = /^([A-Za-z]+): (.*)\n {4}at/.exec(message);
  if (exception.type === "Error" && exception.stacktrace?.frames && wrapped) {
    // Changed in the event itself, and only for a plain "Error", so a more telling type is kept.
    exception.type = wrapped[1]!;
    exception.value = wrapped[2]!;
  }
  return event;
}
