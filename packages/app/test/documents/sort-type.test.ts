import { snapshots } from "@paperlon/platform";
import { expect, test } from "vitest";
import { FileModel } from "../../src/documents/store/file-model.ts";
import { SortCubit, type SortType, sortFiles } from "../../src/documents/store/sort-type.ts";
import { useLibrary } from "./library.ts";

useLibrary();

const document = (name: string, size = 0, modified = 0) =>
  new FileModel({ id: name, file: { path: `/${name}`, size, modified } });

test("names begin with the letter that their first one stands for", () => {
  const sorted = "ьa Eagle emu e\u0301tude élan zebra Жук ëx 你好".split(" ");
  const list = sorted.toReversed().map((name) => document(name));
  expect(sortFiles(list, "nameAsc").map(({ id }) => id)).toEqual(sorted);
  expect(sortFiles(list, "nameDesc").map(({ id }) => id)).toEqual(sorted.toReversed());
});

test.each<[SortType, string]>([
  ["timeNewOld", "cab"],
  ["timeOldNew", "bac"],
  ["sizeSmallBig", "abc"],
  ["sizeBigSmall", "cba"],
])("%s", (sortType, names) => {
  const list = [document("b", 2, 1), document("a", 1, 2), document("c", 3, 3)];
  expect(sortFiles(list, sortType).map(({ id }) => id)).toEqual([...names]);
});

test.each<[unknown, SortType]>([
  [{ code: "nameAsc" }, "nameAsc"],
  [{ code: "unknown" }, "timeNewOld"],
  [{}, "timeNewOld"],
  [undefined, "timeNewOld"],
])("the kept order %j gives %s", async (kept, sortType) => {
  await snapshots.set("SortCubit", kept);
  expect(new SortCubit().state).toBe(sortType);
});
