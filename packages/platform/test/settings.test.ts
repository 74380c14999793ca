/*
 * Checks how settings travel from a tab to the host's files and on to other tabs, with a new phone
 * for every test. Each `openTab` loads its own copy of the platform with its own values, so
 * whatever two tabs share has gone through the host. `folder` finds the host's files, which some
 * tests read, damage or lock behind its back.
 */
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { startHost } from "@paperlon/platform/host";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { openPage, type Phone, startPhone } from "../../../tools/testing/phone.ts";

let phone: Phone;

beforeEach(async () => {
  phone = await startPhone();
  openPage(phone);
});
afterEach(() => phone.end());

/** Loads the browser's side anew, as another tab does. */
async function openTab() {
  // Without this every tab would be the same copy of the module and agree with itself.
  vi.resetModules();
  const tab = await import("@paperlon/platform");
  await tab.settings.load();
  return tab;
}

/** The folder with the settings of the served folder. */
function folder(): string {
  // Takes the first entry besides the secret. One must be there already, or `join` throws.
  const [name] = readdirSync(phone.settings).filter((entry) => entry !== "secret");
  return join(phone.settings, name);
}

it("keeps every store over a restart", async () => {
  const { settings, snapshots, openingTimes } = await openTab();
  expect(settings.get("fileSave")).toBeUndefined();
  // These changes aren't awaited: the tab must show them at once, and they must be on the disk
  // when the last one below is done.
  void settings.set("fileSave", ["/storage/emulated/0/a.pdf"]);
  void settings.set("viewFileCount", 1);
  void snapshots.set("SortCubit", { code: "nameAsc" });
  // Setting `undefined` removes the value, also when it was set only just before.
  void settings.set("viewFileCount", undefined);
  expect(settings.get("fileSave")).toEqual(["/storage/emulated/0/a.pdf"]);
  // On a plain object, assigning to this key would touch the prototype and store nothing, so the
  // stores must treat it as an ordinary name.
  await openingTimes.set("__proto__", 5);

  await phone.restart();
  openPage(phone);
  const later = await openTab();
  expect(later.settings.get("fileSave")).toEqual(["/storage/emulated/0/a.pdf"]);
  expect(later.settings.get("viewFileCount")).toBeUndefined();
  expect(later.snapshots.get("SortCubit")).toEqual({ code: "nameAsc" });
  expect(later.openingTimes.get("__proto__")).toBe(5);
});

it("keeps what is common for every served folder, and the rest for its own", async () => {
  const { settings, commonSettings } = await openTab();
  await settings.set("viewFileCount", 7);
  await commonSettings.set("isFirstUseApp", false);
  const storage = join(phone.storage, "Other");
  mkdirSync(storage);
  // A second host with the same settings but another storage folder. It needs a port of its own,
  // as the first still runs.
  const other = await startPhone(() => startHost({ ...phone, storage, port: 0 }));
  const kept = await (await other.ask("/settings")).json();
  // The 7 of the first folder is absent here, while the common value is present.
  expect(kept).toMatchObject({ preferences: [], common: [["isFirstUseApp", false]] });
  await other.end();
});

it("ends with the same values in every tab, whoever changes them", async () => {
  const tabs = [await openTab(), await openTab()];
  const heard = vi.fn();
  tabs[1].settings.onChange("language", heard);
  await tabs[0].settings.set("language", "de");
  // The second tab never asks again, so the change has to come to it by itself, a little later.
  await expect.poll(() => heard.mock.calls).toEqual([["de"]]);

  // Both tabs write the same counter and a key of their own, with pauses of 0 to 4 milliseconds,
  // so that their changes meet in different ways.
  for (let round = 0; round < 20; round++) {
    for (const [index, { settings }] of tabs.entries()) {
      void settings.set("counter", `${index}:${round}`);
      void settings.set(`own ${index}`, round);
    }
    await new Promise((resolve) => setTimeout(resolve, round % 5));
  }
  const kept = () => JSON.parse(readFileSync(join(folder(), "preferences.json"), "utf8"));
  // Each tab's last round is 19. An older value here would mean that one tab's write had undone
  // the other's.
  await expect.poll(kept).toMatchObject({ "own 0": 19, "own 1": 19 });
  for (const { settings } of tabs) {
    await expect.poll(() => settings.get("own 0")).toBe(19);
    await expect.poll(() => settings.get("own 1")).toBe(19);
    // Either tab may have written the counter last, so the file decides what both must show.
    await expect.poll(() => settings.get("counter")).toBe(kept().counter);
  }
});

it("keeps a value that is set while the host is asked for all", async () => {
  const { settings } = await openTab();
  // The reading begins before the value is set, so the host's answer may lack it. The tab must not
  // let that answer replace the newer value.
  const reading = settings.load();
  const written = settings.set("language", "de");
  await reading;
  expect(settings.get("language")).toBe("de");
  await written;
});

// One text is cut off and one is empty; the other two are valid JSON but no object with keys.
it.each(['{"fileSave": ["/sto', "", "[]", "null"])(
  "sets the damaged store %j aside, keeps the others and says so once",
  async (text) => {
    // Keeps the expected warning out of the output and records it for the check below.
    const warn = vi.spyOn(console, "warn").mockReturnValue();
    const { settings, snapshots } = await openTab();
    await settings.set("viewFileCount", 7);
    await snapshots.set("SortCubit", {});
    writeFileSync(join(folder(), "preferences.json"), text);

    const later = await openTab();
    expect(later.settings.get("viewFileCount")).toBeUndefined();
    expect(later.snapshots.get("SortCubit")).toEqual({});
    // Loading found the damage, and this call reports it. The tab opened at the end finds a sound
    // store and has nothing to report.
    expect(later.settings.takeDamage()).toBe(true);
    // Writing again starts a new store, and the damaged text must survive that unchanged in a
    // single file beside it.
    await later.settings.set("viewFileCount", 1);
    const aside = readdirSync(folder()).filter((name) => name.includes("damaged"));
    expect(aside.map((name) => readFileSync(join(folder(), name), "utf8"))).toEqual([text]);
    expect(warn.mock.lastCall![0]).toContain(join(folder(), aside[0]));
    expect((await openTab()).settings.takeDamage()).toBe(false);
  },
);

it("tells who set a value that it could not be written", async () => {
  const { settings } = await openTab();
  await phone.host.close();
  await expect(settings.set("viewFileCount", 1)).rejects.toMatchObject({ code: "unreachable" });
  await phone.restart();
  // The same tab can write again once the host is back, so one failure must not block later
  // changes.
  await settings.set("countOpenFile", 2);
});

it("changes a list that it doesn't know, and takes back what can't be kept", async () => {
  const { settings } = await openTab();
  await settings.changeList("fileSave", { add: ["a.pdf", "b.pdf"] });
  // This copy never loads the list: its requests fail until the page is opened again below.
  vi.resetModules();
  const late = (await import("@paperlon/platform")).settings;
  const kept = () => late.get("fileSave");
  vi.stubGlobal("fetch", () => Promise.reject(new TypeError("No connection")));
  await expect(late.load()).rejects.toThrow();
  // Adding, removing and adding again shows "c.pdf" at once. When all three fail, each has to be
  // taken back, which leaves no list rather than an empty one.
  const lost = ["add", "remove", "add"].map((step) =>
    late.changeList("fileSave", { [step]: ["c.pdf"] }),
  );
  expect(kept()).toEqual(["c.pdf"]);
  for (const { status } of await Promise.allSettled(lost)) expect(status).toBe("rejected");
  expect(kept()).toBeUndefined();

  openPage(phone);
  // The tab sends its changes and not a whole list, as it knows none. The host applies them to
  // "a.pdf" and "b.pdf", which gives "b.pdf" and "d.pdf".
  await late.changeList("fileSave", { add: ["d.pdf"], remove: ["a.pdf"] });
  expect(kept()).toEqual(["b.pdf", "d.pdf"]);
  await settings.load();
  expect(settings.get("fileSave")).toEqual(["b.pdf", "d.pdf"]);
});

it("loses no change when two hosts write at once, and waits for none that was killed", async () => {
  const { settings } = await openTab();
  await settings.set("counter", 0);
  // A lock that no running host holds, as one that was killed would leave it. The writes below
  // must get past it.
  writeFileSync(join(folder(), "preferences.json.lock"), "");
  // Works on the same files as the first host, through a port of its own.
  const other = await startPhone(() => startHost({ ...phone, port: 0 }));
  const names = Array.from({ length: 50 }, (_, index) => `${index}.pdf`);
  // Each request adds one name, and odd ones go to the second host. If a host wrote back a list it
  // had read too early, names would be missing.
  const writes = names.map((name, index) => {
    const change = { store: "preferences", key: "fileSave", list: { add: [name] } };
    const headers = { "content-type": "application/json" };
    const body = JSON.stringify([change]);
    return (index % 2 ? other : phone).ask("/settings", { method: "PATCH", body, headers });
  });
  for (const { status } of await Promise.all(writes)) expect(status).toBe(204);
  await settings.load();
  // Compared as sets, because the order in which the two hosts get their turn is open.
  expect(new Set(settings.get("fileSave") as string[])).toEqual(new Set(names));
  await other.end();
});
