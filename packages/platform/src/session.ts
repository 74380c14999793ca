import { randomBytes, timingSafeEqual } from "node:crypto";
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import type { FastifyInstance, FastifyRequest } from "fastify";
import { replaceFile } from "./files/write-file.ts";

const cookie = "paperlon";
/** As long as browsers keep a cookie: an installed application has no other way in. */
const cookieAge = 400 * 24 * 3600;

/** The secret in a folder, made at the first start. */
export async function loadSecret(folder: string): Promise<string> {
  const path = join(folder, "secret");
  const kept = await readFile(path, "utf8").catch(() => "");
  if (/^[\w-]{43}$/.test(kept)) return kept;
  const secret = makeSecret();
  await replaceFile(path, secret, { mode: 0o600 });
  return secret;
}

/** Shows the application without the key in its address. */
const entrance = '<!doctype html><script>location.replace("/")</script>';

/**
 * Lets in only our own page. Every page open in the browser can reach this port, and so can every
 * other user of this machine. Returns the key that opens the application in a browser for the first
 * time. It ends with this host, since browsers remember addresses.
 */
export function guard(host: FastifyInstance, secret: string): string {
  const entranceKey = makeSecret();
  host.addHook("onRequest", async (request, reply) => {
    reply.header("x-content-type-options", "nosniff");
    if (!isForUs(request)) return reply.code(403).send("This address serves Paperlon alone.");
    const [path, query] = request.url.split("?");
    const key = new URLSearchParams(query).get("key");
    if (path === "/" && key && isSame(key, entranceKey)) {
      const attributes = `Path=/; Max-Age=${cookieAge}; HttpOnly; SameSite=Strict`;
      reply.header("set-cookie", `${cookie}=${secret}; ${attributes}`);
      reply.header("referrer-policy", "no-referrer").header("cache-control", "no-store");
      // After a redirect, a browser that followed a link on another page would keep the cookie back.
      return reply.type("text/html").send(entrance);
    }
    const { cookie: cookies = "" } = request.headers;
    const isKnown = cookies.split("; ").some((one) => isSame(one, `${cookie}=${secret}`));
    if (!isKnown) {
      return reply.code(403).send("Please open Paperlon with the address that its start printed.");
    }
  });
  return entranceKey;
}

function isForUs({ headers, socket }: FastifyRequest): boolean {
  const { host, origin, "sec-fetch-site": site, "sec-fetch-dest": destination } = headers;
  const port = socket.localPort;
  const isOurName = host === `127.0.0.1:${port}` || host === `localhost:${port}`;
  // Browsers send our cookie for pages on this machine's other ports too. Those may lead here, but
  // show nothing of ours in a frame.
  const isEmbedded = /^(same|cross)-site$/.test(`${site}`) && destination !== "document";
  return isOurName && (!origin || origin === `http://${host}`) && !isEmbedded;
}

function makeSecret(): string {
  return randomBytes(32).toString("base64url");
}

function isSame(given: string, expected: string): boolean {
  const [a, b] = [Buffer.from(given), Buffer.from(expected)];
  return a.length === b.length && timingSafeEqual(a, b);
}
