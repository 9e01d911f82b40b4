/** What the build puts in: the client's files by address, the addresses of the sounds, and a name for both. */
declare const CLIENT_BUILD: { files: string[]; sounds: string[]; name: string };

interface WorkerEvent extends Event {
  waitUntil(work: Promise<unknown>): void;
}

interface RequestEvent extends WorkerEvent {
  request: Request;
  respondWith(response: Promise<Response>): void;
}

interface WorkerScope {
  registration: { active: unknown; unregister(): Promise<boolean> };
  clients: {
    claim(): Promise<void>;
    matchAll(options?: {
      includeUncontrolled: boolean;
    }): Promise<
      { url: string; postMessage(message: unknown): void; navigate(url: string): Promise<unknown> }[]
    >;
  };
  skipWaiting(): Promise<void>;
  addEventListener(name: "install" | "activate", listener: (event: WorkerEvent) => void): void;
  addEventListener(name: "fetch", listener: (event: RequestEvent) => void): void;
  addEventListener(name: "message", listener: (event: WorkerEvent & { data: unknown }) => void): void;
}

const build = CLIENT_BUILD;
const worker = self as unknown as WorkerScope;
/**
 * The name carries no build name, so an install can reuse what an earlier version stored;
 * activate() prunes what the build no longer lists.
 */
const filesCache = "qm-client-files";
const soundsCache = "qm-sounds";
/** Each version has its own page, which names its own files. */
const pageCache = "qm-page-" + build.name;
const pageAddress = "/app";
/**
 * These paths go to the network untouched. An alternative ending in $ takes the exact path only:
 * "/data" matches and "/database" doesn't, while "/fetch-" matches whatever follows it.
 */
const serverRoutes = /^\/(data$|disablesw|fetch-|a2$|centri$|sw\.js)/;

worker.addEventListener("install", (event) => event.waitUntil(reportFailure(install())));
worker.addEventListener("activate", (event) => event.waitUntil(reportFailure(activate())));

worker.addEventListener("message", (event) => {
  const { data } = event;
  if (data === "selfDestruct") event.waitUntil(reportFailure(selfDestruct()));
  else if ((data as { type?: string } | null)?.type === "SKIP_WAITING") event.waitUntil(worker.skipWaiting());
});

// A return without respondWith leaves the request to the browser. The choice rests on the request
// alone, since respondWith has to be called before the listener returns.
worker.addEventListener("fetch", (event) => {
  const { request } = event;
  const { origin, pathname } = new URL(request.url);
  if (request.method !== "GET" || serverRoutes.test(pathname)) return;
  if (request.mode === "navigate" && origin === location.origin) {
    // The key is the page's address, not the request, so "/a/b" with any query is answered with
    // the page kept for "/app", while "/a/b.html" goes to the network.
    if (!pathname.includes(".")) event.respondWith(answerFrom(pageCache, pageAddress, request));
  } else if (build.sounds.includes(request.url) || build.sounds.includes(pathname))
    event.respondWith(answerFrom(soundsCache, request.url, request));
  else if (origin === location.origin && build.files.includes(pathname))
    event.respondWith(answerFrom(filesCache, pathname, request));
});

async function answerFrom(cache: string, key: string, request: Request): Promise<Response> {
  const kept = await (await caches.open(cache)).match(key);
  return kept ?? fetch(request);
}

async function install(): Promise<void> {
  const files = await caches.open(filesCache);
  const known = new Set((await files.keys()).map(({ url }) => new URL(url).pathname));
  // Names of built files change with their content, those of others don't.
  const isMissing = (file: string) => !known.has(file) || !file.startsWith("/assets/");
  // One response that is not ok makes addAll reject, which fails the install. With "/assets/a.js"
  // already kept, a new "/assets/b.js" and an "/icon.png" are fetched, the latter even if it is
  // kept too.
  await files.addAll(build.files.filter(isMissing));
  const page = await caches.open(pageCache);
  // Goes into this version's own cache, so an older version that is still active keeps answering
  // with its own page.
  await page.put(pageAddress, await fetchWhole(pageAddress));
  const sounds = await caches.open(soundsCache);
  for (const address of build.sounds) await refresh(sounds, address);
}

/** Fetches only what has changed since. */
async function refresh(cache: Cache, address: string): Promise<void> {
  const tag = (await cache.match(address))?.headers.get("ETag");
  const response = await fetch(address, { cache: "no-cache", headers: tag ? { "If-None-Match": tag } : {} });
  // Has to come before the check of ok, which is false for a 304 as well. The kept copy stays as
  // it is.
  if (response.status === 304) return;
  if (!response.ok) throw new Error(`${address}: ${response.status}`);
  await cache.put(address, response);
}

async function fetchWhole(address: string): Promise<Response> {
  const response = await fetch(address, { cache: "no-cache" });
  // fetch resolves for a 404 or a 500 too, and put would keep such an answer as the page.
  if (!response.ok) throw new Error(`${address}: ${response.status}`);
  return response;
}

async function activate(): Promise<void> {
  for (const name of await caches.keys())
    if (name.startsWith("qm-page-") && name !== pageCache) await caches.delete(name);
  const files = await caches.open(filesCache);
  for (const request of await files.keys())
    if (!build.files.includes(new URL(request.url).pathname)) await files.delete(request);
  // Later versions get here only after they were asked to, or when no page is open.
  await worker.clients.claim();
}

/** Removes the offline mode: caches, device databases, the worker itself. Its pages start afresh. */
async function selfDestruct(): Promise<void> {
  for (const name of await caches.keys()) await caches.delete(name);
  const databases = (await indexedDB.databases?.()) ?? [];
  await Promise.all(databases.map(({ name }) => name && deleteDatabase(name)));
  // Comes before the reloads, so that the pages don't come back under this worker.
  await worker.registration.unregister();
  for (const client of await worker.clients.matchAll()) void client.navigate(client.url);
}

/**
 * Resolves on an error or a block too, so that a database still open in a page doesn't hold up the
 * unregistering. A blocked deletion goes through once the connections to it are closed.
 */
function deleteDatabase(name: string): Promise<void> {
  return new Promise((resolve) => {
    const request = indexedDB.deleteDatabase(name);
    request.onsuccess = request.onerror = request.onblocked = () => resolve();
  });
}

/**
 * Tells uncontrolled pages as well, since at a first install this worker controls none yet. The
 * error is thrown again so that waitUntil sees it and a failed install doesn't count as done.
 */
async function reportFailure(work: Promise<void>): Promise<void> {
  try {
    await work;
  } catch (error) {
    for (const client of await worker.clients.matchAll({ includeUncontrolled: true }))
      client.postMessage({ type: "ERROR", error });
    throw error;
  }
}
