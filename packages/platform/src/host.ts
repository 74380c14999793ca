import type { AddressInfo } from "node:net";
import fastifyStatic from "@fastify/static";
import fastify from "fastify";

export interface HostOptions {
  /** The folder that plays the phone's shared storage. */
  storage: string;
  /** The folder with the built application. */
  application: string;
}

/** Browsers keep an installed page and its permissions by address, so the port stays the same. */
const usualPort = 4865;

/** Serves the application to this machine alone and returns its address. */
export async function startHost(options: HostOptions): Promise<string> {
  const host = fastify({ logger: { level: "warn" } });

  // Every page open in the browser can reach this port, but only our own may use it.
  host.addHook("onRequest", async (request, reply) => {
    const { host: name, origin } = request.headers;
    const isOurs = name === `127.0.0.1:${port()}` || name === `localhost:${port()}`;
    if (!isOurs || (origin && origin !== `http://${name}`)) {
      await reply.code(403).send("This address serves Paperlon alone.");
    }
  });
  host.register(fastifyStatic, { root: options.application });

  try {
    await host.listen({ host: "127.0.0.1", port: usualPort });
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== "EADDRINUSE") throw error;
    await host.listen({ host: "127.0.0.1", port: 0 });
  }
  return `http://127.0.0.1:${port()}/`;

  function port(): number {
    return (host.server.address() as AddressInfo).port;
  }
}
