/*
 * Plays other systems on the machine at hand by changing process.platform and making single calls
 * of node:fs fail as they would there. Each test starts with a phone whose storage holds a.pdf
 * with the text "old", and with the platform set to win32. The first group refuses renames, reads
 * and deletions, the next test a port, and the last group imitates files whose content still lies
 * in a cloud.
 */
import {
  readdirSync,
  readFileSync,
  renameSync,
  statSync,
  truncateSync,
  writeFileSync,
} from "node:fs";
import { open, readFile, rm, unlink } from "node:fs/promises";
import { Server } from "node:net";
import { basename, join } from "node:path";
import { files, settings } from "@paperlon/platform";
import { startHost } from "@paperlon/platform/host";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { openPage, type Phone, startPhone } from "../../../tools/testing/phone.ts";

vi.mock("node:fs", { spy: true });
vi.mock("node:fs/promises", { spy: true });

const path = "/storage/emulated/0/a.pdf";
const { platform } = process;
let phone: Phone;

const play = (value: NodeJS.Platform) => Object.defineProperty(process, "platform", { value });
const bytes = (text: string) => new TextEncoder().encode(text);
const real = (name = "a.pdf") => join(phone.storage, name);

beforeEach(async () => {
  phone = await startPhone();
  openPage(phone);
  writeFileSync(real(), "old");
  // The phone has started on the real platform by now, so the change affects just what the tests
  // do.
  play("win32");
});
afterEach(async () => {
  play(platform);
  // Drops refusals that were queued and not used up, which would otherwise hit the next test.
  vi.resetAllMocks();
  vi.unstubAllEnvs();
  await phone.end();
});

describe("what Windows refuses while somebody has the file open", () => {
  /** Fails as often as told, each time after something has happened. */
  function refuse(step: object, times: number, code = "EPERM", meanwhile = () => {}): void {
    for (let time = 0; time < times; time++) {
      // Each round queues one failure, and once all are used up the real function answers again.
      vi.mocked(step as typeof renameSync).mockImplementationOnce(() => {
        meanwhile();
        throw Object.assign(new Error(code), { code });
      });
    }
  }

  it("is written a moment later, unless the file has changed by then", async () => {
    // Three renames fail, so the change has to come through on a later try.
    refuse(renameSync, 3);
    await files.change(path, () => bytes("new"));
    expect(readFileSync(real(), "utf8")).toBe("new");

    // The other's text is written just before the refusal. A retry that didn't look at the file
    // again would overwrite it.
    refuse(renameSync, 1, "EBUSY", () => writeFileSync(real(), "theirs"));
    const change = files.change(path, () => bytes("mine"));
    await expect(change).rejects.toMatchObject({ code: "changed" });
    expect(readFileSync(real(), "utf8")).toBe("theirs");
  });

  it("fails at last, and at once on other systems", async () => {
    // More refusals than there are tries, so some remain for the call on linux.
    refuse(renameSync, 100);
    const change = () => files.change(path, () => bytes("new"));
    await expect(change()).rejects.toMatchObject({ code: "denied" });
    const tries = vi.mocked(renameSync).mock.calls.length;
    expect(tries).toBeGreaterThan(3);
    play("linux");
    await expect(change()).rejects.toMatchObject({ code: "denied" });
    // One more call means that linux gave up after its first try.
    expect(renameSync).toHaveBeenCalledTimes(tries + 1);
    // The new content must not stay behind under a temporary name.
    expect(readdirSync(phone.storage)).toEqual(["a.pdf"]);
  });

  it("keeps no new document and no setting from being kept", async () => {
    // Removing something fails twice, yet the document counts as created. As a.pdf exists, it gets
    // the name "a (1).pdf".
    refuse(rm, 2, "EBUSY");
    expect(await files.create(path, bytes("new"))).toMatchObject({ size: 3 });
    expect(readdirSync(phone.storage)).toEqual(["a (1).pdf", "a.pdf"]);

    await settings.set("language", "de");
    refuse(readFile, 2, "EBUSY");
    refuse(renameSync, 2);
    await settings.set("language", "fr");
    // Beside the secret, the settings hold one folder, whose name the test doesn't know
    // beforehand.
    const [own] = readdirSync(phone.settings).filter((name) => name !== "secret");
    const store = join(phone.settings, own, "preferences.json");
    writeFileSync(store, "damaged");
    // Loading meets a file that can't be parsed and two refused renames, and still has to finish
    // and report the damage.
    refuse(renameSync, 2);
    vi.spyOn(console, "warn").mockReturnValue();
    await settings.load();
    expect(settings.takeDamage()).toBe(true);
  });

  it("is denied to who renames or deletes it", async () => {
    const denied = { code: "denied" };
    refuse(renameSync, 100, "EBUSY");
    await expect(files.rename(path, `${path}.pdf`)).rejects.toMatchObject(denied);
    // A single refusal is enough here: a second try would reach the real unlink and delete the
    // file.
    refuse(unlink, 1, "EBUSY");
    await expect(files.remove(path)).rejects.toMatchObject(denied);
    expect(readdirSync(phone.storage)).toEqual(["a.pdf"]);
  });
});

it("takes another port where Windows keeps the wanted one for itself", async () => {
  vi.spyOn(Server.prototype, "listen").mockImplementationOnce(function (this: Server) {
    const error = Object.assign(new Error("permission denied"), { code: "EACCES" });
    // The error comes a moment later, as from a real server, so the caller has time to listen for
    // it. The next listen is real and gets another port.
    setImmediate(() => this.emit("error", error));
    return this;
  });
  const other = await startHost({ ...phone, port: 5000 });
  await other.close();
  expect(other.takenPort).toBe(5000);
});

describe("the ends of files", () => {
  const names = ["there", "short", "1", "2", "3"].map((name) => `${name}.pdf`);

  /** What a cloud does when somebody reads a file. */
  const download = (name: string) =>
    writeFileSync(real(name), "x".repeat(statSync(real(name)).size));

  /** Gives the names of the files whose ends don't come. */
  async function findSilent(): Promise<string[]> {
    const paths = names.map((name) => `/storage/emulated/0/${name}`);
    const ends = await files.readEnds(paths, 1000);
    return names.filter((_, index) => ends[index].length === 0);
  }

  beforeEach(() => {
    for (const name of names) {
      writeFileSync(real(name), "");
      // Growing an empty file gives it a size but no blocks, which is how a file looks that still
      // lies in a cloud.
      truncateSync(real(name), name === "short.pdf" ? 500 : 50_000);
    }
    // This one has its content on the disk from the start.
    download("there.pdf");
  });

  it.each(["win32", "darwin"] as const)("aren't fetched from a cloud on %s", async (system) => {
    play(system);
    const actual = await vi.importActual<typeof import("node:fs/promises")>("node:fs/promises");
    // Opening a file fills it, as a cloud would, so its blocks tell afterwards whether it was
    // opened. The actual open is needed inside, since the replaced one would call itself.
    vi.mocked(open).mockImplementation((place, ...options) => {
      download(basename(`${place}`));
      return actual.open(place, ...options);
    });
    const silent = await findSilent();
    // One was fetched to find out that there is a cloud.
    expect(silent).toHaveLength(2);
    // No blocks means that these files were never opened.
    for (const name of silent) expect(statSync(real(name)).blocks).toBe(0);
    download(silent[0]);
    // The file that has arrived now gives its end, and the other is still left alone.
    expect(await findSilent()).toEqual([silent[1]]);
  });

  it.each(["win32", "linux"] as const)(
    "all come from a drive where no file has blocks on %s",
    async (system) => {
      play(system);
      // Open is not replaced here, so reading a file leaves it without blocks. That tells such a
      // drive from a cloud, and no file may be held back.
      expect(await findSilent()).toEqual([]);
    },
  );
});
