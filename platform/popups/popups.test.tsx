// @vitest-environment jsdom
import { act, StrictMode, useState } from "react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Transition } from "../motion";
import { flush } from "../reactive";
import { anyDropdownOpen, closeNearestDropdown, Dropdown, PopupDropdown } from ".";

let host: HTMLElement;
let root: ReturnType<typeof createRoot>;

beforeEach(() => {
  (globalThis as { IS_REACT_ACT_ENVIRONMENT?: boolean }).IS_REACT_ACT_ENVIRONMENT = true;
  // Only these two are faked, so promises still settle by themselves in the test that awaits.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  // jsdom has neither element animations nor ResizeObserver. These do nothing, so the end of a
  // phase comes from the timers alone.
  Element.prototype.animate = () => ({ cancel() {} }) as Animation;
  vi.stubGlobal(
    "ResizeObserver",
    class {
      observe() {}
      disconnect() {}
    },
  );
  host = document.body.appendChild(document.createElement("div"));
  root = createRoot(host);
});

afterEach(() => {
  // Unmounted while the timers are still faked, so that the cleanups clear them with the same
  // clearTimeout that belongs to them.
  act(() => root.unmount());
  vi.useRealTimers();
  host.remove();
});

/**
 * StrictMode runs effects, their cleanups and the effects again on mounting, so an effect that
 * can't be repeated shows up here.
 */
const render = (what: React.ReactNode) => act(() => root.render(<StrictMode>{what}</StrictMode>));
const click = (selector: string) => act(() => host.querySelector<HTMLElement>(selector)!.click());
const wait = (ms: number) =>
  act(() => {
    // Pending changes are drawn before the clock moves, so that timers started by that drawing are
    // counted in.
    flush();
    vi.advanceTimersByTime(ms);
  });

test("the contents exist from the opening until hiding has ended", () => {
  let mayHide = true;
  render(
    <>
      <Dropdown id="key" trigger={<button id="open">Key</button>} onHide={() => mayHide}>
        <a id="item" onClick={({ currentTarget }) => closeNearestDropdown(currentTarget)} />
      </Dropdown>
      <p id="outside" />
    </>,
  );
  const isDrawn = () => host.querySelector("#item") !== null;
  expect(isDrawn()).toBe(false);
  click("#open");
  expect([isDrawn(), anyDropdownOpen(), host.querySelector("#open")!.ariaExpanded]).toEqual([
    true,
    true,
    "true",
  ]);
  // From here onHide refuses. The click outside must leave the phase at "open", even after far
  // more than the 150 ms that hiding takes.
  mayHide = false;
  click("#outside");
  wait(1000);
  expect(isDrawn()).toBe(true);
  mayHide = true;
  click("#item");
  // One millisecond short of the end of hiding: the contents are still drawn, but close() has
  // already taken the dropdown off the list of open ones.
  wait(149);
  expect([isDrawn(), anyDropdownOpen()]).toEqual([true, false]);
  wait(1);
  expect(isDrawn()).toBe(false);
});

test("a click on something that its own handler takes away is still a click inside", () => {
  function Steps() {
    const [step, setStep] = useState(1);
    // flushSync takes the button out before the click reaches the document. A check of whether the
    // wrapper contains the target would then fail, while the composed path still names the
    // wrapper.
    return step === 1 ? <button id="next" onClick={() => flushSync(() => setStep(2))} /> : <i id="second" />;
  }
  render(<Dropdown trigger={<button id="open" />} children={<Steps />} />);
  click("#open");
  click("#next");
  wait(1000);
  expect(host.querySelector("#second")).not.toBeNull();
});

test("Escape closes the one opened last; Space opens a menu once", () => {
  render(
    <>
      <Dropdown id="a" trigger={<button id="first">A</button>}>
        <i id="in-first" />
        <PopupDropdown button={<button id="second">B</button>} menu={<i id="in-second" />} />
      </Dropdown>
    </>,
  );
  click("#first");
  const press = (element: Element, key: string) =>
    act(() => element.dispatchEvent(new KeyboardEvent("keydown", { key, bubbles: true, cancelable: true })));
  press(host.querySelector("#second")!, " ");
  expect(host.querySelector("#in-second")).not.toBeNull();
  // Sent to the body, so it passes through neither dropdown. Both listen on the document, and only
  // the last one noted as open may close.
  press(document.body, "Escape");
  wait(150);
  expect([host.querySelector("#in-second"), host.querySelector("#in-first")]).toEqual([
    null,
    expect.anything(),
  ]);
});

test("a child that goes ends at once, and a lifeless copy plays its exit", async () => {
  const played: string[] = [];
  const type = (element: Element) => {
    played.push(element.textContent!);
    return { delay: 0, duration: 100, easing: (t: number) => t, style: () => ({}) };
  };
  const rows = (names: string[]) => (
    <ul>
      <Transition type={type}>
        {names.map((name) => (
          <li key={name} id={name}>
            {name}
          </li>
        ))}
      </Transition>
    </ul>
  );
  render(rows(["a", "b"]));
  // Children present at the first drawing don't play an entrance.
  expect(played).toEqual([]);
  await act(async () => root.render(<StrictMode>{rows(["b", "c"])}</StrictMode>));
  // "b" is in both lists and plays nothing; "a" leaves and "c" enters. The order of the two
  // doesn't matter, hence the sorting, which also reorders `played` itself for the last check.
  expect(played.sort()).toEqual(["a", "c"]);
  const copy = host.querySelector("[data-leaving]")!;
  expect([copy.textContent, copy.id, copy.hasAttribute("inert")]).toEqual(["a", "", true]);
  await act(async () => root.render(null));
  // Nothing was added: when the whole Transition goes, "b" and "c" play no exit.
  expect(played).toEqual(["a", "c"]);
});
