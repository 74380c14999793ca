import { randomBytes, timingSafeEqual } from "node:crypto";
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import type { FastifyInstance, FastifyRequest } from "fastify";
import { replaceFile } from "../files/write-file.ts";

export interface Session {
  /** What our page sends with every request. It is made at the first start. */
  readonly secret: string;
  /** What a browser gets the secret for. It ends with this host, since browsers remember addresses. */
  readonly key: string;
}

/** @param folder where the secret is kept */
export async function openSession(folder: string): Promise<Session> {
  return { secret: await loadSecret(folder), key: makeSecret() };
}

async function loadSecret(folder: string): Promise<string> {
  const path = join(folder, "secret");
  const kept = await readFile(path, "utf8").catch(() => "");
  if (/^[\w-]{64}$/.test(kept)) return kept;
  const secret = makeSecret();
  await replaceFile(path, secret, { mode: 0o600 });
  return secret;
}

/** No script runs but the application's own. Its libraries put styles into the page. */
const contentSecurityPolicy = [
  "default-src 'self'",
  "script-src 'self' 'wasm-unsafe-eval'",
  "style-src 'self' 'unsafe-inline'",
  "img-src 'self' blob: data:",
  "connect-src 'self' blob: data:",
  "frame-src blob:",
  "object-src 'none'",
  "base-uri 'none'",
  "form-action 'none'",
  "frame-ancestors 'none'",
].join("; ");

/** The cookie of earlier versions: browsers sent it to every server on this machine. */
const oldCookie = "paperlon=";

/** Keeps the pages of others away, and their scripts out of ours. */
export function protect(host: FastifyInstance): void {
  host.addHook("onRequest", async (request, reply) => {
    reply.headers({
      "content-security-policy": contentSecurityPolicy,
      "referrer-policy": "no-referrer",
      "x-content-type-options": "nosniff",
    });
    if (request.headers.cookie?.includes(oldCookie)) {
      reply.header("set-cookie", `${oldCookie}; Path=/; Max-Age=0`);
    }
    if (!isForUs(request)) return reply.code(403).send("This address serves Paperlon alone.");
  });
}

/**
 * Opens what a scope serves to our own page alone: every page open in the browser can reach this
 * port, and so can every other user of this machine.
 */
export function guard(scope: FastifyInstance, { secret, key }: Session): void {
  scope.addHook("onRequest", async (request, reply) => {
    const isKnown =
      isGiven(request, secret) || (request.url === "/session" && isGiven(request, key));
    if (!isKnown) return reply.code(401).send();
  });
  scope.post("/session", async () => secret);
}

function isForUs({ headers, socket }: FastifyRequest): boolean {
  const { host, origin, "sec-fetch-site": site, "sec-fetch-dest": destination } = headers;
  const port = socket.localPort;
  const isOurName = host === `127.0.0.1:${port}` || host === `localhost:${port}`;
  // Other pages may lead here, but show nothing of ours as a part of theirs.
  const isEmbedded = /^(same|cross)-site$/.test(`${site}`) && destination !== "document";
  return isOurName && (!origin || origin === `http://${host}`) && !isEmbedded;
}

function makeSecret(): string {
  return randomBytes(48).toString("base64url");
}

function isGiven({ headers }: FastifyRequest, secret: string): boolean {
  const [given, expected] = [headers.authorization ?? "", `Bearer ${secret}`].map((text) =>
    Buffer.from(text),
  ) as [Buffer, Buffer];
  return given.length === expected.length && timingSafeEqual(given, expected);
}
