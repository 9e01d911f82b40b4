import { lookup } from "node:dns/promises";
import http from "node:http";
import https from "node:https";
import { isIP } from "node:net";
import { createBrotliDecompress, createGunzip, createInflate } from "node:zlib";
import { isPublicAddress } from "./isPublicAddress";

export interface OutsidePage {
  /** The address after all redirects. */
  url: string;
  status: number;
  type: string;
  text: string;
}

/** Fails with `RefusedAddress` when the address may not be read, otherwise when it cannot be. */
export type GuardedFetch = (url: string) => Promise<OutsidePage>;

/** The address, or one it redirects to, is none that this server reads. */
export class RefusedAddress extends Error {}

const mostRedirects = 3;
const mostBytes = 2 ** 20;
const mostMs = 5000;

/**
 * Reads pages for users without letting them reach what only this machine can: each host is resolved once,
 * checked, and exactly that address connected to. `openHosts` are let through for tests.
 */
export function guardedFetch(openHosts: string[] = []): GuardedFetch {
  return async (address) => {
    const signal = AbortSignal.timeout(mostMs);
    let url = parse(address);
    for (let redirects = 0; ; redirects++) {
      const answer = await request(url, await resolve(url, openHosts), signal);
      if (typeof answer !== "string") return answer;
      if (redirects === mostRedirects) throw new Error("Too many redirects");
      url = parse(new URL(answer, url).href);
    }
  };
}

function parse(address: string): URL {
  const url = URL.canParse(address) ? new URL(address) : null;
  if (!url || !["http:", "https:"].includes(url.protocol) || url.username || url.password)
    throw new RefusedAddress();
  return url;
}

async function resolve(url: URL, openHosts: string[]): Promise<{ address: string; family: number }> {
  const host = url.hostname.replace(/^\[|\]$/g, "");
  const family = isIP(host);
  const found = family ? { address: host, family } : await lookup(host);
  if (!openHosts.includes(url.host) && !isPublicAddress(found.address)) throw new RefusedAddress();
  return found;
}

/** Gives the page, or the address it redirects to. */
function request(
  url: URL,
  { address, family }: { address: string; family: number },
  signal: AbortSignal,
): Promise<OutsidePage | string> {
  return new Promise((done, fail) => {
    const { get } = url.protocol === "https:" ? https : http;
    const outgoing = get(
      url,
      {
        signal,
        agent: false,
        headers: {
          "user-agent": "Mozilla/5.0 (compatible; QuaverMill)",
          accept: "text/html,application/json;q=0.9,*/*;q=0.5",
          "accept-encoding": "gzip, deflate, br",
        },
        lookup: (_host, options, callback) =>
          // Node asks for one address or for a list of them.
          options.all ? callback(null, [{ address, family }]) : callback(null, address, family),
      },
      (response) => {
        const { statusCode: status = 0, headers } = response;
        if (status >= 300 && status < 400 && headers.location) {
          response.destroy();
          return done(headers.location);
        }
        readText(response).then(
          (text) => done({ url: url.href, status, type: headers["content-type"] ?? "", text }),
          fail,
        );
      },
    );
    outgoing.on("error", fail);
  });
}

/** Reads the first megabyte: what matters of a page stands near its top. */
async function readText(response: http.IncomingMessage): Promise<string> {
  const unpack = { gzip: createGunzip, deflate: createInflate, br: createBrotliDecompress }[
    response.headers["content-encoding"] ?? ""
  ];
  const unpacked = unpack ? response.pipe(unpack()) : response;
  response.on("error", (error) => unpacked.destroy(error));
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of unpacked as AsyncIterable<Buffer>) {
    chunks.push(chunk);
    size += chunk.length;
    if (size >= mostBytes) break;
  }
  response.destroy();
  const charset = /charset="?([\w-]+)/i.exec(response.headers["content-type"] ?? "")?.[1];
  return decoder(charset).decode(Buffer.concat(chunks).subarray(0, mostBytes));
}

function decoder(charset = "utf-8"): TextDecoder {
  try {
    return new TextDecoder(charset);
  } catch {
    return new TextDecoder();
  }
}
