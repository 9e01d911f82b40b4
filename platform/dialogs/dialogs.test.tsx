// @vitest-environment jsdom
import { act, StrictMode } from "react";
import { createRoot } from "react-dom/client";
import type { Root } from "react-dom/client";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { flush } from "../reactive";
import { defineTemplate } from "../views";
import { Dialogs, markup, Modal, ToastAlert } from ".";
import { DialogFrame, DialogHosts } from "./ui";

let root: Root;
/**
 * The answer of every listsMenu dialog to a closing. It must be true again when a test ends, or
 * the hide in afterEach is refused and the dialog stays open into the next test.
 */
let mayHide = true;

defineTemplate("listsMenu", ({ title }: { title: string }) => (
  <DialogFrame aria-label={title} onHide={() => mayHide}>
    <input />
    <button data-autofocus>{title}</button>
  </DialogFrame>
));

/**
 * The first flush brings changes made so far to the page before time passes, the second those the
 * timers made.
 */
function settle(ms = 0): void {
  act(() => {
    flush();
    vi.advanceTimersByTime(ms);
    flush();
  });
}

const dialogs = () => [...document.querySelectorAll("[role=dialog]")].map((dialog) => dialog.ariaLabel);

beforeEach(() => {
  (globalThis as { IS_REACT_ACT_ENVIRONMENT?: boolean }).IS_REACT_ACT_ENVIRONMENT = true;
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const host = document.body.appendChild(document.createElement("div"));
  root = createRoot(host);
  act(() =>
    root.render(
      <StrictMode>
        <DialogHosts />
      </StrictMode>,
    ),
  );
});

// Modal keeps its state outside React, so the dialog is closed and its timers run out while the
// hosts are still mounted.
afterEach(() => {
  Modal.hide();
  settle(1000);
  act(() => root.unmount());
  vi.useRealTimers();
  document.body.innerHTML = "";
});

// "dropped" comes while "first" is open and is lost; "third" replaces "second" in the queue. The
// closing takes 300 ms, so at 299 "first" is still drawn.
test("one dialog at a time; while it closes, the latest request waits", () => {
  Modal.show("listsMenu", { title: "first" });
  Modal.show("listsMenu", { title: "dropped" });
  settle();
  expect(dialogs()).toEqual(["first"]);
  expect(document.activeElement?.textContent).toBe("first");
  Modal.hide();
  Modal.show("listsMenu", { title: "second" });
  Modal.show("listsMenu", { title: "third" });
  settle(299);
  expect([dialogs(), Modal.visible()]).toEqual([["first"], true]);
  settle(1);
  expect(dialogs()).toEqual(["third"]);
  document
    .querySelector(".modal")!
    .dispatchEvent(new KeyboardEvent("keydown", { key: "Escape", bubbles: true }));
  settle(300);
  expect([dialogs(), Modal.visible()]).toEqual([[], false]);
});

test("the keys still belong to the dialog when the element that had the focus goes", () => {
  Modal.show("listsMenu", { title: "first" });
  settle();
  (document.activeElement as HTMLElement).blur();
  // Sent to the body, the key doesn't pass through the dialog's own handler; only the listener on
  // the document can catch it.
  document.body.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape", bubbles: true }));
  settle(300);
  expect(dialogs()).toEqual([]);
});

test("a dialog may refuse to close, and one that isn't known leaves the next free", () => {
  Modal.show("unknown");
  // No time passes here, so the unknown name must free the place at once, or "kept" would be
  // dropped.
  settle();
  Modal.show("listsMenu", { title: "kept" });
  settle();
  mayHide = false;
  Modal.hide();
  settle(1000);
  expect(dialogs()).toEqual(["kept"]);
  mayHide = true;
});

test("questions settle at the choice, and shown texts are texts", async () => {
  const name = "<b>Ann</b>";
  const answer = Dialogs.confirm({ title: "Sure?", message: markup`Delete <i>it</i>, ${name}?` });
  settle();
  const dialog = document.querySelector("[role=dialog]")!;
  expect(dialog.querySelector("i")?.textContent).toBe("it");
  expect(dialog.querySelector("b")).toBeNull();
  expect([...dialog.querySelectorAll("button")].map((button) => button.textContent)).toEqual([
    "OK",
    "Cancel",
  ]);
  act(() => dialog.querySelectorAll("button")[1]!.click());
  // No time passes after the click, so the answer can't depend on the closing animation.
  expect(await answer).toBe(false);

  const text = Dialogs.prompt({ title: "Name", value: "x" });
  settle(300);
  const form = document.querySelector("form")!;
  form.querySelector("input")!.value = "y";
  act(() => form.requestSubmit());
  expect(await text).toBe("y");
  settle(300);
  expect(document.querySelector("[role=dialog]")).toBeNull();
});

// The second message has 13 characters, so it stays 2000 + 50 * 13 = 2650 ms. It appears 300 ms
// after the call, is still there at 2649 ms, and the last 301 ms cover the rest of its time and
// the slide out.
test("a new toast waits for the old one to leave, and stays as long as it takes to read", () => {
  const text = () => document.querySelector(".toast-alert")?.textContent;
  ToastAlert.alert("One", "success");
  settle(100);
  expect(text()).toBe("One");
  ToastAlert.alert({ message: "Two" + "!".repeat(10) });
  settle(299);
  expect(text()).toBe("One");
  settle(1);
  expect(text()).toMatch("Two");
  settle(2649);
  expect(text()).toMatch("Two");
  settle(301);
  expect(ToastAlert.isVisible()).toBe(false);
});
