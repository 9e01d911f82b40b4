import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import http from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import { folders } from "../folders";
import { startTestServer, type TestServer } from "../testing/startTestServer";

const folder = mkdtempSync(path.join(tmpdir(), "quaver-mill-"));
/**
 * Makes missing parent folders first, so a nested file such as `client/assets/start-x1.js` takes a
 * single call.
 */
const write = (file: string, text: string) => {
  mkdirSync(path.dirname(path.join(folder, file)), { recursive: true });
  writeFileSync(path.join(folder, file), text);
};

let server: TestServer;
beforeAll(async () => {
  write("client/index.html", "<head><!--settings--></head><body>The client</body>");
  write("client/assets/start-x1.js", "start()");
  // Needs no real Brotli data: the test of packed files reads only headers, and `http.get` doesn't
  // unpack a body.
  write("client/assets/start-x1.js.br", "packed");
  write("client/sw.js", "worker");
  write("client/.vite/manifest.json", "{}");
  write("sounds/guitar_mp3.audiopkg", "package");
  // The support address holds `</script>` on purpose: written unescaped into the page, it would
  // end the settings' script element early.
  server = await startTestServer(
    { SUPPORT_EMAIL: "</script>@example.org" },
    { folders: { ...folders, client: path.join(folder, "client"), sounds: path.join(folder, "sounds") } },
  );
});
afterAll(async () => {
  // The server stops before the folder it serves from is removed.
  await server.stop();
  rmSync(folder, { recursive: true });
});

const get = (address: string, init?: RequestInit) => fetch(server.address + address, init);

test("every address without a dot is the client's page, with the settings in it", async () => {
  // The dot in the third address stands in the query, so it doesn't count: only the path decides
  // whether the client's page is sent.
  for (const address of ["/", "/app/songs/abc", "/reset-password/a-b_c?x=1.2"]) {
    const answer = await get(address);
    const page = await answer.text();
    expect(page).toContain("The client");
    // One match is the end of the settings script itself. A second would be the one from the
    // support address, not escaped.
    expect([...page.matchAll(/<\/script>/g)]).toHaveLength(1);
    // The settings must parse back to the original address, so the escape has to be one that JSON
    // understands.
    const settings = /application\/json">(.*)<\/script>/.exec(page)![1]!;
    expect(JSON.parse(settings)).toMatchObject({
      supportEmailAddress: "</script>@example.org",
      audioUrl: "/audio/",
    });
    expect(answer.headers.get("referrer-policy")).toBe("same-origin");
  }
  // After the page on disk has changed, the build named in the page and the one a new connection
  // reports must still agree.
  write("client/index.html", "<!--settings--> The next client");
  const build = /"build":"(\w+)"/.exec(await (await get("/")).text())![1];
  expect((await (await server.page()).connect()).build).toBe(build);
});

// Each row holds an address, its status and its `Cache-Control`. Only the asset that exists may be
// kept for a year (31536000 seconds are 365 days); a missing asset must not be, or a browser could
// hold on to the 404. In the last row `%2F` is an encoded slash: decoded, the path would lead out
// of the sounds folder into the client's.
test.each([
  ["/assets/start-x1.js", 200, "public, max-age=31536000, immutable"],
  ["/sw.js", 200, "no-cache"],
  ["/audio/guitar_mp3.audiopkg", 200, "no-cache"],
  ["/audio/flute_mp3.audiopkg", 404, "no-cache"],
  ["/images/missing.svg", 404, "no-cache"],
  ["/assets/old-x0.js", 404, "no-cache"],
  ["/.vite/manifest.json", 404, "no-cache"],
  ["/audio/..%2Fclient%2Fsw.js", 403, "no-cache"],
])("%s answers %i", async (address, status, caching) => {
  // A packed copy lies beside `start-x1.js`; `identity` asks for the plain file.
  const answer = await get(address, { headers: { "accept-encoding": "identity" } });
  expect(answer.status).toBe(status);
  expect(answer.headers.get("cache-control")).toBe(caching);
  if (status === 404) expect(answer.headers.get("content-type")).toContain("text/plain");
});

// `head` throws the body away with `resume()`, because an unread body would keep the response from
// ending.
test("an audio package is sent once, to pages of any site; built files go out packed", async () => {
  // `fetch` of Node asks for fresh copies, browsers don't.
  const head = (address: string, headers: http.OutgoingHttpHeaders) =>
    new Promise<http.IncomingMessage>((resolve) =>
      http.get(server.address + address, { headers }, (answer) => resolve(answer.resume())),
    );
  const { headers } = await head("/audio/guitar_mp3.audiopkg", {});
  expect(headers["access-control-allow-origin"]).toBe("*");
  // Sends back the ETag of the first answer, as a browser does with a copy it holds; 304 means
  // that no body is sent again.
  const again = await head("/audio/guitar_mp3.audiopkg", { "if-none-match": headers.etag });
  expect(again.statusCode).toBe(304);

  // Both packings are accepted but only a `.br` file exists. The content type must stay that of
  // the script, not of the packed file.
  const packed = await head("/assets/start-x1.js", { "accept-encoding": "gzip, br" });
  expect(packed.headers["content-encoding"]).toBe("br");
  expect(packed.headers["content-type"]).toContain("javascript");
});

test("the documents beside the page are there", async () => {
  expect(await (await get("/manifest.webmanifest")).json()).toMatchObject({
    start_url: "/app",
    display: "standalone",
  });
  expect(await (await get("/opensearch.xml")).text()).toContain("/app?q={searchTerms}");
  expect(await (await get("/privacy-policy.json")).json()).toEqual({
    content: expect.stringContaining("<h1>"),
  });
  for (const address of ["/terms-document.html", "/typeform-survey.html", "/disablesw"])
    expect((await get(address)).headers.get("content-type")).toContain("text/html");
});

test("reports are kept in a folder, up to their size", async () => {
  const send = (address: string, body: string) => get(address, { method: "POST", body });
  expect((await send("/a2", '{"event":1}')).status).toBe(200);
  // 300,000 bytes are within the limit of `/centri` (5,000,000) and above that of `/a2` (200,000),
  // so the same body is taken by one and refused by the other.
  expect((await send("/centri", "x".repeat(300_000))).status).toBe(200);
  expect((await send("/a2", "x".repeat(300_000))).status).toBe(413);
  const reports = path.join(server.services.settings.dataFolder, "reports");
  // File names start with the day and go on with the kind, so within one day sorting puts `errors`
  // before `usage`.
  const [errors, usage] = readdirSync(reports).sort();
  expect(errors).toContain("errors");
  // The refused report has left no trace, and the kept one is followed by a newline.
  expect(readFileSync(path.join(reports, usage!), "utf8")).toBe('{"event":1}\n');
});

test("reports go to the address that is set", async () => {
  const received: string[] = [];
  // Plays the receiving service. Its status and text differ from what the server answers by
  // itself, which shows that they were passed on.
  const collector = http.createServer((request, response) => {
    request.on("data", (chunk) => received.push(`${request.headers["content-type"]} ${chunk}`));
    request.on("end", () => response.writeHead(202).end("taken"));
  });
  // Port 0 lets the system pick a free one, which is read from `address()` afterwards.
  await new Promise<void>((resolve) => collector.listen(0, "localhost", resolve));
  const { port } = collector.address() as AddressInfo;
  const other = await startTestServer({ ANALYTICS_URL: `http://localhost:${port}/in` });
  const answer = await fetch(`${other.address}/a2`, {
    method: "POST",
    body: "{}",
    headers: { "content-type": "application/json" },
  });
  expect([answer.status, await answer.text(), received]).toEqual([202, "taken", ["application/json {}"]]);
  await other.stop();
  collector.close();
});

test("players and lyrics come only from the known hosts, as our own markup", async () => {
  // Holds what must go (menu, scripts, an `onclick`) next to escaped characters that must stay
  // escaped.
  const page = `<html><head><title>x</title></head><body><nav>Menu</nav><main><h1>Old &amp; New</h1>
    <p>First line<br>second &lt;b&gt;</p><script>evil()</script><p>Verse <b onclick="evil()">two</b></p></main></body>`;
  const fetched: string[] = [];
  const other = await startTestServer(
    {},
    {
      // Takes the place of the network and notes each address, so the test can tell which requests
      // would have left the server.
      fetchOutside: async (url) => {
        fetched.push(url);
        return { url, status: 200, type: "text/html", text: page };
      },
    },
  );
  const ask = async (route: string, url: string) => {
    const answer = await fetch(`${other.address}${route}?url=${encodeURIComponent(url)}`);
    return [answer.status, await answer.text()];
  };
  expect(await ask("/fetch-lyrics", "https://www.toneway.com/songs/old")).toEqual([
    200,
    "<p>Old &amp; New</p>\n<p>First line<br>second &lt;b&gt;</p>\n<p>Verse two</p>",
  ]);
  // The first has a known host only as its beginning, the second only as its ending without a dot
  // before it, and the third has no host at all.
  for (const url of [
    "https://toneway.com.evil.example/songs/x",
    "https://eviltoneway.com/songs/x",
    "file:///etc/passwd",
  ])
    expect((await ask("/fetch-lyrics", url))[0]).toBe(400);
  // The one entry is the accepted song: the refused addresses were turned away before any fetch.
  expect(fetched).toHaveLength(1);
  // The quote and brackets in the address must not end the `src` attribute or the tag.
  expect((await ask("/fetch-oembed", 'https://soundcloud.com/a/"><script>'))[1]).toMatch(
    /^<iframe [^<>]*src="https:\/\/w\.soundcloud\.com\/player\/[^"<>]*"><\/iframe>$/,
  );
  await other.stop();
});
