/*
 * Checks the order of files by name, time and size, and which order SortCubit begins with. Lists
 * are handed to sortFiles out of order, and the result is compared by id, which is the name here.
 */
import { snapshots } from "@paperlon/platform";
import { expect, test } from "vitest";
import { FileModel } from "../../src/documents/store/file-model.ts";
import { SortCubit, type SortType, sortFiles } from "../../src/documents/store/sort-type.ts";
import { useLibrary } from "./library.ts";

useLibrary();

const document = (name: string, size = 0, modified = 0) =>
  new FileModel({ id: name, file: { path: `/${name}`, size, modified } });

test.each([
  ["de", "2 10 Apfel Äpfel A\u0308pfel2 Azur Čapek Dach emu Zebra Жук 你好"],
  ["tr", "cam çam dam ısı iz"],
])("names are sorted as people do it in the language %s", (language, names) => {
  const sorted = names.split(" ");
  // Backwards, so that a sort which does nothing fails.
  const list = sorted.toReversed().map((name) => document(name));
  const sort = (files: FileModel[], order: SortType) =>
    sortFiles(files, order, language).map(({ id }) => id);
  expect(sort(list, "nameAsc")).toEqual(sorted);
  expect(sort(list, "nameDesc")).toEqual(sorted.toReversed());
  const more = [document("Ζ"), ...list, document("0")];
  // The added letter may stand anywhere, but it must not disturb the order of the others around
  // it.
  expect(sort(more, "nameAsc").filter((name) => name !== "Ζ")).toEqual(["0", ...sorted]);
});

test.each<[SortType, string]>([
  ["timeNewOld", "cab"],
  ["timeOldNew", "bac"],
  ["sizeSmallBig", "abc"],
  ["sizeBigSmall", "cba"],
])("%s", (sortType, names) => {
  // Times are b 1, a 2 and c 3, so the newest first gives c, a, b. Sizes are a 1, b 2 and c 3.
  const list = [document("b", 2, 1), document("a", 1, 2), document("c", 3, 3)];
  expect(sortFiles(list, sortType, "en").map(({ id }) => id)).toEqual([...names]);
});

test.each<[unknown, SortType]>([
  [{ code: "nameAsc" }, "nameAsc"],
  [{ code: "unknown" }, "timeNewOld"],
  [{}, "timeNewOld"],
  [undefined, "timeNewOld"],
])("the kept order %j gives %s", async (kept, sortType) => {
  // The order has to be kept before the cubit is made, since its first state comes from there. An
  // unknown or missing code gives timeNewOld.
  await snapshots.set("SortCubit", kept);
  expect(new SortCubit().state).toBe(sortType);
});
