/*
 * Tests outside fetching against a small local site whose paths each play one case: a redirect
 * chain, a redirect inwards, an overlong body and a packed page in an old encoding. The site
 * itself sits on a private address, so the tests that read it must name its host as an exception.
 * The last table checks the address rule alone, without any network.
 */
import http from "node:http";
import type { AddressInfo } from "node:net";
import { gzipSync } from "node:zlib";
import { afterAll, beforeAll, expect, test } from "vitest";
import { guardedFetch, RefusedAddress } from "./guardedFetch";
import { isPublicAddress } from "./isPublicAddress";

let site: http.Server;
let host: string;
beforeAll(async () => {
  site = http.createServer((request, response) => {
    // Each step leads to the next lower number: 3, 2, 1, 0. Zero, like a path without a number, is
    // not truthy and falls through to the plain page.
    const step = Number(/^\/redirect(\d)/.exec(request.url!)?.[1]);
    if (step) return response.writeHead(302, { location: `/redirect${step - 1}` }).end();
    if (request.url === "/inside") return response.writeHead(302, { location: "http://127.0.0.1:1/" }).end();
    if (request.url === "/long") return response.end("x".repeat(3_000_000));
    if (request.url === "/latin")
      return response
        .writeHead(200, { "content-type": "text/html; charset=iso-8859-1", "content-encoding": "gzip" })
        .end(gzipSync(Buffer.from("caf\xe9", "latin1")));
    response.end("page");
  });
  // Port 0 lets the system pick a free one, which is why the host is put together only afterwards.
  await new Promise<void>((resolve) => site.listen(0, "localhost", resolve));
  host = `localhost:${(site.address() as AddressInfo).port}`;
});
afterAll(() => site.close());

test("addresses of private networks are refused, also behind a redirect", async () => {
  await expect(guardedFetch()(`http://${host}/`)).rejects.toThrow(RefusedAddress);
  // The exception covers this host and port only, so the redirect to another local port is still
  // refused. The whole-number and IPv4-mapped forms below both mean loopback.
  const fetchOutside = guardedFetch([host]);
  expect(await fetchOutside(`http://${host}/`)).toMatchObject({ status: 200, text: "page" });
  for (const url of [
    `http://${host}/inside`,
    "http://2130706433/",
    "http://[::ffff:7f00:1]/",
    "file:///etc/passwd",
    "no address",
  ])
    await expect(fetchOutside(url)).rejects.toThrow(RefusedAddress);
});

test("three redirects and a megabyte are followed, packed and old pages read", async () => {
  const fetchOutside = guardedFetch([host]);
  expect(await fetchOutside(`http://${host}/redirect3`)).toMatchObject({
    url: `http://${host}/redirect0`,
    text: "page",
  });
  await expect(fetchOutside(`http://${host}/redirect4`)).rejects.toThrow("Too many redirects");
  // The site sends 3,000,000 characters; the text is cut at 1,048,576 and the call does not fail.
  expect((await fetchOutside(`http://${host}/long`)).text).toHaveLength(2 ** 20);
  expect((await fetchOutside(`http://${host}/latin`)).text).toBe("café");
});

// The private 172 range ends at 172.31, so 172.32 is public. The last three rows carry a private
// IPv4 address inside an IPv6 one.
test.each([
  ["93.184.216.34", true],
  ["2606:4700::1111", true],
  ["10.1.2.3", false],
  ["172.31.0.1", false],
  ["172.32.0.1", true],
  ["169.254.169.254", false],
  ["100.64.0.1", false],
  ["0.0.0.0", false],
  ["::1", false],
  ["fe80::1", false],
  ["fd00::1", false],
  ["::ffff:10.0.0.1", false],
  ["64:ff9b::a00:1", false],
  ["2002:a00:1::", false],
])("%s is public: %s", (address, isPublic) => expect(isPublicAddress(address)).toBe(isPublic));
