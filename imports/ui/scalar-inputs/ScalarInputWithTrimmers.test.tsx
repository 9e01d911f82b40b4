// @vitest-environment jsdom
import { act, StrictMode, useState } from "react";
import { createRoot } from "react-dom/client";
import type { Root } from "react-dom/client";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Analytics } from "../../analytics/Analytics";
import { ScalarInputWithTrimmers } from "./ScalarInputWithTrimmers";
import type { ScalarInputProps } from "./ScalarInputWithTrimmers";

let host: HTMLElement;
let root: Root;
let passed: string[] = [];
let steps: number[] = [];

beforeEach(() => {
  // Tells React that `act` is in use; without it updates would log warnings.
  (globalThis as { IS_REACT_ACT_ENVIRONMENT?: boolean }).IS_REACT_ACT_ENVIRONMENT = true;
  // Timeouts and the performance clock move only by `wait`, so the pauses between steps can be
  // checked to the millisecond.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] });
  // jsdom has no `ResizeObserver`; this one never reports a size.
  vi.stubGlobal(
    "ResizeObserver",
    class {
      observe() {}
      disconnect() {}
    },
  );
  host = document.body.appendChild(document.createElement("div"));
  root = createRoot(host);
  passed = [];
  steps = [];
});

afterEach(() => {
  // Before the real timers return, as unmounting stops the repeat and has to clear a faked
  // timeout.
  act(() => root.unmount());
  vi.useRealTimers();
  host.remove();
});

/**
 * Plays the owner: a step is recorded and added to the value, typed text is only recorded and
 * leaves the value as it was. In this file the name hides the global `Number`.
 */
function Number({ value: first, ...props }: Partial<ScalarInputProps>) {
  const [value, setValue] = useState(first);
  return (
    <ScalarInputWithTrimmers
      unit="BPM"
      delay
      {...props}
      value={value}
      setValueFunc={(text) => void passed.push(text)}
      adjustFunc={(step) => {
        steps.push(step);
        setValue(value! + step);
      }}
    />
  );
}

const draw = (props: Partial<ScalarInputProps>) =>
  act(() =>
    root.render(
      <StrictMode>
        <Number {...props} />
      </StrictMode>,
    ),
  );
const field = () => host.querySelector("input")!;
const trimmers = () => [...host.querySelectorAll<HTMLElement>(".scalarInputWithTrimmers-trimmer")];
const wait = (ms: number) => act(() => void vi.advanceTimersByTime(ms));
const key = (type: string, name: string, more = {}) =>
  act(
    () =>
      void field().dispatchEvent(
        new KeyboardEvent(type, { key: name, bubbles: true, cancelable: true, ...more }),
      ),
  );
/**
 * A mouse event carries what a trimmer reads, the modifier keys and the button, which is 0 unless
 * given.
 */
const press = (element: Element, more = {}) =>
  act(
    () =>
      void element.dispatchEvent(new MouseEvent("pointerdown", { bubbles: true, cancelable: true, ...more })),
  );
const release = () => act(() => void window.dispatchEvent(new Event("pointerup")));

function type(text: string) {
  act(() => {
    // React overrides `value` on the element to remember what it last saw. The prototype's setter
    // goes past that, so the input event counts as a change.
    const setter = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, "value")!.set!;
    setter.call(field(), text);
    field().dispatchEvent(new Event("input", { bubbles: true }));
  });
}

// Each row holds the value, what is typed, what the field shows at focus and what the owner gets.
// "abc" loses all its letters, and an empty text is not passed.
test.each([
  [120, "1½", "120", ["1.5"]],
  [120, "98,5", "120", ["98.5"]],
  [120, "abc", "120", []],
  // What stands in the field is less than the value: going through it must not change the tempo.
  [160 / 3, null, "53.3", []],
  [8 / 3, null, "2.7", []],
  [1.25, null, "1.25", []],
])("%s, typed over with %s", (value, text, editable, expected) => {
  draw({ value });
  act(() => field().focus());
  expect(field().value).toBe(editable);
  if (text !== null) type(text);
  act(() => field().blur());
  expect(passed).toEqual(expected);
});

test("Escape forgets what was typed, Enter takes it", () => {
  draw({ value: 120 });
  for (const [name, expected] of [
    ["Escape", []],
    ["Enter", ["300"]],
  ] as const) {
    act(() => field().focus());
    type("300");
    // Enter ends the entry on keydown and Escape on keyup, so both events are sent.
    key("keydown", name);
    key("keyup", name);
    expect([passed, document.activeElement]).toEqual([expected, document.body]);
  }
});

test("a held trimmer repeats faster and faster until it is let go anywhere", () => {
  draw({ value: 100, increment: 5, max: 110 });
  const [decrease, increase] = trimmers();
  press(increase!);
  expect(steps).toEqual([5]);
  // The pauses are 100 + 200 / count: 300, 200 and then 166.7 ms, so 299 is one too short.
  for (const [ms, count] of [
    [299, 1],
    [1, 2],
    [200, 3],
    [167, 4],
  ]) {
    wait(ms!);
    expect(steps.length).toBe(count);
  }
  release();
  wait(1000);
  expect(steps.length).toBe(4);
  // At its bound it takes no more presses; the other still does.
  press(increase!);
  // Shift makes it a step of 1 instead of the increment of 5.
  press(decrease!, { shiftKey: true });
  release();
  expect(steps.slice(4)).toEqual([-1]);
});

test("the number in the field follows the arrow keys", () => {
  draw({ value: 100 });
  act(() => field().focus());
  key("keydown", "ArrowUp");
  key("keydown", "ArrowUp", { ctrlKey: true });
  key("keyup", "ArrowUp");
  wait(1000);
  // 100 + 1 + 5, and nothing more in the second after keyup.
  expect([steps, field().value]).toEqual([[1, 5], "106"]);
  // Held while the focus goes elsewhere, where letting go is not heard.
  key("keydown", "ArrowDown");
  act(() => field().blur());
  wait(1000);
  expect(steps).toEqual([1, 5, -1]);
});

test("four taps half a second apart make a tempo", () => {
  const track = vi.spyOn(Analytics, "trackEvent").mockImplementation(() => {});
  draw({ value: 90, masterBPM: true });
  act(() => field().focus());
  // Taps 500 ms apart are 60000 / 500 = 120 a minute. The owner gets that once, at blur, as
  // `delay` is on.
  for (let tap = 0; tap < 4; tap++) {
    key("keydown", " ");
    wait(500);
  }
  expect(field().value).toBe("120");
  act(() => field().blur());
  expect(passed).toEqual(["120"]);
  expect(track.mock.calls.map(([name]) => name)).toEqual(["BPM.Tap"]);
});

test("without a value there is nothing to change", () => {
  draw({ value: undefined });
  expect([
    field().value,
    field().disabled,
    trimmers().every((each) => each.matches(".disabled-hidden")),
  ]).toEqual(["· · ·", true, true]);
});
