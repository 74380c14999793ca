/*
 * Makes pictures of a page in a real browser, from the file in the phone's storage to the finished
 * image. The test writes the document and opens the page; the function given to `evaluate` runs
 * over there and uses the global `platform`.
 */
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Platform } from "../page/main.ts";
import { startTestPage, type TestPage } from "../test-page.ts";
import { makeForeignText } from "./fonts.ts";

/**
 * Exists in the page alone. Here it only gives the evaluated function its types.
 */
declare const platform: Platform;

let open: TestPage;

beforeAll(async () => {
  open = await startTestPage();
  const file = makeForeignText("GB1", "UniGB-UTF16-H", "4E2D");
  writeFileSync(join(open.phone.storage, "a.pdf"), file);
  await open.page.goto(open.phone.host.address);
});
afterAll(() => open.end());

test.each(["image/png", "image/jpeg"] as const)(
  "makes pictures of pages as %s, with fonts that the host has",
  async (type) => {
    // The function can't see the test's variables, so `type` is handed over as an argument.
    const picture = await open.page.evaluate(async (type) => {
      const { renderer, files } = platform;
      // The page's path for the file that `beforeAll` wrote into the phone's storage folder.
      const readDocument = () => files.readBlob("/storage/emulated/0/a.pdf");
      await renderer.initializePdfRenderer({ documentID: "a", readDocument });
      // The page measures 100 points, and a point is 1/72 inch, so 144 dots per inch give 200
      // pixels.
      const request = { documentID: "a", pageNumber: 1, dotsPerInch: 144, type };
      const blob = await renderer.getPicture(request);
      await renderer.closeDocument("a");
      const { width, height } = await createImageBitmap(blob);
      const canvas = new OffscreenCanvas(width, height);
      const context = canvas.getContext("2d")!;
      context.drawImage(await createImageBitmap(blob), 0, 0);
      const { data } = context.getImageData(0, 0, width, height);
      // Looks at the red byte of each pixel only, which counts a dark pixel once.
      const darkPixels = data.filter((value, index) => index % 4 === 0 && value < 100).length;
      return { type: blob.type, width, height, darkPixels };
    }, type);
    expect(picture).toMatchObject({ type, width: 200, height: 200 });
    expect(picture.darkPixels).toBeGreaterThan(1000);
  },
);
