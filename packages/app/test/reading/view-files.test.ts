/*
 * Drives the application in a real browser through opening, renaming, deleting, scrolling and
 * zooming files that are first written into its storage. The helpers find elements by role and
 * visible name, and look at the shared page only when they are called, so they follow it when a
 * test puts another page there. Tests on the shared page finish at the list of files, because the
 * next one starts by tapping a name or opening a picture. The touch runs at the end give that
 * variable a new page and don't put the old one back.
 */
import { readdirSync } from "node:fs";
import type { Locator, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { makePdf, writeInto } from "../../../../tools/testing/files.ts";
import { flick } from "../../../../tools/testing/flick.ts";
import { makePicture, makePng } from "../../../../tools/testing/make-png.ts";
import { installOffice } from "../../../../tools/testing/office/install-office.ts";
import type {} from "../../src/reading/view-image-screen.tsx";
import { type Application, holdBack, startApplication } from "../application.ts";

let application: Application;
let page: Page;

beforeAll(async () => {
  application = await startApplication();
  installOffice(application.settings);
  // The office names hold either PDF bytes or a single word. "locked" and "refuse" belong to the
  // two files for which a test below expects the password message and the damage message.
  const files = {
    "letter.docx": makePdf(["Dear reader"]),
    "salaries.xlsx": "locked",
    "talk.ppt": "refuse",
    "guide.doc": makePdf(["Start", "Middle", "End"]),
    "lake.png": makePng(makePicture(2, 8)),
    "torn.jpg": "no picture",
  };
  for (const [name, data] of Object.entries(files)) writeInto(application.storage, name, data);
  page = await application.open();
});
afterAll(() => application.close());

/**
 * The exact match matters: without it "Delete" would also fit "Delete from Device", and "1" any
 * longer name with that digit in it.
 */
const button = (name: string) => page.getByRole("button", { name, exact: true });
const view = (name: string) => page.getByRole("main", { name, exact: true });
// One that was left moves out of sight below it.
const list = () => page.getByRole("navigation").last();
const tapFile = (name: string) =>
  page.getByRole("tabpanel", { name: "All" }).getByText(name).click();

test("shows a document, also under a new name, and deletes it", async () => {
  await tapFile("letter.docx");
  // A handle stays bound to this one node, while a locator would look again and accept a new one.
  // So isConnected can tell after the rename that the page on screen was kept, not built anew.
  const shown = await view("letter.docx").getByRole("region", { name: "1/1" }).elementHandle();
  await button("More").last().click();
  await button("Rename").click();
  await page.getByRole("textbox", { name: "File name" }).fill("A letter to all readers");
  await button("Save").click();
  // The heading shortens long names in the middle: of "A letter to all readers.docx" it keeps the
  // first 12 characters and the last 8, with three dots between them.
  const title = page.getByRole("heading", { name: "A letter to ...ers.docx" });
  await title.waitFor();
  expect(await shown.evaluate((element) => element.isConnected)).toBe(true);

  await button("Back").click();
  // Without this wait the heading of the view that is just leaving could satisfy the next
  // title.waitFor().
  await title.waitFor({ state: "detached" });
  await button("Recent").click();
  await page.getByRole("region", { name: "Today" }).getByText("A letter to all").first().click();
  await title.waitFor();
  await button("More").last().click();
  await button("Delete from Device").click();
  await button("Delete").click();
  await list().waitFor();
  const findLetters = () =>
    readdirSync(application.storage).filter((name) => name.endsWith(".docx"));
  // Polled because the list may be back before the file has left the disk. letter.docx is the sole
  // .docx at this point; the next test adds its own later.
  await expect.poll(findLetters).toEqual([]);
  await button("Document").click();
});

test("misses no document that is just getting another name", async () => {
  writeInto(application.storage, "draft.docx", makePdf(["Dear reader"]));
  await page.reload();
  // The request for the document's content hangs until release() is called, so that the rename
  // below overtakes it.
  const release = await holdBack(page, "**/office?*");
  await tapFile("draft.docx");
  await view("draft.docx").getByRole("button", { name: "More" }).click();
  await button("Rename").click();
  await page.getByRole("textbox", { name: "File name" }).fill("final");
  // Listening starts before Save, as the answer for the old name could otherwise pass unheard. It
  // is awaited in the route below.
  const missed = page.waitForResponse("**/office?*draft.docx");
  // Fixes the order of events: the rename is carried out first, then the held request for
  // draft.docx goes on and gets its answer, and only then does the page hear that the rename is
  // done. The document must still appear as final.docx, with no dialog left over from the old
  // name.
  await page.route("**/files/name?*", async (route) => {
    const response = await route.fetch();
    release();
    await missed;
    await route.fulfill({ response });
  });
  await button("Save").click();
  await view("final.docx").getByRole("region", { name: "1/1" }).waitFor();
  await expect.poll(() => page.getByRole("dialog").count()).toBe(0);
  await page.goBack();
  await list().waitFor();
});

test("says in the user's language how far a document is scrolled", async () => {
  const other = await application.open({ locale: "de" });
  await other.getByRole("tabpanel").first().getByText("guide.doc").click();
  const head = (await other.getByRole("button", { name: "1", exact: true }).boundingBox())!;
  await other.mouse.move(head.x + 5, head.y + 5);
  await other.mouse.down();
  // 2000 pixels lead far beyond the window, so the head stops at its lower end and page 3 of 3 is
  // reached whatever the window's height. The steps give moves in between, as a drag has.
  await other.mouse.move(head.x + 5, head.y + 2000, { steps: 5 });
  await other.getByText("3 von 3", { exact: true }).waitFor();
  await other.context().close();
});

test("says why a document is not shown", async () => {
  const reasons = {
    "salaries.xlsx": "is password protected",
    "talk.ppt": "It is damaged, or not what its name says",
  };
  for (const [name, reason] of Object.entries(reasons)) {
    await tapFile(name);
    await page.getByRole("dialog").getByText(reason).waitFor();
    await button("OK").click();
    await list().waitFor();
  }
});

test("shows a picture, which can be zoomed but not lost", async () => {
  await openPicture("lake.png");
  const picture = page.getByRole("img", { name: "lake.png" });
  const box = async () => (await picture.boundingBox())!;
  const { x, y, width, height } = await box();
  await page.mouse.move(x + 1, y + height / 2);
  // Both factors are measured against the width before any zoom. The second round starts at twice
  // that width and has to end at half of it, so 2 and 0.5 are the limits between which the wheel
  // works.
  for (const [delta, factor] of [
    [-100, 2],
    [100, 0.5],
  ]) {
    for (let turn = 0; turn < 10; turn++) await page.mouse.wheel(0, delta);
    await expect.poll(async () => (await box()).width / width).toBeCloseTo(factor);
  }

  /** Tells of a pinch as Safari does. Gives whether the window zooms, too. */
  const pinch = (type: string, scale: number) =>
    picture.evaluate(
      (target, [type, scale]) => {
        const event = new MouseEvent(type, { bubbles: true, cancelable: true });
        // dispatchEvent gives false when a listener has called preventDefault, which is what keeps
        // the window itself from zooming. The scale is put on by hand since a MouseEvent has none.
        return target.dispatchEvent(Object.assign(event, { scale }));
      },
      [type, scale] as const,
    );
  // The scale counts from the start of a gesture, so 1.1 and then 1.2 make 1.2, not 1.32. Two
  // gestures take the picture from 0.5 to 0.6 and on to 0.72.
  for (let turn = 0; turn < 2; turn++) {
    expect(await pinch("gesturestart", 1)).toBe(false);
    for (const scale of [1.1, 1.2]) expect(await pinch("gesturechange", scale)).toBe(false);
  }
  expect((await box()).width / width).toBeCloseTo(0.5 * 1.2 ** 2);
  // Fingers on the screen zoom by themselves.
  await picture.evaluate((target) => {
    const touches = [0, 1].map((identifier) => new Touch({ identifier, target }));
    target.dispatchEvent(new TouchEvent("touchstart", { bubbles: true, touches }));
  });
  await pinch("gesturestart", 1);
  await pinch("gesturechange", 1.2);
  // Still 0.72. If the gesture counted beside the two touches, it would be 0.864.
  expect((await box()).width / width).toBeCloseTo(0.5 * 1.2 ** 2);
  await page.goBack();
  await list().waitFor();
});

test("says that a picture can't be shown", async () => {
  await openPicture("torn.jpg");
  await page.getByRole("dialog").getByText("It is damaged").waitFor();
  await button("OK").click();
  await list().waitFor();
});

// Each entry opens something and gives the element to be flicked. The functions run inside the
// test, after it has set the new page.
test.each<[string, () => Promise<Locator>]>([
  [
    "the pages",
    async () => {
      await tapFile("guide.doc");
      return page.getByRole("region", { name: "1/3" });
    },
  ],
  [
    "the scroll head",
    async () => {
      await tapFile("guide.doc");
      return button("1");
    },
  ],
  [
    "a sheet",
    async () => {
      await tapFile("guide.doc");
      await view("guide.doc").getByRole("button", { name: "More" }).tap();
      return page.getByRole("dialog");
    },
  ],
  [
    "a picture",
    async () => {
      await openPicture("lake.png");
      return page.getByRole("img", { name: "lake.png" });
    },
  ],
])("the first tap after a finger has quickly moved %s counts", async (_, show) => {
  page = await application.open({ isMobile: true, hasTouch: true });
  const shown = await show();
  // Waits until it stands still.
  await shown.tap({ trial: true });
  // Measured only now because the flick works with bare coordinates and would miss an element that
  // is still sliding in.
  const { x, y, width } = (await shown.boundingBox())!;
  // A sheet is moved by its upper edge.
  const top = y + 12;
  await flick(await page.context().newCDPSession(page), x + width / 2, top, top + 300);
  // One tap has to be enough. If the movement that is still running swallowed it, the list would
  // not come and the test would time out.
  await button("Back").tap();
  await list().waitFor();
});

/** Opens a picture as the application does with one that comes from outside. */
async function openPicture(name: string): Promise<void> {
  // The function runs in the browser and can't see the test's variables, so the path is handed
  // over as an argument. The list is what a step back from the picture leads to.
  await page.evaluate((path) => {
    const fileModel = new stage.FileModel({ id: "", file: { path, size: 0, modified: 0 } });
    stage.appRouter.replaceAll("ViewImageRoute", { fileModel, fromReload: true });
  }, `/storage/emulated/0/${name}`);
}
