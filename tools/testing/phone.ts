import { createHmac } from "node:crypto";
import { mkdirSync, mkdtempSync, realpathSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type Host, type HostOptions, startHost } from "@paperlon/platform/host";
import { vi } from "vitest";

export interface Phone {
  /** The real folder of the shared storage. */
  storage: string;
  settings: string;
  application: string;
  host: Host;
  /** The header by which the host knows its own page. */
  authorization: string;
  /** Asks the host as its own page does, except for the given headers. */
  ask(address: string, options?: RequestInit): Promise<Response>;
  /** Where to send what takes the place of a file as it is now. */
  find(path: string): Promise<URL>;
  restart(): Promise<void>;
  end(): Promise<void>;
}

/** Starts a host with folders of its own. */
export async function startPhone(start: (options: HostOptions) => Promise<Host> = startHost) {
  const folder = realpathSync(mkdtempSync(join(tmpdir(), "paperlon-phone-")));
  const [storage, settings, application] = ["storage", "settings", "application"].map((name) => {
    mkdirSync(join(folder, name));
    return join(folder, name);
  }) as [string, string, string];
  const options = { storage, settings, application, port: 0 };
  const host = await start(options);
  // Browsers know it by its port.
  options.port = Number(new URL(host.address).port);
  const phone: Phone = {
    storage,
    settings,
    application,
    host,
    authorization: await enter(host),
    ask: (address, init = {}) => {
      const { origin } = new URL(phone.host.address);
      const headers = { origin, authorization: phone.authorization, ...init.headers };
      return browserFetch(new URL(address, origin), { redirect: "manual", ...init, headers });
    },
    async find(path) {
      const info = await phone.ask(`/files/info?${new URLSearchParams({ path })}`);
      return new URL(`/files?${new URLSearchParams(await info.json())}`, phone.host.address);
    },
    async restart() {
      await phone.host.close();
      phone.host = await start(options);
      phone.authorization = await enter(phone.host);
    },
    async end() {
      for (const channel of channels) channel.close();
      channels.clear();
      vi.unstubAllGlobals();
      await phone.host.close();
      rmSync(folder, { recursive: true });
    },
  };
  return phone;
}

/** Does what a page does that is opened with the printed address. */
async function enter({ address }: Host): Promise<string> {
  const { origin, searchParams } = new URL(address);
  const headers = { authorization: `Bearer ${searchParams.get("key")}` };
  const key = await browserFetch(`${origin}/session`, { method: "POST", headers });
  const text = await browserFetch(`${origin}/session`);
  const signature = createHmac("sha256", Buffer.from(await key.arrayBuffer()));
  return `Bearer ${signature.update(await text.text()).digest("base64")}`;
}

const browserFetch = fetch;
const channels = new Set<BroadcastChannel>();

/** Lets the browser's side run in this process. */
export function openPage(phone: Phone): void {
  vi.stubGlobal("fetch", phone.ask);
  vi.stubGlobal("location", new URL(phone.host.address));
  vi.stubGlobal("history", { replaceState: () => undefined });
  const Channel = class extends BroadcastChannel {
    constructor(name: string) {
      super(name);
      channels.add(this);
    }
  };
  vi.stubGlobal("BroadcastChannel", Channel);
}
