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
  /** What a browser that came in sends from then on. */
  readonly cookie: string;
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
  const entrance = await browserFetch(host.address);
  const [cookie] = entrance.headers.get("set-cookie")!.split(";") as [string];
  const phone: Phone = {
    storage,
    settings,
    application,
    host,
    cookie,
    ask: (address, init = {}) => {
      const { origin } = new URL(phone.host.address);
      const headers = { origin, cookie: phone.cookie, ...init.headers };
      return browserFetch(new URL(address, origin), { redirect: "manual", ...init, headers });
    },
    async find(path) {
      const info = await phone.ask(`/files/info?${new URLSearchParams({ path })}`);
      return new URL(`/files?${new URLSearchParams(await info.json())}`, phone.host.address);
    },
    async restart() {
      await phone.host.close();
      phone.host = await start(options);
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

const browserFetch = fetch;
const channels = new Set<BroadcastChannel>();

/** Lets the browser's side run in this process. */
export function openPage(phone: Phone): void {
  vi.stubGlobal("fetch", phone.ask);
  const Channel = class extends BroadcastChannel {
    constructor(name: string) {
      super(name);
      channels.add(this);
    }
  };
  vi.stubGlobal("BroadcastChannel", Channel);
}
