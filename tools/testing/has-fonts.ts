import type { Page } from "playwright-core";

/** Whether the browser's letters are as wide as those of PDF files. Some machines have hardly any fonts. */
export function hasFonts(page: Page): Promise<boolean> {
  return page.evaluate(() => {
    const context = new OffscreenCanvas(1, 1).getContext("2d")!;
    context.font = "1000px Helvetica, Arial";
    return Math.abs(context.measureText("Oslo").width - 2056) < 20;
  });
}
