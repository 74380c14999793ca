import { createHmac, randomBytes, timingSafeEqual } from "node:crypto";
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import type { FastifyInstance, FastifyRequest } from "fastify";
import { replaceFile } from "../files/write-file.ts";

export interface Session {
  /** What the browsers' keys are made of. It is made at the first start. */
  readonly secret: string;
  /** What lets a browser have its key. It ends with this host, since browsers remember addresses. */
  readonly pass: string;
  /** What our page signs with its key. It ends with this host, and so does what it lets in. */
  readonly text: string;
}

/** @param folder where the secret is kept */
export async function openSession(folder: string): Promise<Session> {
  return { secret: await loadSecret(folder), pass: makeSecret(), text: makeSecret() };
}

async function loadSecret(folder: string): Promise<string> {
  const path = join(folder, "secret");
  const kept = await readFile(path, "utf8").catch(() => "");
  // Else it is missing or damaged.
  if (/^[\w-]{86}$/.test(kept)) return kept;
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

/** Browsers keep no copy on the disk, also of the names of documents. */
const unkept = { "cache-control": "no-store" };

/**
 * Another program may have had this port while no host ran, and left the browser a service worker that
 * would show its page for ever. This one takes its place, and goes.
 */
const lastServiceWorker = `
oninstall = () => skipWaiting();
onactivate = async () => {
  for (const client of await clients.matchAll({ type: "window" })) client.navigate(client.url);
  registration.unregister();
};`;

/** Keeps the pages of others away, and their scripts out of ours. */
export function protect(host: FastifyInstance): void {
  host.addHook("onRequest", async (request, reply) => {
    reply.headers({
      "content-security-policy": contentSecurityPolicy,
      "referrer-policy": "no-referrer",
      "x-content-type-options": "nosniff",
    });
    if (!isForUs(request)) return reply.code(403).send("This address serves Paperlon alone.");
    if (request.headers["service-worker"] === "script") {
      reply.header("service-worker-allowed", "/");
      return reply.type("text/javascript").send(lastServiceWorker);
    }
    // A program of another user may answer to this name as well, and would find the browser's key there.
    if (request.headers.host?.startsWith("localhost")) {
      return reply.redirect(`http://127.0.0.1:${request.socket.localPort}${request.url}`);
    }
  });
}

/** Lets a browser have its key, and shows it what to sign. */
export function serveSession(host: FastifyInstance, session: Session): void {
  host.get("/session", async (_request, reply) => reply.headers(unkept).send(session.text));
  host.post("/session", async (request, reply) => {
    reply.headers(unkept);
    return isGiven(request, session.pass) ? keyFor(request, session) : reply.code(401).send();
  });
}

/**
 * Opens what a scope serves to our own page alone: every page open in the browser can reach this
 * port, and so can every other user of this machine.
 */
export function guard(scope: FastifyInstance, session: Session): void {
  scope.addHook("onRequest", async (request, reply) => {
    reply.headers(unkept);
    const signature = sign(keyFor(request, session), session.text).toString("base64");
    if (!isGiven(request, signature)) return reply.code(401).send();
  });
  scope.get("/session/check", async (_request, reply) => reply.code(204).send());
}

/**
 * Whoever has a port while no host is there can have our pages sign what it likes. So the key is good
 * for this port alone.
 */
function keyFor({ socket }: FastifyRequest, { secret }: Session): Buffer {
  return sign(secret, `${socket.localPort}`);
}

function sign(key: string | Buffer, text: string): Buffer {
  return createHmac("sha256", key).update(text).digest();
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
  return randomBytes(64).toString("base64url");
}

function isGiven({ headers }: FastifyRequest, pass: string): boolean {
  const [given, expected] = [headers.authorization ?? "", `Bearer ${pass}`].map((text) =>
    Buffer.from(text),
  ) as [Buffer, Buffer];
  return given.length === expected.length && timingSafeEqual(given, expected);
}
