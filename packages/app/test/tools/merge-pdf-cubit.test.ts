/*
 * Taps four files while a look at each is held back, then lets the looks go at once and checks
 * what ends up chosen.
 */
import type { FileInfo } from "@paperlon/platform";
import { expect, test } from "vitest";
import { MergePdfCubit } from "../../src/tools/merge-pdf/merge-pdf-cubit.ts";

test("a slow file is chosen in its turn, unless it is tapped again meanwhile", async () => {
  const [slow, taken, locked, last] = ["slow", "taken", "locked", "last"].map((path) => ({
    path,
    size: 1,
    modified: 1,
  }));
  const merging = new MergePdfCubit();
  let read = () => {};
  const reading = new Promise<void>((resolve) => {
    read = resolve;
  });
  const look = async (file: FileInfo) => {
    await reading;
    return file === locked ? undefined : { file: new Blob(), password: file.path };
  };
  for (const file of [slow, taken, locked, last]) merging.toggleSelection(file, look);
  // The second tap takes the file back while its look is still running, so the look's later result
  // must not bring it in.
  merging.toggleSelection(taken, look);
  expect([slow, taken, locked].map((file) => merging.isExistFile(file))).toEqual([
    true,
    false,
    true,
  ]);
  read();
  const chosen = [slow, last].map((file) => ({ file, password: file.path }));
  await expect.poll(() => merging.state.selectedFiles).toEqual(chosen);
  // A look that yields nothing drops the file from those counted as chosen.
  expect(merging.isExistFile(locked)).toBe(false);
});
