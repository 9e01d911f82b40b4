/*
 * Sends events through one emitter and reads the order of the calls from a log.
 */
import { expect, it } from "vitest";
import { EventEmitter } from "./EventEmitter";

it("calls listeners in order, over a copy, and lets exceptions through", () => {
  const emitter = new EventEmitter<{ beat: number; end: undefined }>();
  const log: string[] = [];
  const second = (n: number) => void log.push(`second ${n}`);
  // The first listener takes the second off during beat 1; the copy still holds it, so it hears 1
  // but not 2.
  emitter.on("beat", (n) => {
    log.push(`first ${n}`);
    emitter.off("beat", second);
  });
  emitter.on("beat", second);
  const once = (n: number) => void log.push(`once ${n}`);
  emitter.once("beat", once);
  emitter.emit("beat", 1);
  emitter.emit("beat", 2);
  expect(log).toEqual(["first 1", "second 1", "once 1", "first 2"]);
  // Taken off by the function that was passed to `once`, so beat 3 reaches the first listener
  // alone.
  emitter.once("beat", once).off("beat", once);
  emitter.on("end", () => {
    throw new Error("heard");
  });
  expect(() => emitter.emit("end")).toThrow("heard");
  emitter.emit("beat", 3);
  expect(log.at(-1)).toBe("first 3");
});
