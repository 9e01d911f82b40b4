/*
 * Opens a tab through the DevTools protocol alone and hands back a single way in, evaluate.
 * Commands travel as messages to an attached target, and each answer returns as an event that is
 * matched to its call by a running id.
 */
import type { Browser } from "playwright-core";

/** A page that can really be hidden: those that Playwright opens always believe that they are seen. */
export interface BarePage {
  /** Runs a function in the page; it sees nothing but the page. */
  evaluate<T>(run: () => T | Promise<T>): Promise<T>;
}

export async function openBarePage(browser: Browser, address: string, before: string): Promise<BarePage> {
  const session = await browser.newBrowserCDPSession();
  const { targetId } = await session.send("Target.createTarget", { url: "about:blank" });
  // With flatten false, the tab's traffic is wrapped as JSON strings in Target messages, hence the
  // listener and the numbering below.
  const { sessionId } = await session.send("Target.attachToTarget", { targetId, flatten: false });
  const waiting = new Map<number, (answer: string) => void>();
  session.on("Target.receivedMessageFromTarget", (event) => {
    if (event.sessionId !== sessionId) return;
    const { id } = JSON.parse(event.message) as { id?: number };
    // Protocol events carry no id and are passed over.
    if (id !== undefined) waiting.get(id)?.(event.message);
  });
  let last = 0;
  const call = async (method: string, params: object): Promise<unknown> => {
    const id = ++last;
    // Registered before sending, so the answer can't come before its resolver is known.
    const answer = new Promise<string>((resolve) => waiting.set(id, resolve));
    await session.send("Target.sendMessageToTarget", {
      sessionId,
      message: JSON.stringify({ id, method, params }),
    });
    const { result, error } = JSON.parse(await answer) as { result: unknown; error?: { message: string } };
    if (error) throw new Error(error.message);
    return result;
  };
  await call("Page.enable", {});
  // Has to precede the navigation, since the script runs only in documents created after it is
  // added.
  await call("Page.addScriptToEvaluateOnNewDocument", { source: before });
  await call("Page.navigate", { url: address });
  return {
    async evaluate<T>(run: () => T | Promise<T>) {
      const { result, exceptionDetails } = (await call("Runtime.evaluate", {
        expression: `(${run.toString()})()`,
        awaitPromise: true,
        returnByValue: true,
      })) as { result: { value: T }; exceptionDetails?: { text: string } };
      if (exceptionDetails) throw new Error(exceptionDetails.text);
      return result.value;
    },
  };
}
