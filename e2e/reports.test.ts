/*
 * Puts a small local server in the place of the usage and error services, and has the site pass
 * its reports on to it. The page causes one of each, and their texts must arrive there. Meanwhile
 * the page's own requests are watched: they may go to the site's address and nowhere else.
 */
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { expect, test } from "vitest";
import { openSite } from "./openSite";

test("usage and failures reach their services through the site, and nothing else is asked", async () => {
  const received: string[] = [];
  // The body comes in parts and is noted together with the path once it is complete.
  const service = createServer((request, response) => {
    let body = "";
    request.on("data", (part) => (body += part));
    request.on("end", () => {
      received.push(`${request.url} ${body}`);
      response.end("{}");
    });
  }).listen(0);
  // Port 0 lets the system choose a free one, so the address is known only now.
  const address = `http://localhost:${(service.address() as AddressInfo).port}`;
  const site = await openSite({
    ...{ ANALYTICS_KEY: "a".repeat(32), ANALYTICS_URL: `${address}/usage` },
    ...{ ERRORS_KEY: "https://key@errors.example.org/1", ERRORS_URL: `${address}/errors` },
  });
  try {
    const page = await site.visit("/privacy", { user: site.server.addUser() });
    const strangers: string[] = [];
    page.on("request", (request) => {
      const { protocol, origin } = new URL(request.url());
      // Addresses such as `data:` and `blob:` ask no server and don't count.
      if (protocol.startsWith("http") && origin !== site.server.address) strangers.push(request.url());
    });
    await page.goto("/app");
    await page.getByRole("link", { name: "Cripple Creek" }).waitFor();
    // The timer takes the rejection out of `evaluate`, which would otherwise fail itself. This way
    // it is an unhandled error of the page.
    await page.evaluate(() => void setTimeout(() => Promise.reject(new Error("A string has broken"))));
    await expect
      .poll(() => received.filter((text) => /SongIndex\.View|A string has broken/.test(text)).length, {
        timeout: 15_000,
      })
      .toBeGreaterThanOrEqual(2);
    expect(strangers).toEqual([]);
    // The error made above is expected, and nothing besides it.
    expect(site.complaints()).toEqual(["A string has broken"]);
  } finally {
    // The site closes even after a failed check, and before the service it reports to.
    await site.close();
    service.close();
  }
});
