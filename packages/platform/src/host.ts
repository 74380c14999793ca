import { createHash } from "node:crypto";
import { mkdir, realpath } from "node:fs/promises";
import type { AddressInfo } from "node:net";
import { homedir } from "node:os";
import { isAbsolute, join, resolve } from "node:path";
import fastifyStatic from "@fastify/static";
import fastify, { type FastifyError } from "fastify";
import { serveAssistant } from "./assistant/host.ts";
import type { ModelSettings } from "./assistant/language-model.ts";
import { errorCode } from "./files/error-code.ts";
import { serveFiles } from "./files/host.ts";
import { errorStatus } from "./files/messages.ts";
import { PhoneFolders } from "./files/phone-folders.ts";
import { removeAllAbandoned } from "./files/walk.ts";
import { serveFonts } from "./fonts/host.ts";
import { serveOffice } from "./office/host.ts";
import { servePolicy } from "./policy/host.ts";
import { serveSettings } from "./preferences/host.ts";
import { serveConfiguration } from "./remote-configuration/host.ts";
import { guard, openSession, protect, serveSession } from "./session/host.ts";

export interface HostOptions {
  /** The folder that plays the phone's shared storage. */
  storage: string;
  /** The folder with the built application. */
  application: string;
  /** The folder for settings, in place of the user's own. */
  settings?: string;
  /** Where the remote configuration lies, in place of what the environment says. */
  configuration?: string;
  /** The language model of the assistant, in place of what the environment says. */
  model?: ModelSettings;
  /** The port, in place of the usual one. 0 takes any that is free. */
  port?: number;
}

export interface Host {
  /** What to open in the browser. Until this host ends, it lets any browser in. */
  address: string;
  /** The usual port where it was taken: the address that browsers remember leads there. */
  takenPort?: number | undefined;
  close(): Promise<void>;
}

/** Browsers keep an installed page and its permissions by address, so the port stays the same. */
const usualPort = 4865;

/** Serves the application to this machine alone, and plays the phone that it runs on. */
export async function startHost(options: HostOptions): Promise<Host> {
  const settings = options.settings ?? settingsFolder();
  const configuration = options.configuration ?? process.env.PAPERLON_CONFIGURATION;
  const { PAPERLON_AI_URL: url, PAPERLON_AI_MODEL: model, PAPERLON_AI_KEY: key } = process.env;
  const own = join(settings, await identify(options.storage));
  await mkdir(own, { recursive: true, mode: 0o700 });
  const folders = await PhoneFolders.open(options.storage, settings, own);

  const host = fastify({ logger: { level: "warn" }, forceCloseConnections: true });
  const session = await openSession(settings);
  protect(host);
  host.setErrorHandler<FastifyError>((error, request, reply) => {
    // The message may name real folders, so it stays here.
    const status = error.statusCode ?? errorStatus[errorCode(error.code)];
    const isAwaited = !reply.raw.destroyed;
    if (status === 500 && isAwaited) request.log.error(error);
    return reply.code(status).send();
  });
  serveSession(host, session);
  host.register(async (guarded) => {
    guard(guarded, session);
    guarded.register(async (scope) => serveFiles(scope, folders));
    guarded.register(async (scope) => serveSettings(scope, own, settings));
    guarded.register(async (scope) => serveConfiguration(scope, own, configuration));
    guarded.register(async (scope) => serveOffice(scope, folders));
    guarded.register(async (scope) => serveAssistant(scope, options.model ?? { url, model, key }));
  });
  // The application itself holds nothing secret, and a browser loads it without our headers.
  host.register(fastifyStatic, { root: options.application });
  // No screen has an address of its own, but a script that is gone has to be missed.
  host.setNotFoundHandler(({ headers }, reply) =>
    headers["sec-fetch-dest"] === "document" ? reply.redirect("/") : reply.code(404).send(),
  );
  servePolicy(host);
  serveFonts(host);

  const wanted = options.port ?? usualPort;
  let takenPort: number | undefined;
  try {
    await host.listen({ host: "127.0.0.1", port: wanted });
  } catch (error) {
    // Windows keeps some ports for itself, and denies them.
    if (!/^E(ADDRINUSE|ACCES)$/.test((error as NodeJS.ErrnoException).code ?? "")) throw error;
    await host.listen({ host: "127.0.0.1", port: 0 });
    takenPort = wanted;
  }
  removeAllAbandoned(settings, own).catch((error) => host.log.warn(error));
  const { port } = host.server.address() as AddressInfo;
  return {
    address: `http://127.0.0.1:${port}/?key=${session.pass}`,
    takenPort,
    close: () => host.close(),
  };
}

/** Where this system keeps a user's application data. */
export function settingsFolder(): string {
  const { PAPERLON_SETTINGS, XDG_DATA_HOME = "", LOCALAPPDATA } = process.env;
  if (PAPERLON_SETTINGS) return resolve(PAPERLON_SETTINGS);
  if (isAbsolute(XDG_DATA_HOME)) return join(XDG_DATA_HOME, "paperlon");
  if (process.platform === "win32" && LOCALAPPDATA) return join(LOCALAPPDATA, "Paperlon");
  if (process.platform === "darwin") return join(homedir(), "Library/Application Support/Paperlon");
  return join(homedir(), ".local/share/paperlon");
}

/** A name for the settings of a served folder: others have the same phone paths. */
async function identify(storage: string): Promise<string> {
  const path = await realpath(storage);
  return createHash("sha256").update(path).digest("hex").slice(0, 16);
}
