/*
 * Drives the tools that work on pages and pictures through the browser, and checks what they leave
 * in the storage, mostly by painting it. One application serves all the tests; its storage is
 * emptied before each, and `open` sets the `page` that the other helpers use. Several tests hold a
 * request back, act while it is pending and then let it go, which makes the order of events
 * certain where timing would otherwise decide. Pictures saved to the album are decoded in the
 * browser and compared with the renderer's pixels.
 */
import { readdirSync, readFileSync, rmSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { buildFile } from "../../../../tools/testing/build-file.ts";
import { makePdf, writeInto } from "../../../../tools/testing/files.ts";
import { makePng } from "../../../../tools/testing/make-png.ts";
import { runQpdf } from "../../../../tools/testing/qpdf.ts";
import { difference, type Picture, RenderedFile } from "../../../../tools/testing/renderer.ts";
import { untilSeen } from "../../../../tools/testing/until-seen.ts";
import { type Application, holdBack, startApplication } from "../application.ts";
import { expectPages, marked } from "./pages.ts";

let application: Application;
let page: Page;

beforeAll(async () => {
  application = await startApplication();
});
afterAll(() => application.close());
beforeEach(() => {
  for (const name of readdirSync(application.storage)) {
    rmSync(join(application.storage, name), { recursive: true });
  }
});

const open = async () => {
  page = await application.open({ hasTouch: true });
};
/**
 * The result is used as a path: a scan test hands it to a file chooser and later deletes it.
 */
const write = (path: string, data: string | Uint8Array) =>
  writeInto(application.storage, path, data);
const read = (path: string) => readFileSync(join(application.storage, path));
/**
 * `exact` matters for text only: with it "All" doesn't match "Convert All". A regular expression
 * matches as it is written.
 */
const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true });
/**
 * Part of a name is enough here, so `tile(1)` finds pages 10 to 19 as well in a long document, and
 * needs `first()` there.
 */
const tile = (number: number) => page.getByRole("checkbox", { name: `Page ${number}` });
/** What a screen reader says when the focus comes to a page. */
const titles = () =>
  page.evaluate(() => document.activeElement!.ariaLabelledByElements?.map((e) => e.textContent));
/**
 * The tiles come in the order of the document, and slicing five characters off "Page 12" leaves
 * 12.
 */
const order = () =>
  page
    .getByRole("checkbox")
    .evaluateAll((tiles) => tiles.map((tile) => Number(tile.ariaLabel!.slice(5))));

test("pages of a locked file are selected, moved by mouse and keys, and split off", async () => {
  write("a.pdf", runQpdf(marked, ["--encrypt", "secret", "own", "256", "--"]));
  await open();
  await button("More").last().tap();
  await button("Split PDF").tap();
  await button(/^a\.pdf/).tap();
  await page.getByRole("textbox", { name: "Password" }).fill("secret");
  await button("Confirm").tap();

  expect(await tile(3).textContent()).toBe("3");
  await tile(3).tap();
  await button("Preview: Page 1").tap();
  await button("Select").tap();
  await tile(3).hover();
  await page.mouse.down();
  // In Safari a click on what was dragged follows.
  await tile(3).evaluate((each: HTMLElement) => {
    addEventListener("mouseup", () => each.click(), { once: true });
  });
  // Page 3 has to stay selected despite that click. `force` skips the check that nothing covers
  // the tile, as the dragged one may lie on it.
  await tile(1).hover({ force: true });
  await page.mouse.up();
  await expect.poll(order).toEqual([3, 1, 2]);
  await tile(1).focus();
  // The key moves the focused page one place to the left: 3, 1, 2 becomes 1, 3, 2.
  await page.keyboard.press("Shift+ArrowLeft");
  await expect.poll(order).toEqual([1, 3, 2]);

  await button("Split").tap();
  await page.getByRole("textbox").fill("Some");
  await page.keyboard.press("Enter");
  await page.getByText("Split PDF Successfully!").waitFor();
  const source = new RenderedFile(marked);
  // Pages 1 and 3 were selected, and they come in the order on the screen; the indexes count from
  // 0.
  expectPages(read("Download/Some.pdf"), [
    [source, 0],
    [source, 2],
  ]);
  // What worked covers nothing any more, and the new page has kept the focus, so that it is read out.
  expect(await titles()).toEqual(["Split PDF Successfully!"]);
});

test("a password is asked for after a question that came while the file was read", async () => {
  write("a.pdf", makePdf(["One"], "secret"));
  await open();
  const goOn = await holdBack(page, "**/files?path=*a.pdf*");
  await button("More, a.pdf").first().tap();
  await button("Split PDF").tap();
  await page.getByRole("main").getByText("Select the page").waitFor();
  // `void` drops the result, so that `evaluate` returns at once and doesn't wait for the question
  // to be answered.
  await page.evaluate(() => void stage.DialogWidget.show("Yes", { title: "Well?" }));
  await button("Yes").waitFor();
  const read = page.waitForResponse("**/files?path=*a.pdf*");
  goOn();
  await (await read).finished();
  // Time enough for the password dialog to come up over the question if it didn't wait; the tap on
  // "Yes" would then be blocked.
  await page.waitForTimeout(1000);
  await button("Yes").tap();
  await page.getByRole("textbox", { name: "Password" }).fill("secret");
  await button("Confirm").tap();
  await tile(1).waitFor();
});

/** Takes the photo of a page. */
async function startScan(): Promise<void> {
  await button("More").last().tap();
  await button("Scan PDF").tap();
  await choose("Take photo", [makeImage(3, 4)]);
  await page.getByText("(1/4)").waitFor();
}

/** Reads the gallery's only pictures, and empties it. */
async function takePictures(): Promise<Picture[]> {
  const folder = join(application.storage, "Pictures");
  // The pictures are read into memory before the folder goes; removing it lets the next call find
  // only newer ones.
  const files = readdirSync(folder).map((name) => readFileSync(join(folder, name), "base64"));
  rmSync(folder, { recursive: true });
  return Promise.all(
    files.map(async (file) => {
      const { pixels, ...size } = await page.evaluate(decode, file);
      // Doubling undoes the halving in `decode` except for the lowest bit: 255 became 127 and
      // returns as 254.
      return { ...size, pixels: Buffer.from(pixels).map((half) => 2 * half) };
    }),
  );
}

/** Runs in the page. */
async function decode(file: string) {
  // Playwright sends the function as source text, so it can use its argument and the browser's own
  // names, but nothing from this module.
  const image = await createImageBitmap(await (await fetch(`data:;base64,${file}`)).blob());
  const { width, height } = image;
  const context = new OffscreenCanvas(width, height).getContext("2d")!;
  context.drawImage(image, 0, 0);
  // There are four bytes a pixel, each halved below to at most 127. Such a byte is one character
  // in UTF-8, while larger ones could be lost in decoding.
  const { data } = context.getImageData(0, 0, width, height);
  // As a text it travels fast. Halves are ASCII.
  return { width, height, pixels: new TextDecoder().decode(data.map((value) => value >> 1)) };
}

test("pages become pictures, or one long picture, that look as the renderer paints them", async () => {
  const texts = ["One", "Two", "Three", "Four", "Five"];
  const source = makePdf(texts);
  write("a.pdf", source);
  const pages = new RenderedFile(source);
  // A point is 1/72 inch, so this scale paints 100 pixels an inch, the size that the exported
  // pictures must have.
  const painted = texts.map((_, index) => pages.render(index, 100 / 72));
  await open();

  await button("More, a.pdf").first().tap();
  await button("PDF to Images").tap();
  await tile(1).waitFor();
  // Most pictures aren't there yet.
  await button("Convert All").tap();
  await page.getByText("5 images exported").waitFor();
  await button("Save to Album").tap();
  await page.getByText("Saved 5 images").waitFor();
  const separate = await takePictures();
  expect(separate.map((picture, index) => difference(picture, painted[index]))).toEqual(
    texts.map(() => 0),
  );

  await button("More, a.pdf").first().tap();
  await button("PDF to Long Images").tap();
  await tile(2).tap();
  await tile(4).tap();
  await button("Convert selected").tap();
  await page.getByText("1 image exported").waitFor();
  await button("Save to Album").tap();
  await page.getByText("Saved 1 image").waitFor();
  const [long] = await takePictures();
  const { width, height } = painted[1];
  // Pages 2 and 4 have the indexes 1 and 3. As both are equally wide, joining their bytes is the
  // same as putting one picture under the other.
  const pixels = Buffer.concat([painted[1].pixels, painted[3].pixels]);
  expect(difference(long, { width, height: 2 * height, pixels })).toBe(0);
});

test("who waits for many pictures sees how far they are, and back ends it", async () => {
  write("a.pdf", makePdf(Array.from({ length: 400 }, (_, index) => `${index}`)));
  await open();
  await button("More, a.pdf").first().tap();
  await button("PDF to Images").tap();
  await tile(1).first().waitFor();
  await button("Convert All").tap();
  // The pattern needs a count of at least 1, so "0/400" doesn't do: the work must be seen to
  // advance.
  await page
    .getByRole("dialog")
    .getByText(/^[1-9]\d*\/400$/)
    .waitFor();
  await page.goBack();
  await page.getByRole("dialog").waitFor({ state: "detached" });
  // The tool must be usable again after the stop, and its result is then the one picture and not
  // the 400.
  await tile(1).first().tap();
  await button("Convert selected").tap();
  await page.getByText("1 image exported").waitFor();
});

test("who goes home is asked first as long as nobody has the pictures", async () => {
  write("a.pdf", makePdf(Array.from({ length: 30 }, (_, index) => `${index}`)));
  await open();
  await button("More, a.pdf").first().tap();
  await button("PDF to Images").tap();
  await tile(1).first().waitFor();
  await button("Convert All").tap();
  await page.getByText("30 images exported").waitFor();
  const share = async (answer: string) => {
    // Stands in for the system's share sheet. The title records that it was called, also for
    // "closed", where it fails as a sheet does that somebody dismisses.
    await page.evaluate((answer) => {
      navigator.canShare = () => true;
      navigator.share = async () => {
        document.title = answer;
        if (answer === "closed") throw new DOMException("", "AbortError");
      };
    }, answer);
    // Of two taps within a second the second one is none.
    const tap = async () => {
      await button("Share").tap();
      return page.title();
    };
    // Repeats the tap until one gets through and the title shows the answer.
    await expect.poll(tap).toBe(answer);
  };
  const question = page.getByRole("dialog", { name: "Exit and discard the changes?" });
  // Goes home, and checks that cancelling the question leaves the pictures where they are.
  const staysHome = async () => {
    await button("Home").tap();
    await question.getByRole("button", { name: "Cancel" }).tap();
    await page.getByText("30 images exported").waitFor();
  };
  // Without a share sheet they are downloaded one by one.
  await page.evaluate(() => {
    navigator.canShare = () => false;
  });
  await button("Share").tap();
  // That for reading them may still be on its way out.
  const download = page.getByRole("dialog").last();
  await download.getByText(/^\d+\/30$/).waitFor();
  await download.getByRole("button", { name: "Cancel" }).tap();
  await staysHome();
  // A dismissed sheet counts no more than a cancelled download: going home still asks. Once a
  // share went through, it leads straight home.
  await share("closed");
  await staysHome();
  await share("shared");
  await button("Home").tap();
  await page.getByRole("navigation").waitFor();
});

test("who saves many pictures sees how far they are, and back keeps what is there", async () => {
  write("a.pdf", makePdf(["1", "2", "3"]));
  await open();
  await button("More, a.pdf").first().tap();
  await button("PDF to Images").tap();
  await tile(3).tap();
  await button("All").tap();
  await button("Convert selected").tap();
  await page.getByText("3 images exported").waitFor();

  let goOn = () => {};
  const isEnded = new Promise<void>((resolve) => {
    goOn = resolve;
  });
  await page.route(/_1\.png/, async (route) => {
    await isEnded;
    await route.continue();
  });
  await button("Save to Album").tap();
  await page.getByRole("dialog").getByText("1/3", { exact: true }).waitFor();
  await page.goBack();
  // The picture that was held back is finished although back was pressed, but the third is not
  // begun, so two are saved.
  goOn();
  await page.getByText("Saved 2 images").waitFor();
  expect(readdirSync(join(application.storage, "Pictures"))).toHaveLength(2);
  await button("Save to Album").waitFor();
});

test("who gives up waiting for the album is led nowhere once all is there", async () => {
  write("a.pdf", makePdf(["1"]));
  await open();
  await button("More, a.pdf").first().tap();
  await button("PDF to Images").tap();
  await tile(1).tap();
  await button("Convert selected").tap();
  await page.getByText("1 image exported").waitFor();
  const goOn = await holdBack(page, "**/files?path=*img_*");
  await button("Save to Album").tap();
  await page.getByRole("dialog").getByText("0/1", { exact: true }).waitFor();
  await page.goBack();
  // Back came first, so the save that ends now may report but must not change the page.
  goOn();
  await page.getByText("Saved 1 image").waitFor();
  // What has closed stays in sight for a moment.
  expect(await page.evaluate(() => stage.appRouter.pageCount)).toBe(2);
});

test("a page that can't be painted says so, and what fails for it names the file at once", async () => {
  const count = 400;
  // Objects 1 and 2 are the catalog and the page tree, so the pages are objects 3 to 402.
  const numbers = Array.from({ length: count }, (_, index) => index + 3);
  // The second page is missing.
  const kids = numbers.with(1, 999).map((number) => `${number} 0 R`);
  const pages = `<</Type/Pages/Count ${count}/Kids[${kids.join(" ")}]/MediaBox[0 0 200 300]>>`;
  const objects = numbers.map(() => "<</Type/Page/Parent 2 0 R>>");
  write("a.pdf", buildFile(["<</Type/Catalog/Pages 2 0 R>>", pages, ...objects]));
  await open();
  await button("More, a.pdf").first().tap();
  await button("PDF to Images").tap();
  await page.getByText("This page can't be shown").waitFor();
  // Page 2 makes the conversion fail, and the error has to come while some of the other 399 pages
  // are still unpainted.
  await button("Convert All").tap();
  await page.getByText(/^An error occurred: .*a\.pdf/).waitFor();
  // The other pages are still being painted.
  expect(await page.locator("main img").count()).toBeLessThan(count - 1);
});

test("where a file has no pages to choose, the reason stays", async () => {
  write("a.pdf", "%PDF-1.7 and nothing else");
  await open();
  const reason = (text: string) => page.getByRole("main").getByText(text).waitFor();
  const convert = async () => {
    await button("More, a.pdf").first().tap();
    await button("PDF to Images").tap();
  };
  await convert();
  await reason("corrupted");
  // The same tool now gets failing answers instead of the file. A route added later goes first, so
  // 500 takes the place of 403.
  for (const [status, text] of [
    [403, "There is no permission"],
    [500, "There was an error"],
  ] as const) {
    await page.goBack();
    await page.route("**/files?*", (route) => route.fulfill({ status }));
    await convert();
    await reason(text);
  }
});

const makeImage = (width: number, height: number) => {
  const samples = Array.from({ length: width * height }, () => 0);
  const image = makePng({ width, height, bitDepth: 8, colorType: 0, samples });
  return { name: `${width} x ${height}.png`, mimeType: "image/png", buffer: Buffer.from(image) };
};

/** Picks pictures in the browser's chooser, which a button opens. */
async function choose(name: string, images: ReturnType<typeof makeImage>[]): Promise<void> {
  // The wait is set up before the tap, or the event could pass unheard.
  const chooser = page.waitForEvent("filechooser");
  await button(name).tap();
  await (await chooser).setFiles(images);
}

test("pictures become a PDF in the order they are given, and stay for another one", async () => {
  await open();
  await button("More").last().tap();
  await button("Image to PDF").tap();
  await choose("Add image", [makeImage(4, 3), makeImage(2, 2), makeImage(3, 4)]);
  await button("Unselect: 2 x 2.png").tap();
  // With 2 x 2 gone, 4 x 3 and 3 x 4 are left; the key puts the upright one first.
  await button("Unselect: 3 x 4.png").focus();
  await page.keyboard.press("Shift+ArrowLeft");
  await button("Convert (2)").tap();
  await page.getByRole("textbox").fill("Pictures");
  await button("Save").tap();
  await page.getByText("Convert to PDF Successfully!").waitFor();

  const pages = new RenderedFile(read("Download/Pictures.pdf"));
  // Only the upright one reaches so far up.
  const colourAt = ({ width, pixels }: Picture) => pixels[4 * (150 * width + 297)];
  // This looks at the middle of row 150. With margins of 40, 3 x 4 becomes 515 by about 687 points
  // and begins near 78, so it is black there; 4 x 3 begins near 228, so the paper is white.
  expect([0, 1].map((index) => colourAt(pages.render(index)))).toEqual([0, 255]);
  await page.goBack();
  await button("Convert (2)").waitFor();

  // Only the data is replaced and the name stays, so the message can name the file; the two
  // pictures from before remain.
  await choose("Add image", [{ ...makeImage(1, 1), buffer: Buffer.from("no picture") }]);
  await page.getByText(/1 x 1\.png.*: This file can't be shown/).waitFor();
  await button("Convert (2)").waitFor();
});

test("pictures are picked, removed and made a PDF by keys, and the focus is never lost", async () => {
  await open();
  const buffer = Buffer.from(
    makePng({ width: 1, height: 1, bitDepth: 8, colorType: 0, samples: [0] }),
  );
  let names = ["a.png", "b.png"];
  // The listener reads `names` each time a chooser opens, so changing the variable changes what is
  // picked next.
  page.on("filechooser", (chooser) =>
    chooser.setFiles(names.map((name) => ({ name, mimeType: "image/png", buffer }))),
  );
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key);
    return page.evaluate(() => document.activeElement!.ariaLabel);
  };
  await button("More").last().press("Enter");
  await button("Image to PDF").press("Enter");
  await button("Add image").waitFor();
  expect(await press("Tab", "Tab", "Enter")).toBe("Add image");

  await press("Enter");
  await page.getByRole("img", { name: "b.png" }).waitFor();
  // Removing a picture moves the focus to the next one, and removing the last one moves it to the
  // button for adding.
  expect(await press("Shift+Tab")).toBe("Unselect: a.png");
  expect(await press("Enter")).toBe("Unselect: b.png");
  expect(await press("Enter")).toBe("Add image");

  names = ["c.png"];
  // A double tap opens one chooser.
  await button("Add image").dblclick();
  await page.getByRole("img", { name: "c.png" }).waitFor();
  await press("Shift+Tab", "Shift+Tab", "Enter");
  const field = page.getByRole("textbox", { name: "File name" });
  await untilSeen(field);
  await field.fill("Keys");
  await press("Enter");
  await page.getByText("Convert to PDF Successfully!").waitFor();
  expect(new RenderedFile(read("Download/Keys.pdf")).pageCount).toBe(1);
  // Home is another list than the one that the tool was on.
  await press("Tab", "Enter");
  await expect.poll(titles).toEqual(["Document"]);
});

test("a scan is kept until it is stored", async () => {
  await open();
  await startScan();
  const chooser = page.waitForEvent("filechooser");
  await button("Add image").tap();
  // Its name says another kind than it is.
  const photo = write(
    "photo.jpg",
    Buffer.from("R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7", "base64"),
  );
  await (await chooser).setFiles([write("damaged.png", "no picture"), photo]);
  await page.getByText(/damaged\.png.*: This file can't be shown/).waitFor();
  await page.getByText("(2/4)").waitFor();
  // The photo's file is gone before the scan is stored, so the scan needs its own copy of the
  // data.
  rmSync(photo);
  await page.goBack();
  await button("Cancel").tap();
  await button("Done").tap();

  // There is no folder to store it in.
  write("Download", "");
  await page.getByRole("textbox").fill("Paper");
  await button("Save").tap();
  await page.getByText(/^An error occurred: .*Paper\.pdf/).waitFor();
  // Until now an empty file stood where the folder belongs, which made storing fail. With it gone
  // the second try can succeed.
  rmSync(join(application.storage, "Download"));
  await page.goBack();
  const question = page.getByRole("dialog", { name: "Exit and discard the changes?" });
  await question.getByRole("button", { name: "Cancel" }).tap();
  await page.getByRole("textbox").fill("Paper");
  await button("Save").tap();
  await page.getByText("Scan PDF Successfully!").waitFor();
  expect(new RenderedFile(read("Download/Paper.pdf")).pageCount).toBe(2);
});

test("who taps a notification while a scan gets its name is asked once whether to give it up", async () => {
  await open();
  await startScan();
  await button("Done").tap();
  await page.getByRole("textbox").fill("Paper");
  await page.evaluate(() => void stage.handleTapActionOnNotification("openRecent"));
  await page.getByRole("dialog", { name: "Exit and discard the changes?" }).waitFor();
  // The question came up after the name's dialog, so its button is the last one; cancelling leaves
  // the typed name there for "Save".
  await button("Cancel").last().tap();
  await button("Save").tap();
  await page.getByText("Scan PDF Successfully!").waitFor();
  expect(new RenderedFile(read("Download/Paper.pdf")).pageCount).toBe(1);
});

test("who gives up a scan at its name has the focus where the scan began", async () => {
  await open();
  await startScan();
  await button("Done").press("Enter");
  // Escape leaves the name and brings up the question, which is answered by key as well, so no tap
  // helps the focus back to its place.
  await page.getByRole("textbox").press("Escape");
  await button("Discard").press("Enter");
  await expect
    .poll(() => page.evaluate(() => document.activeElement!.textContent))
    .toBe("Scan PDF");
});

test("who taps again while left scans are looked for gets one scanner", async () => {
  await open();
  const cache = "**/files/walk?path=%2Fdata%2F*";
  const goOn = await holdBack(page, cache);
  // Listening starts before the reload, and the taps come only once the request is on its way and
  // held.
  const looking = page.waitForRequest(cache);
  await page.reload();
  await looking;
  await button("More").last().tap();
  await button("Scan PDF").tap();
  await button("Scan PDF").tap();
  goOn();
  await page.getByText("(0/4)").waitFor();
  // One step back has to reach the button again: a second scanner below would still cover it.
  await page.goBack();
  await button("Scan PDF").tap();
  await page.getByText("(0/4)").waitFor();
});

test("a scan waits for each photo, and is stored before anything else begins", async () => {
  await open();
  await startScan();
  await page.evaluate(() => {
    const { arrayBuffer } = File.prototype;
    // Reading a file now waits for an event named "read" on the window, which the test sends when
    // it is ready. The built-in method needs its file as `this`.
    File.prototype.arrayBuffer = async function () {
      await new Promise((resolve) => addEventListener("read", resolve));
      return arrayBuffer.call(this);
    };
  });
  await choose("Add image", [makeImage(4, 3)]);
  await page.getByRole("dialog", { name: "Loading" }).waitFor();
  // `force` taps in spite of the dialog. The tap must do nothing, since the new photo isn't in the
  // scan yet.
  await button("Done").tap({ force: true });
  await page.evaluate(() => dispatchEvent(new Event("read")));
  await page.getByText("(2/4)").waitFor();
  await button("Done").tap();

  await page.getByRole("textbox").fill("Late");
  const goOn = await holdBack(page, "**/files?path=*Late*");
  await button("Save").tap();
  await page.getByRole("textbox").waitFor({ state: "detached" });
  // Storing is still held back, so this tap must not begin another scan.
  await button("Scan PDF").tap({ force: true });
  goOn();
  await page.getByText("Scan PDF Successfully!").waitFor();
  await button("Home").tap();
  expect(new RenderedFile(read("Download/Late.pdf")).pageCount).toBe(2);
});

test("a scan whose page is gone is stored at the next start, but not while somebody makes it", async () => {
  const downloads = join(application.storage, "Download");
  // Seeing this file listed tells `start` that the application is up.
  write("Download/a.pdf", makePdf(["One"]));
  await open();
  await startScan();
  // A scan that was discarded must leave nothing behind; only the second one is there to be found
  // later.
  await page.goBack();
  await button("Discard").tap();
  await startScan();

  // A page of the same context shares the first one's browser data, like a second tab.
  const other = await page.context().newPage();
  const findStored = () => readdirSync(downloads).filter((name) => name !== "a.pdf");
  const start = async () => {
    await other.goto(page.url());
    await other.getByText("a.pdf").first().waitFor();
    // Whatever is stored is stored soon after that.
    await other.waitForTimeout(1000);
  };
  await start();
  expect(findStored()).toEqual([]);
  // The page goes without storing its scan, so from now on nobody is making it and the next start
  // may take it over.
  await page.close();
  await start();
  const listed = other.getByText(/^Scan PDF\d/).first();
  await listed.waitFor();
  const [scan] = findStored();
  expect(new RenderedFile(read(`Download/${scan}`)).pageCount).toBe(1);
  // A further start must not store the same scan again.
  await start();
  expect(findStored()).toEqual([scan]);
});
