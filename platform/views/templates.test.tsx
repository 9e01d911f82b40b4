// @vitest-environment jsdom
import { act, StrictMode, useState } from "react";
import type { ReactNode } from "react";
import { createRoot } from "react-dom/client";
import type { Root } from "react-dom/client";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { flush, ReactiveValue } from "../reactive";
import { Reports } from "../reports";
import { defineLazyTemplate, defineTemplate, Markup, Movable, Template, useAction, useDraft, view } from ".";

let host: HTMLElement;
let root: Root;

beforeEach(() => {
  // React expects this flag wherever `act` is used, and warns about updates without it.
  (globalThis as { IS_REACT_ACT_ENVIRONMENT?: boolean }).IS_REACT_ACT_ENVIRONMENT = true;
  host = document.body.appendChild(document.createElement("div"));
  root = createRoot(host);
});

afterEach(() => {
  act(() => root.unmount());
  host.remove();
  vi.restoreAllMocks();
});

/**
 * The async callback makes `act` wait for effects and promises too. Strict mode draws and mounts
 * twice in development, so the templates must bear both.
 */
const draw = (node: ReactNode) => act(async () => root.render(<StrictMode>{node}</StrictMode>));
/**
 * Flushes first and lets promises resolve after that, so what a promise sets may need another
 * round to show.
 */
const settle = () => act(async () => flush());

test("a template keeps its state while its data changes; a broken one leaves the rest alive", async () => {
  // Replaced to count the reports; the console is silenced because React also logs errors that a
  // boundary catches.
  const report = vi.spyOn(Reports, "exception").mockImplementation(() => {});
  vi.spyOn(console, "error").mockImplementation(() => {});
  defineTemplate("counter", ({ name }: { name: string }) => {
    const [count, setCount] = useState(0);
    return <button onClick={() => setCount(count + 1)}>{name + count}</button>;
  });
  defineTemplate("broken", () => {
    throw new Error("no");
  });
  const page = (name: string) => (
    <>
      <Template name="broken" />
      <Template name="counter" data={{ name }} />
    </>
  );
  await draw(page("a"));
  act(() => host.querySelector("button")!.click());
  await draw(page("b"));
  // The click made the count 1, and new data under the same template name keeps the component, so
  // "a1" becomes "b1" and not "b0".
  expect(host.querySelector("button")!.textContent).toBe("b1");
  expect(host.querySelector("[role=alert]")).not.toBeNull();
  // Once for two draws: the boundary keeps its failed state while the name is the same, so the
  // broken component isn't tried again.
  expect(report).toHaveBeenCalledOnce();
});

test("a part that couldn't be loaded is tried again on request", async () => {
  vi.spyOn(Reports, "exception").mockImplementation(() => {});
  // Fails the first time and succeeds from then on, so the button's retry is what brings the
  // component.
  const load = vi
    .fn<() => Promise<{ default: () => ReactNode }>>()
    .mockRejectedValueOnce(new Error("offline"))
    .mockResolvedValue({ default: () => <i>here</i> });
  defineLazyTemplate("later", load);
  await draw(<Template name="later" />);
  await settle();
  act(() => host.querySelector("button")!.click());
  // The retry resolves during the first round, after its flush; the second flushes the loaded
  // component at the latest.
  await settle();
  await settle();
  // Two loads are the first and the retry. Strict mode's repeated effect adds none, because
  // `started` is set by then.
  expect([host.textContent, load.mock.calls.length]).toEqual(["here", 2]);
});

test("movable contents go elsewhere alive", async () => {
  const places = [0, 1].map(() => document.createElement("div"));
  const place = (index: number) => (
    <Movable to={places[index]!}>
      <input defaultValue="x" />
    </Movable>
  );
  await draw(place(0));
  // With only a `defaultValue` React doesn't control the text, so what is typed below lives in the
  // element alone and would be lost if it were built anew.
  const input = places[0]!.querySelector("input")!;
  input.value = "typed";
  await draw(place(1));
  expect(places.map((element) => element.querySelector("input"))).toEqual([null, input]);
});

test("a field keeps its own text while the model lags and changes, and commits only what was typed", async () => {
  const name = new ReactiveValue("Reel");
  const committed: string[] = [];
  const Field = view(() => {
    const { field } = useDraft(name.get(), (text) => {
      committed.push(text);
      name.set(text);
    });
    return <input {...field} />;
  });
  await draw(<Field />);
  const input = host.querySelector("input")!;
  // Focus copies "Reel" into the draft, but without a change event nothing counts as changed, so
  // leaving the field commits nothing.
  act(() => input.focus());
  act(() => input.blur());
  expect(committed).toEqual([]);
  act(() => input.focus());
  act(() => {
    // React puts its own `value` setter on the element to track the text. Calling the prototype's
    // setter passes it by, so React sees a difference at the input event and calls `onChange`.
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, "value")!.set!.call(input, "Jig");
    input.dispatchEvent(new Event("input", { bubbles: true }));
  });
  // The model changes under a focused field; the draft takes precedence, so "Jig" stays on show.
  name.set("Polka");
  await settle();
  expect(input.value).toBe("Jig");
  // Leaving commits "Jig" over "Polka" and then drops the draft, so the field shows the model
  // again, which now holds the same text.
  act(() => input.blur());
  await settle();
  expect([committed, input.value]).toEqual([["Jig"], "Jig"]);
});

test("an element's action comes and goes with it, and hears of each redraw", async () => {
  const log: string[] = [];
  const action = (_element: HTMLElement, params: string) => {
    log.push("come " + params);
    return { update: (next: string) => log.push("update " + next), destroy: () => log.push("go") };
  };
  const Part = ({ params, shown }: { params: string; shown: boolean }) => {
    const ref = useAction(action, params);
    return shown && <i ref={ref} />;
  };
  await draw(<Part params="a" shown />);
  // Strict mode may attach the element more than once, so the entries of the first draw are
  // dropped.
  log.length = 0;
  await draw(<Part params="b" shown />);
  // The `ref` function stays the same between draws, so the element isn't detached; the new params
  // arrive through `update`.
  expect(log.at(-1)).toBe("update b");
  await draw(<Part params="b" shown={false} />);
  // React detaches refs before it runs layout effects, and the cleanup clears the handle, so no
  // "update b" follows "go".
  expect(log.at(-1)).toBe("go");
});

test("markup keeps its words and loses whatever could run", async () => {
  await draw(
    <Markup html={'<b onclick="run()">bold</b><script>run()</script><a href="javascript:run()">link</a>'} />,
  );
  // The handler and the `javascript:` address go while their elements stay; the script goes along
  // with its contents.
  expect(host.innerHTML).toBe("<div><b>bold</b><a>link</a></div>");
});
