import { randomBytes, timingSafeEqual } from "node:crypto";
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import type { FastifyInstance } from "fastify";
import { replaceFile } from "./files/replace-file.ts";

const cookie = "paperlon";
/** As long as browsers keep a cookie: an installed application has no other way in. */
const cookieAge = 400 * 24 * 3600;

/** The secret in a folder, made at the first start. */
export async function loadSecret(folder: string): Promise<string> {
  const path = join(folder, "secret");
  const kept = await readFile(path, "utf8").catch(() => "");
  if (/^[\w-]{43}$/.test(kept)) return kept;
  const secret = randomBytes(32).toString("base64url");
  await replaceFile(path, secret, 0o600);
  return secret;
}

/**
 * Lets in only our own page. Every page open in the browser can reach this port, and so can every
 * other user of this machine.
 */
export function guard(host: FastifyInstance, secret: string): void {
  host.addHook("onRequest", async (request, reply) => {
    reply.header("x-content-type-options", "nosniff");
    const { host: name, origin, cookie: cookies = "" } = request.headers;
    const port = request.socket.localPort;
    const isOurs = name === `127.0.0.1:${port}` || name === `localhost:${port}`;
    if (!isOurs || (origin && origin !== `http://${name}`)) {
      return reply.code(403).send("This address serves Paperlon alone.");
    }
    const [path, query] = request.url.split("?");
    const key = new URLSearchParams(query).get("key");
    if (path === "/" && key && isSame(key, secret)) {
      const attributes = `Path=/; Max-Age=${cookieAge}; HttpOnly; SameSite=Strict`;
      return reply.header("set-cookie", `${cookie}=${secret}; ${attributes}`).redirect("/");
    }
    const isKnown = cookies.split("; ").some((one) => isSame(one, `${cookie}=${secret}`));
    if (!isKnown) {
      return reply.code(403).send("Please open Paperlon with the address that its start printed.");
    }
  });
}

function isSame(given: string, expected: string): boolean {
  const [a, b] = [Buffer.from(given), Buffer.from(expected)];
  return a.length === b.length && timingSafeEqual(a, b);
}
