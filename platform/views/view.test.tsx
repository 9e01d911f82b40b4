// @vitest-environment jsdom
import { StrictMode, useLayoutEffect } from "react";
import type { ReactNode } from "react";
import { createRoot } from "react-dom/client";
import { flushSync } from "react-dom";
import { afterEach, expect, it } from "vitest";
import { afterFlush, flush, memo, ReactiveValue } from "../reactive";
import { useAutorun, useLifetime, view } from ".";

const ends: (() => void)[] = [];
// `splice(0)` empties the list as it hands it over, so no root is unmounted again after the next
// test.
afterEach(() => ends.splice(0).forEach((end) => end()));

function mount(node: ReactNode): HTMLElement {
  const element = document.createElement("div");
  const root = createRoot(element);
  // Makes React draw and commit before `mount` returns, so tests can read the element at once.
  flushSync(() => root.render(<StrictMode>{node}</StrictMode>));
  const end = () => flushSync(() => root.unmount());
  ends.push(end);
  return element;
}

it("redraws once a flush, and a memo spares the cells a beat does not touch", () => {
  const beat = new ReactiveValue(0);
  const name = new ReactiveValue("Reel");
  const draws: number[] = [0, 0, 0];
  const Cell = view(({ at }: { at: number }) => {
    // When the beat goes from 0 to 1 this turns false for cell 0 and true for cell 1, but stays
    // false for cell 2, which is therefore not drawn again.
    const playing = memo(() => beat.get() === at);
    draws[at]!++;
    return <i>{playing ? "x" : "."}</i>;
  });
  const Title = view(() => <b>{name.get()}</b>);
  const element = mount(
    <>
      <Title />
      <Cell at={0} />
      <Cell at={1} />
      <Cell at={2} />
    </>,
  );
  // Strict mode draws more than once, so counts are compared with these and not with fixed
  // numbers.
  const before = [...draws];
  name.set("Jig");
  beat.set(1);
  let shownWhenDone = "";
  // Runs when the redraws are already in the page, so it must see both changes together.
  afterFlush(() => (shownWhenDone = element.textContent ?? ""));
  expect(element.textContent).toBe("Reelx..");
  flush();
  expect(shownWhenDone).toBe("Jig.x.");
  expect(draws[2]).toBe(before[2]);
  expect(draws[0]).toBeGreaterThan(before[0]!);
});

it("catches up on what was signalled between drawing and commit", () => {
  const value = new ReactiveValue(1);
  const Reader = view(() => <i>{value.get()}</i>);
  const Writer = () => {
    // The writer stands first, so its effect sets the value after the reader has drawn 1 but
    // before the reader's own effect subscribes.
    useLayoutEffect(() => value.set(2), []);
    return null;
  };
  const element = mount(
    <>
      <Writer />
      <Reader />
    </>,
  );
  flush();
  expect(element.textContent).toBe("2");
});

it("computations and lifetimes end with the component, not with strict mode's second mount", async () => {
  const value = new ReactiveValue(0);
  const seen: string[] = [];
  let signal!: AbortSignal;
  const Follower = ({ by }: { by: string }) => {
    signal = useLifetime();
    useAutorun(() => void seen.push(by + value.get()), [by]);
    return null;
  };
  mount(<Follower by="a" />);
  // The abort is decided in a microtask after the cleanup; by then strict mode's second mount has
  // marked the component present again.
  await Promise.resolve();
  expect(signal.aborted).toBe(false);
  seen.length = 0;
  value.set(1);
  flush();
  // A single entry shows that the computation of strict mode's first mount was stopped.
  expect(seen).toEqual(["a1"]);
  // Taken off the list as well, so `afterEach` doesn't unmount it again.
  ends.pop()!();
  await Promise.resolve();
  expect(signal.aborted).toBe(true);
  value.set(2);
  flush();
  expect(seen).toEqual(["a1"]);
});
