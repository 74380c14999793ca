/*
 * Checks what a page can do with files against a real folder on disk. Each test gets a phone of
 * its own; `put` writes into its storage directly, while calls of `files` name the same place by a
 * path under `root`. Comparing both sides shows what the page is told and what really happened.
 * Besides plain use, tests cover links, odd names, missing rights, and calls or programs that want
 * the same file at once.
 */
import {
  chmodSync,
  chownSync,
  existsSync,
  linkSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  symlinkSync,
  utimesSync,
  writeFileSync,
} from "node:fs";
import { request } from "node:http";
import { join } from "node:path";
import { type FileInfo, files, type OwnPath, office, readable } from "@paperlon/platform";
import { startHost } from "@paperlon/platform/host";
import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { openPage, type Phone, startPhone } from "../../../tools/testing/phone.ts";

/**
 * The storage as the page names it: `${root}/a.pdf` is `a.pdf` in the real folder `phone.storage`.
 */
const root = "/storage/emulated/0";
let phone: Phone;

beforeEach(async () => {
  phone = await startPhone();
  openPage(phone);
});
afterEach(() => phone.end());

/**
 * Returns the real path, not the one that `files` takes. The content is the name unless given, so
 * reading a file later tells which one it was.
 */
function put(name: string, content = name): string {
  const path = join(phone.storage, name);
  mkdirSync(join(path, ".."), { recursive: true });
  writeFileSync(path, content);
  return path;
}

function bytes(text: string): Uint8Array {
  return new TextEncoder().encode(text);
}

async function read(path: string): Promise<string> {
  return new TextDecoder().decode(await files.read(path));
}

/**
 * Joins the batches and sorts them by path, so that tests don't depend on the order in which
 * folders are read.
 */
async function walk(skip: string[] = [], options = {}): Promise<FileInfo[]> {
  const found: FileInfo[] = [];
  for await (const batch of files.walk(root, skip, options)) found.push(...batch);
  return found.sort((a, b) => (a.path < b.path ? -1 : 1));
}

describe("walking the storage", () => {
  it("finds every file with its size and time, but no links and no folder left out", async () => {
    const time = new Date(1_700_000_000_123);
    utimesSync(put("Report.PDF", "12345"), time, time);
    // Left out with its folder, while "Androids" only begins with the same letters and
    // "Music/Android" lies elsewhere; both must be found.
    put("Android/data/a.pdf");
    put("Androids/b.pdf");
    put("Music/Android/c & d.txt");
    // Points to the folder above, so a walk that followed it would go round in circles.
    symlinkSync("..", join(phone.storage, "Music/up"));
    symlinkSync("Report.PDF", join(phone.storage, "link.pdf"));

    const found = await walk([`${root}/Android`]);
    expect(found.map(({ path }) => path)).toEqual([
      `${root}/Androids/b.pdf`,
      `${root}/Music/Android/c & d.txt`,
      `${root}/Report.PDF`,
    ]);
    expect(found[2]).toEqual({ path: `${root}/Report.PDF`, size: 5, modified: time.getTime() });
    // Nothing is left out here, so all four files count, "Report.PDF" among them: capitals in an
    // ending make no difference.
    expect(await walk([], { endings: [".pdf", ".txt"] })).toHaveLength(4);
    expect(await walk([], { endings: [".txt"] })).toHaveLength(1);
  });

  // Other systems don't take such names.
  it.runIf(process.platform === "linux")("finds and keeps names that are no text", async () => {
    const names = ["M\xe4rz.pdf", "\xef\x9e\x84.pdf", "\xff/\xe4.pdf"];
    // Latin-1 turns each character into one byte, and a byte such as E4 on its own is not valid
    // UTF-8. The path has to be a buffer, as a string would be encoded differently.
    const real = (name: string) => Buffer.from(join(phone.storage, name), "latin1");
    mkdirSync(real("\xff"));
    for (const name of names) writeFileSync(real(name), name);
    const found = (await walk()).map(({ path }) => path);
    const readableNames = found.map(readable);
    expect(readableNames).toContain(`${root}/M\u00e4rz.pdf`);
    expect(readableNames).toContain(`${root}/\u00ff/\u00e4.pdf`);
    // Sends each path through every operation and back to its old name. A path that lost a byte on
    // the way would miss its file or leave another one behind.
    for (const path of found) {
      await files.change(path, (data) => data);
      const copy = await files.create(path, await files.read(path));
      await files.remove(path);
      await files.rename(copy.path, path);
    }
    for (const name of names) expect(readFileSync(real(name), "utf8")).toBe(name);
    expect(await walk()).toHaveLength(names.length);
  });

  it("fails when the folder cannot be read", async () => {
    // The walk is a generator, so the failure comes with the first `next` and not with the call.
    await expect(files.walk(`${root}/gone`, []).next()).rejects.toMatchObject({ code: "missing" });
  });

  it("removes what a killed host left behind long ago", async () => {
    const names = [1, 2].map((n) => `.paperlon-0000000${n}-0000-0000-0000-000000000000.new`);
    const [old] = names.map((name) => put(name));
    // Makes the first file look decades old. Only that one is removed; the other could belong to a
    // write that is still going on, so it stays but is not listed.
    utimesSync(old, 0, 0);
    expect(await walk()).toEqual([]);
    expect(readdirSync(phone.storage)).toEqual([names[1]]);

    const own = readdirSync(phone.settings).find((name) => name !== "secret")!;
    // Leftovers may also lie in the settings folder and in the application's cache, which no walk
    // visits; the host's start clears those.
    const others = ["", join(own, "cache")].map((folder) => join(phone.settings, folder, names[0]));
    for (const other of others) {
      writeFileSync(other, "");
      utimesSync(other, 0, 0);
    }
    await phone.restart();
    // The host may clean up after it has begun to answer, so this waits for it.
    await expect.poll(() => others.filter(existsSync)).toEqual([]);
  });
});

describe("reading", () => {
  it("answers the whole file and parts of it", async () => {
    const modified = new Date(1_700_000_000_123);
    utimesSync(put("a.bin", "0123456789"), modified, modified);
    put("empty.bin", "");
    const path = `${root}/a.bin`;
    const part = async (start: number, end?: number) =>
      new TextDecoder().decode(await files.readRange(path, start, end));
    expect(await read(path)).toBe("0123456789");
    expect(await read(`${root}/empty.bin`)).toBe("");
    const { size, lastModified } = await files.readBlob(path);
    // Both ways to ask have to agree to the millisecond, because a file's time later decides
    // whether it has changed.
    expect({ path, size, modified: lastModified }).toEqual(await files.stat(path));
    // The end is not included and a negative start counts from the end, as with `slice`. Values
    // outside are cut to the file: -30 to 2 gives "01", and 8 to 99 gives "89".
    expect(await part(2, 5)).toBe("234");
    expect(await part(-3)).toBe("789");
    expect(await part(-30, 2)).toBe("01");
    expect(await part(8, 99)).toBe("89");
    expect(await part(5, 5)).toBe("");
  });

  it("answers the ends of many files at once, and nothing of one that can't be read", async () => {
    put("long.bin", "0123456789");
    put("short.bin", "ab");
    const paths = ["long.bin", "gone.bin", "short.bin", "../outside.bin"];
    // Answers keep the order of the paths, so a file that can't be read has to leave an empty
    // entry instead of none.
    const ends = await files.readEnds(
      paths.map((path) => `${root}/${path}`),
      3,
    );
    expect(ends.map((end) => new TextDecoder().decode(end))).toEqual(["789", "", "ab", ""]);
  });

  it("never lets the browser take a document for a page", async () => {
    put("page.html", "<script>alert(1)</script>");
    const { headers } = await phone.ask(`/files?path=${root}/page.html`);
    expect(headers.get("content-type")).toBe("application/octet-stream");
    expect(headers.get("x-content-type-options")).toBe("nosniff");
  });
});

describe("paths that lead out of the folder", () => {
  // Tries steps upwards, plain, encoded and with backslashes, a zero byte, links, a folder whose
  // name only begins like the root, paths of the real system, and ones that are relative or empty.
  it.each([
    root,
    `${root}/../settings/secret`,
    `${root}/Music/../../settings/secret`,
    `${root}/..%2Fsettings%2Fsecret`,
    `${root}/..\\settings\\secret`,
    `${root}/a.pdf\0.txt`,
    `${root}/out/secret`,
    `${root}/secret.pdf`,
    `${root}1/secret`,
    "/etc/passwd",
    "C:\\Windows\\win.ini",
    "settings/secret",
    "",
  ])("refuses %j", async (path) => {
    // Two links lead out of the storage, one to a folder and one straight to a file; `/out/secret`
    // and `/secret.pdf` use them.
    symlinkSync(phone.settings, join(phone.storage, "out"));
    symlinkSync(join(phone.settings, "secret"), join(phone.storage, "secret.pdf"));
    const secret = readFileSync(join(phone.settings, "secret"), "utf8");
    put("own.pdf");

    const refused = { code: expect.stringMatching(/denied|missing/) };
    await expect(files.read(path)).rejects.toMatchObject(refused);
    await expect(files.change(path, () => bytes("x"))).rejects.toMatchObject(refused);
    await expect(files.writeOwn(path as OwnPath, bytes("x"))).rejects.toMatchObject(refused);
    // A link or an odd name may be removed, but nothing that lies outside.
    await files.create(path, bytes("x")).catch(() => undefined);
    await files.rename(path, `${root}/taken.pdf`).catch(() => undefined);
    await files.rename(`${root}/own.pdf`, path).catch(() => undefined);
    await files.remove(path).catch(() => undefined);
    expect(readFileSync(join(phone.settings, "secret"), "utf8")).toBe(secret);
    // Nothing may have appeared next to the storage either.
    expect(readdirSync(join(phone.storage, "..")).sort()).toEqual([
      "application",
      "settings",
      "storage",
    ]);
  });

  it("follows links that stay inside, and names no real folder in an error", async () => {
    put("Music/a.pdf");
    symlinkSync("Music", join(phone.storage, "Songs"));
    expect(await read(`${root}/Songs/a.pdf`)).toBe("Music/a.pdf");
    await files.change(`${root}/Songs/a.pdf`, () => bytes("new"));
    expect(readFileSync(join(phone.storage, "Music/a.pdf"), "utf8")).toBe("new");
    const answer = await phone.ask(`/files?path=${root}/Music`);
    // Reading a folder fails like a missing file, with an empty body that can't give away a real
    // path.
    expect([answer.status, await answer.text()]).toEqual([404, ""]);
  });
});

describe("writing", () => {
  it("makes the Download folder and the application's own, but no other", async () => {
    const written = await files.create(`${root}/Download/é 1.pdf`, bytes("new"));
    expect(written).toEqual(await files.stat(`${root}/Download/é 1.pdf`));
    expect(readFileSync(join(phone.storage, "Download/é 1.pdf"), "utf8")).toBe("new");
    await files.writeOwn("/data/user/0/paperlon/cache/pages/1.png", bytes("page"));
    expect(await read("/data/user/0/paperlon/cache/pages/1.png")).toBe("page");
    await expect(files.create(`${root}/gone/a.pdf`, bytes("x"))).rejects.toMatchObject({
      code: "missing",
    });
    // Only the download is listed; the application's own file lies outside the storage.
    expect(await walk()).toHaveLength(1);
  });

  it("keeps whose the file is and who may read it", async () => {
    const path = put("private.pdf");
    chmodSync(path, 0o640);
    // Others may not give a file away.
    if (process.getuid?.() === 0) chownSync(path, 1, 1);
    const { uid, gid, mode } = statSync(path);
    // The content arrives in a new file that takes the old one's place, so owner and rights have
    // to be carried over.
    await files.change(`${root}/private.pdf`, () => bytes("new"));
    expect(statSync(path)).toMatchObject({ uid, gid, mode });
  });

  it("gives each of those who want a name at once one of its own", async () => {
    const taken = put("a.pdf", "another document");
    // A mebibyte each, so that the writes overlap and compete for the same free names.
    const contents = ["a", "b", "c", "d", "e"].map((letter) => letter.repeat(2 ** 20));
    const made = await Promise.all(
      contents.map((text) => files.create(`${root}/a.pdf`, bytes(text))),
    );
    expect(await Promise.all(made.map(({ path }) => read(path)))).toEqual(contents);
    expect(readdirSync(phone.storage).sort()).toEqual([
      ...[1, 2, 3, 4, 5].map((number) => `a (${number}).pdf`),
      "a.pdf",
    ]);
    expect(readFileSync(taken, "utf8")).toBe("another document");
  });

  // A number behind the name is counted up, also from 9 to 10, but a year is part of the name and
  // gets a number of its own.
  it.each([
    ["a (1).pdf", "a (2).pdf"],
    ["a (9).pdf", "a (10).pdf"],
    ["Taxes (2026).pdf", "Taxes (2026) (1).pdf"],
  ])("counts on where a copy is copied: %s", async (name, next) => {
    put(name);
    expect(await files.create(`${root}/${name}`, bytes("new"))).toMatchObject({
      path: `${root}/${next}`,
    });
  });

  it("finds a free name also for one that can't get longer", async () => {
    // Each "é" takes two bytes, so the name has 254, and usual file systems allow 255. Room for
    // the four bytes of " (1)" comes from dropping two letters, which gives 254 again.
    const name = `${"é".repeat(125)}.pdf`;
    put(name);
    const { path } = await files.create(`${root}/${name}`, bytes("new"));
    expect(path).toBe(`${root}/${"é".repeat(123)} (1).pdf`);
    expect(await read(path)).toBe("new");
  });

  it("changes a file only while it is the one that was read", async () => {
    const path = `${root}/a.pdf`;
    const real = put("a.pdf", "old");
    // "old" becomes "older". What is returned describes the file as written, and `replace` takes
    // it as proof of what the caller has seen.
    const seen = await files.change(path, (data) => bytes(`${new TextDecoder().decode(data)}er`));
    expect([await read(path), seen.size]).toEqual(["older", 5]);

    // The old and the new text share their first 3 bytes, "old"; with that number given, the file
    // must still hold the whole new text.
    const longer = await files.replace(seen, bytes("olden times"), 3);
    expect([await read(path), longer.size]).toEqual(["olden times", 11]);
    expect(await files.replace(longer, bytes("older"))).toMatchObject({ size: 5 });

    const refused = { code: "changed" };
    // The callback runs between reading and writing, so this is another program that gets in
    // between.
    const changed = files.change(path, () => {
      // As long as before: the time alone tells.
      writeFileSync(real, "their");
      utimesSync(real, 1, 1);
      return bytes("mine");
    });
    await expect(changed).rejects.toMatchObject(refused);
    // `seen` has the right size but belongs to an earlier version, so it is refused, with or
    // without a number of shared bytes.
    await expect(files.replace(seen, bytes("mine"))).rejects.toMatchObject(refused);
    await expect(files.replace(seen, bytes("mine"), 2)).rejects.toMatchObject(refused);
    rmSync(real);
    await expect(files.replace(seen, bytes("mine"))).rejects.toMatchObject({ code: "missing" });
    writeFileSync(real, "theirs");

    const now = (await files.stat(path))!;
    // Both start from the same version. The first to finish makes it out of date for the other,
    // and which one wins is open, hence the sorting.
    const writes = ["one", "two"].map((text) => files.replace(now, bytes(text)));
    const outcomes = (await Promise.allSettled(writes)).map(({ status }) => status);
    expect(outcomes.sort()).toEqual(["fulfilled", "rejected"]);
    expect(readdirSync(phone.storage)).toEqual(["a.pdf"]);
  });

  it("keeps the old file when the new one arrives only in part", async () => {
    put("a.pdf", "old");
    const place = await phone.find(`${root}/a.pdf`);
    // Announces 1000 bytes, of which only three are sent before the connection is cut.
    const headers = { authorization: phone.authorization, "content-length": 1000 };
    const upload = request(place, { method: "PUT", headers });
    // Destroying the request raises an error event, which would fail the run if nobody listened.
    upload.on("error", () => undefined).write("new");
    // A second entry in the folder shows that the upload has begun and goes to a file beside the
    // old one.
    await expect.poll(() => readdirSync(phone.storage)).toHaveLength(2);
    upload.destroy();
    await expect.poll(() => readdirSync(phone.storage)).toEqual(["a.pdf"]);
    expect(await read(`${root}/a.pdf`)).toBe("old");
  });
});

describe("renaming", () => {
  it("never replaces a file", async () => {
    put("a.pdf");
    put("b.pdf");
    // A hard link is a second name of the same file. The system's own rename reports success for
    // such a pair and does nothing, so this case has to be refused separately.
    linkSync(join(phone.storage, "a.pdf"), join(phone.storage, "same.pdf"));
    for (const name of ["b.pdf", "a.pdf", "same.pdf"]) {
      await expect(files.rename(`${root}/a.pdf`, `${root}/${name}`)).rejects.toMatchObject({
        code: "exists",
      });
    }
    await expect(files.rename(`${root}/gone.pdf`, `${root}/new.pdf`)).rejects.toMatchObject({
      code: "missing",
    });
    expect(await read(`${root}/b.pdf`)).toBe("b.pdf");
    expect(readdirSync(phone.storage).sort()).toEqual(["a.pdf", "b.pdf", "same.pdf"]);
  });

  it.runIf(process.platform === "linux")(
    "takes names for two that differ in capitals",
    async () => {
      // Where capitals count these are two files, so the new name is taken although it differs
      // only in them.
      put("a.pdf");
      put("A.pdf");
      await expect(files.rename(`${root}/a.pdf`, `${root}/A.pdf`)).rejects.toMatchObject({
        code: "exists",
      });
      expect(await read(`${root}/A.pdf`)).toBe("A.pdf");
    },
  );

  it("gives a name to one of those who want it at once", async () => {
    const names = Array.from({ length: 20 }, (_, index) => `${index}.pdf`);
    for (const name of names) put(name);
    const results = await Promise.allSettled(
      names.map((name) => files.rename(`${root}/${name}`, `${root}/new.pdf`)),
    );
    const renamed = names.filter((_, index) => results[index]?.status === "fulfilled");
    expect(renamed).toHaveLength(1);
    // Each file contains its old name, so the content tells whether the call that reported success
    // is the one that got the name.
    expect(await read(`${root}/new.pdf`)).toBe(renamed[0]);
    // Those who lost still have their files: 19 under the old names and one under the new.
    expect(await walk()).toHaveLength(20);
  });
});

it("keeps its settings closed where they lie in the served folder", async () => {
  const home = await startPhone((options) =>
    startHost({ ...options, settings: join(options.storage, "data") }),
  );
  // From here on `files` talks to this phone instead of the one from `beforeEach`, while `phone`
  // still names that other one.
  openPage(home);
  await files.writeOwn("/data/user/0/paperlon/files/a.pdf", bytes("own"));
  expect(await read("/data/user/0/paperlon/files/a.pdf")).toBe("own");
  // The settings lie inside the walked folder here, but neither they nor the application's own
  // files may be listed.
  expect(await walk()).toEqual([]);
  await expect(files.read(`${root}/data/secret`)).rejects.toMatchObject({ code: "denied" });
  await home.end();
});

it("removes files", async () => {
  const path = put("a.pdf");
  await files.remove(`${root}/a.pdf`);
  expect(existsSync(path)).toBe(false);
  // A missing file is no error for `stat`, but it is one for `remove`.
  expect(await files.stat(`${root}/a.pdf`)).toBeUndefined();
  await expect(files.remove(`${root}/a.pdf`)).rejects.toMatchObject({ code: "missing" });
});

// Rights don't hold back the root user, so these refusals can't be seen there.
it.skipIf(process.getuid?.() === 0)("respects what the user may not read or change", async () => {
  // The folder allows new files, so putting another in this one's place would work. The file's own
  // rights have to be respected all the same.
  chmodSync(put("closed/a.pdf", "old"), 0o444);
  chmodSync(put("secret.doc"), 0);
  const denied = { code: "denied" };
  await expect(files.change(`${root}/closed/a.pdf`, () => bytes("new"))).rejects.toMatchObject(
    denied,
  );
  await expect(files.read(`${root}/secret.doc`)).rejects.toMatchObject(denied);
  await expect(office.toPdf(`${root}/secret.doc`)).rejects.toMatchObject(denied);
  chmodSync(join(phone.storage, "closed"), 0);
  const unreadable: string[] = [];
  const found = await walk([], { onUnreadable: (folder: string) => unreadable.push(folder) });
  // The file without rights is still listed, as its size and time can be read. The closed folder
  // is reported, and the walk goes on.
  expect([found.length, unreadable]).toEqual([1, [`${root}/closed`]]);
  // Gives the rights back so that the folder can be cleared away afterwards.
  chmodSync(join(phone.storage, "closed"), 0o700);
});
