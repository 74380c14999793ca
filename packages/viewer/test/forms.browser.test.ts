/*
 * Fills in PDF forms in a real browser with keyboard, input method, mouse and touch, and checks
 * that the values reach the saved file and look there as on the screen. A test builds a small
 * form, shows it in a tab, acts as a person would, then reads fields, focus, pixels or scroll
 * offset. The viewer takes pages in and out of the DOM as the view moves, so many steps wait for
 * an element or poll instead of reading once. Some tests hold back messages to workers, to act
 * before a page has been painted.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { PdfDocument, PdfRectangle } from "@paperlon/engine";
import type { Page } from "playwright-core";
import { afterAll, afterEach, beforeAll, expect, test } from "vitest";
import { buildFile, stream } from "../../../tools/testing/build-file.ts";
import { buildForm, widget } from "../../../tools/testing/build-form.ts";
import { RenderedFile } from "../../../tools/testing/renderer.ts";
import { untilSeen } from "../../../tools/testing/until-seen.ts";
import { readValues } from "./form-values.ts";
import type { ViewerPage } from "./page/main.tsx";
import { saveDocument, storage, takePicture, ViewerTabs, width } from "./start-viewer.ts";

declare const page: ViewerPage;

let tabs: ViewerTabs;

beforeAll(async () => {
  tabs = await ViewerTabs.start();
});
afterAll(() => tabs?.end());
afterEach(() => tabs.closeAll());

/** A form of which the last field lies on the last of many pages. The first page may have more annotations. */
function makeForm(pageCount: number, more = ""): Uint8Array {
  // Objects are numbered by their place in the list: 3 and 4 are the first and the last page, 5 to
  // 9 the fields, and the pages between start at 10. A pageCount of 20 gives 18 of those, 2 gives
  // none, and less than 2 would no longer match the kids.
  const rest = Array.from({ length: pageCount - 2 }, () => "<</Type/Page/Parent 2 0 R>>");
  // The bottom counts from the lower edge of a page 400 points high, so Name at 340 is the topmost
  // field and Remarks at 20 lies near the end of the last page.
  const widget = (entries: string, bottom: number) =>
    `<</Type/Annot/Subtype/Widget/Rect[20 ${bottom} 280 ${bottom + 30}]${entries}>>`;
  // The form's own field list is empty, so the fields can be found only through the annotations of
  // the pages.
  return buildFile([
    "<</Type/Catalog/Pages 2 0 R/AcroForm<</Fields[]>>>>",
    `<</Type/Pages/Kids[3 0 R ${rest.map((_, index) => `${index + 10} 0 R`).join(" ")} 4 0 R]
      /Count ${pageCount}/MediaBox[0 0 300 400]>>`,
    `<</Type/Page/Parent 2 0 R/Annots[5 0 R 6 0 R 7 0 R 8 0 R${more}]>>`,
    "<</Type/Page/Parent 2 0 R/Annots[9 0 R]>>",
    widget("/FT/Tx/T(Name)", 340),
    widget("/FT/Btn/T(Agree)", 300),
    widget("/FT/Ch/T(Colour)/Ff 131072/Opt[(Red)(Green)]", 260),
    widget("/FT/Ch/T(Days)/Ff 2097152/Opt[(Mon)(Tue)(Wed)]", 220),
    widget("/FT/Tx/T(Remarks)/Ff 4096", 20),
    ...rest,
  ]);
}

/** Has workers get nothing until the returned function is called, or only no request for one page's bitmap. */
async function holdWorkers(tab: Page, pageNumber?: number): Promise<() => Promise<void>> {
  // This callback runs in the browser, where nothing from the test's scope exists; the page number
  // therefore goes over as an argument.
  const release = await tab.evaluateHandle((only) => {
    const { postMessage } = Worker.prototype;
    const held: (() => void)[] = [];
    Worker.prototype.postMessage = function (...message: unknown[]) {
      const [{ name, argument }] = message as [{ name: string; argument: { index: number } }];
      // Keeps the worker along with the message, so that what is held goes to the worker it was
      // meant for.
      const post = () => Reflect.apply(postMessage, this, message);
      // Without a number everything is held; with one, just the getPage request for that page,
      // while the rest goes through at once.
      if (!only || (name === "getPage" && argument.index === only)) held.push(post);
      else post();
    };
    return () => {
      // The browser's own postMessage comes back first, then the messages go out in the order in
      // which they were held.
      Worker.prototype.postMessage = postMessage;
      for (const post of held) post();
    };
  }, pageNumber);
  return () => release.evaluate((go) => go());
}

/** What the fields of the first page show in every program. */
function readPaintedText(file: Uint8Array): string {
  const document = new PdfDocument({ inputBytes: file });
  // Flattening turns the fields into page content when the document is saved, so their values can
  // be read as text of the page.
  for (const field of document.form.fields) field.flatten = true;
  return new RenderedFile(document.saveSync()).text(0);
}

test("is filled in with the keyboard, on all pages", async () => {
  const tab = await tabs.open();
  await tabs.show(tab, "form.pdf", makeForm(20));
  const name = tab.getByLabel("Name");
  await name.waitFor();
  const { keyboard } = tab;
  await keyboard.press("Tab");
  await keyboard.type("Áda Ж 👍 नमस्ते");
  await keyboard.press("Tab");
  await keyboard.press("Space");
  await keyboard.press("Tab");
  // Nothing is chosen yet, so one step down gives Red, the first option.
  await keyboard.press("ArrowDown");
  await keyboard.press("Tab");
  // Enter opens the list of days, Space ticks Wed, and the second Enter closes the list with that
  // choice.
  await keyboard.press("Enter");
  await tab.getByRole("checkbox", { name: "Wed" }).press("Space");
  await keyboard.press("Enter");

  await keyboard.press("Tab");
  const remarks = tab.getByLabel("Remarks");
  await expect.poll(() => remarks.evaluate((each) => each === document.activeElement)).toBe(true);
  expect(await tab.evaluate(() => page.controller.pageNumber)).toBe(20);
  await keyboard.type("ab");
  await keyboard.press("ArrowLeft");
  await keyboard.type("x");
  // The caret stands behind the x: axb goes back to ab with the caret after the a, and c makes
  // acb. A caret put at the end would give abc.
  await keyboard.press("Control+z");
  // Who undoes something goes on at the same place.
  await keyboard.type("c");
  expect(await remarks.inputValue()).toBe("acb");
  // The first page goes as soon as the view has moved.
  await tab.evaluate(() => page.controller.jumpToPage(19));
  await name.waitFor({ state: "detached" });
  // Leads from Remarks on page 20 back to Days on page 1, which has left the DOM: the page
  // returns, and Name with what was typed.
  await keyboard.press("Shift+Tab");
  await expect.poll(() => name.inputValue()).toBe("Áda Ж 👍 नमस्ते");
  const days = tab.getByLabel("Days");
  await expect.poll(() => days.evaluate((each) => each === document.activeElement)).toBe(true);

  const saved = await saveDocument(tab);
  expect(readValues(saved)).toEqual({
    Name: "Áda Ж 👍 नमस्ते",
    Agree: true,
    Colour: "Red",
    Days: ["Wed"],
    Remarks: "acb",
  });
  // The host has a font for letters that the field's own lacks, and the browser draws others.
  expect(readPaintedText(saved)).toContain("Áda Ж 👍 नमस्ते");
});

test("lets an input method work on more letters than a field takes", async () => {
  const tab = await tabs.open();
  // Town takes four letters. Country takes two, but its file already has five in it.
  const objects = [
    widget("/FT/Tx/T(Town)/MaxLen 4"),
    widget("/FT/Tx/T(Street)", 10),
    widget("/FT/Tx/T(Country)/MaxLen 2/V(Japan)", 70),
  ];
  const short = buildForm({ objects, fields: [5, 6, 7] });
  await tabs.show(tab, "form.pdf", short);
  const field = tab.getByLabel("Town");
  await field.focus();
  const input = await tab.context().newCDPSession(tab);
  const compose = async (text: string) => {
    // Puts the caret behind the composed text; the field has to show the whole of it, however
    // long.
    const end = { selectionStart: text.length, selectionEnd: text.length };
    await input.send("Input.imeSetComposition", { text, ...end });
    expect(await field.inputValue()).toBe(text);
  };
  // The last step has six letters in a field for four. The limit has to wait until the text is
  // committed, which is then three letters long.
  for (const text of ["とう", "とうきょう", "とうきょうと"]) await compose(text);
  await input.send("Input.insertText", { text: "東京都" });
  expect(await field.inputValue()).toBe("東京都");
  // Three letters are there and two come in, so one fits and the other is dropped.
  await tab.keyboard.insertText("の駅");
  expect(await field.inputValue()).toBe("東京都の");
  // Phones compose every word, also when people go on to the next field. What doesn't fit costs no letter that was there.
  await tab.keyboard.press("ArrowLeft");
  await input.send("Input.imeSetComposition", { text: "駅", selectionStart: 1, selectionEnd: 1 });
  // The click ends the composition. Town is full, so the composed letter has to go and the four
  // that were there stay.
  await tab.getByLabel("Street").click();
  await tab.keyboard.type("Main");
  // Nor does a tap into a text that its file has longer: the keyboard takes up the word there.
  await tab.getByLabel("Country").focus();
  const word = { text: "Japan", selectionStart: 5, selectionEnd: 5 };
  // The replaced range from 0 to 5 is the word itself, so the text is the same before and after.
  // Cutting it down to two letters would lose what the file had.
  await input.send("Input.imeSetComposition", { ...word, replacementStart: 0, replacementEnd: 5 });
  await tab.getByLabel("Street").click();
  await tab.keyboard.type("!");
  const values = { Town: "東京都の", Street: "Main!", Country: "Japan" };
  expect(readValues(await saveDocument(tab))).toEqual(values);

  await field.fill("");
  await compose("お");
  await compose("おお");
  // Undo goes back by one state of the composition, from two letters to one, not to the empty
  // field.
  await tab.keyboard.press("Control+z");
  expect(await field.inputValue()).toBe("お");
});

test("leads to the next field at once, but takes the focus from nobody once its page is there", async () => {
  const tab = await tabs.open();
  await tabs.show(tab, "form.pdf", makeForm(20));
  await tab.getByLabel("Name").fill("old");
  // An input outside the viewer, to see later whether the focus stays with it.
  await tab.evaluate(() => document.body.append(document.createElement("input")));
  // From here no worker gets a message, so the last page can't be painted while its field is typed
  // into.
  const release = await holdWorkers(tab);
  await tab.getByLabel("Days").focus();
  await tab.keyboard.press("Tab");
  await tab.keyboard.type("at once");
  const typed = tab.locator(":focus").evaluate((each: HTMLTextAreaElement) => each.value);
  expect(await typed).toBe("at once");
  expect(await tab.evaluate(() => page.controller.pageNumber)).toBe(20);
  const field = tab.locator("body > input");
  await field.focus();
  await tab.keyboard.type("A");
  // A is typed before page 20 is painted and da after it. If the page took the focus when it came,
  // the input would end up with A alone.
  await release();
  await tab.locator("[data-page='20'] canvas").waitFor();
  await tab.keyboard.type("da");
  expect(await field.inputValue()).toBe("Ada");

  // There, too, what is typed takes the place of a line, as the browser has it.
  await holdWorkers(tab);
  await tab.evaluate(() => page.controller.jumpToPage(1));
  await tab.getByRole("region", { name: "form.pdf" }).focus();
  await tab.keyboard.press("Tab");
  await tab.keyboard.type("new");
  expect(await tab.getByLabel("Name").inputValue()).toBe("new");
});

test("keeps a field that is typed into while its page comes as it was painted before", async () => {
  const tab = await tabs.open();
  // Set before the form is opened, so that the request for page 2 can't slip through. Requests for
  // page 1 aren't held.
  const release = await holdWorkers(tab, 2);
  const link = "<</Type/Annot/Subtype/Link/Rect[20 380 60 400]/A<</S/URI/URI(http://a.b)>>>>";
  await tabs.show(tab, "form.pdf", makeForm(2, link));
  const { keyboard } = tab;
  // The renderer is busy: only this key has the first page show its fields, once they are known.
  const leaveLink = async () => {
    await tab.getByRole("link").focus();
    await keyboard.press("Tab");
    return tab.getByLabel("Name").count();
  };
  await expect.poll(leaveLink).toBe(1);
  await tab.getByLabel("Days").focus();
  await keyboard.press("Tab");
  await keyboard.type("at");
  // The painted page arrives in the middle of the typing: both halves have to end up in one field,
  // with the caret where it was.
  await release();
  await tab.locator("[data-page='2'] canvas").waitFor();
  await keyboard.type(" once");
  expect(await tab.getByLabel("Remarks").inputValue()).toBe("at once");
});

test("what somebody else writes meanwhile takes away nothing that is being typed", async () => {
  const tab = await tabs.open();
  // Shows a file of the same name again, as if another program had written it, with the note's
  // text as the only difference.
  const put = (note: string) => {
    const file = buildFile([
      "<</Type/Catalog/Pages 2 0 R/AcroForm<</Fields[4 0 R]>>>>",
      "<</Type/Pages/Kids[3 0 R]/Count 1/MediaBox[0 0 300 400]>>",
      "<</Type/Page/Parent 2 0 R/Annots[4 0 R 5 0 R]>>",
      "<</Type/Annot/Subtype/Widget/Rect[20 340 280 370]/FT/Tx/T(Name)>>",
      `<</Type/Annot/Subtype/Text/Rect[150 200 180 230]/Contents(${note})>>`,
    ]);
    return tabs.show(tab, "shared.pdf", file);
  };
  const note = (text: string) => tab.getByRole("button", { name: `Note: ${text}`, exact: true });
  const name = tab.getByLabel("Name");
  await put("mine");
  // The click puts the caret into Name without changing its value. Even so the new file must not
  // take the field away, and the A typed two seconds later has to land in it.
  await name.click();
  await put("theirs");
  // By then it would show what it has read.
  await tab.waitForTimeout(2000);
  await tab.keyboard.type("A");
  expect(await name.inputValue()).toBe("A");
  // Takes back the letter, and the click on the old note moves the focus out of the field. After
  // that the note written meanwhile can take its place.
  await tab.keyboard.press("Control+z");
  await note("mine").click();
  await note("theirs").dblclick();

  await tab.keyboard.type(", and");
  // The file changes again while the note is being edited, and the second half of the text has to
  // join the first.
  await put("changed");
  await tab.waitForTimeout(2000);
  await tab.keyboard.type(" mine");
  await tab.getByRole("button", { name: "SAVE" }).click();
  await note("theirs, and mine").waitFor();
  await tab.evaluate(() => page.controller.writeChanges());
  // Both sides have written: the shared file keeps the other's note, and the one typed here goes
  // into a second file. The note is the page's second annotation, so it is at place 1.
  const notes = ["shared.pdf", "shared (1).pdf"].map((file) => {
    const inputBytes = readFileSync(join(tabs.phone.storage, file));
    return new PdfDocument({ inputBytes }).pages.at(0).annotations.atPlace(1)?.text;
  });
  expect(notes).toEqual(["changed", "theirs, and mine"]);
});

test("leaves fingers to the pages, except for taps, and the mouse to the text", async () => {
  const { tab, touch } = await tabs.openPhone();
  await tabs.show(tab, "form.pdf", makeForm(20));
  const name = tab.getByLabel("Name");
  await name.tap();
  await tab.keyboard.type("Ada Lovelace");
  const { x, y, width: length, height } = (await name.boundingBox())!;
  const middle = y + height / 2;
  await touch("touchStart", [x + 50, middle]);
  // Ten steps of 8 pixels take the finger 80 up. More than 50 of them have to reach the pages, and
  // the field keeps the focus.
  for (let step = 1; step <= 10; step++) await touch("touchMove", [x + 50, middle - 8 * step]);
  // A finger that rests leaves no movement that the next tap would only stop.
  await tab.waitForTimeout(100);
  await touch("touchEnd");
  await expect.poll(() => tab.evaluate(() => page.controller.scrollOffset.y)).toBeGreaterThan(50);
  expect(await name.evaluate((each) => each === document.activeElement)).toBe(true);

  const agree = tab.getByLabel("Agree");
  await agree.tap();
  expect(await agree.isChecked()).toBe(true);
  await tab.getByLabel("Days").tap();
  await tab.getByRole("checkbox", { name: "Tue" }).tap();
  // This tap must not close the list of days, as OK is tapped after it.
  await tab.touchscreen.tap(180, 20);
  await tab.getByText("OK").tap();
  expect(readValues(await saveDocument(tab))).toMatchObject({ Agree: true, Days: ["Tue"] });
  // None of the taps on fields may show up among the events that the page has noted.
  expect(await tab.evaluate(() => page.events)).toEqual(["loaded"]);

  await tab.evaluate(() => page.controller.jumpToPage(1));
  await agree.hover({ position: { x: 9, y: 9 } });
  const box = (await agree.boundingBox())!;
  await tab.mouse.down();
  // The mouse moves 3 to the right and 2 down between press and release, which still has to count
  // as a click: the ticked box is cleared.
  await tab.mouse.move(box.x + 12, box.y + 11, { steps: 3 });
  await tab.mouse.up();
  expect(await agree.isChecked()).toBe(false);

  // Drags from the start of the field to near its end, which has to select the text and not move
  // the pages.
  await tab.mouse.move(x + 2, middle);
  await tab.mouse.down();
  await tab.mouse.move(x + length - 5, middle, { steps: 5 });
  await tab.mouse.up();
  expect(await tab.evaluate(() => `${getSelection()}`)).toBe("Ada Lovelace");

  // Nothing moves away from a tap, not even from where a bar may lie over the viewer.
  const bar = { file: `${storage}form.pdf`, padding: { top: 100, bottom: 0 } };
  // With 100 of padding at the top, a field near the upper edge could count as covered, and
  // bringing it into view would move the pages under the finger.
  await tab.evaluate((props) => page.show(props), bar);
  await tab.waitForTimeout(100);
  await tab.evaluate(() => page.controller.jumpTo(0, 150));
  await tab.waitForTimeout(100);
  await agree.tap();
  expect(await agree.isChecked()).toBe(true);
  expect(await tab.evaluate(() => page.controller.scrollOffset.y)).toBe(150);
  await tab.evaluate(() => page.controller.jumpTo(0, 220));
  await tab.getByLabel("Days").tap();
  await tab.getByText("CANCEL").tap();
  // The offset is read once the dialog is gone, as giving the focus back to the field could
  // scroll, too.
  await tab.getByRole("dialog").waitFor({ state: "detached" });
  expect(await tab.evaluate(() => page.controller.scrollOffset.y)).toBe(220);
});

test("scrolls a long text in place of the pages, as long as it is written in", async () => {
  const tab = await tabs.open();
  await tabs.show(tab, "form.pdf", makeForm(2));
  const remarks = tab.getByLabel("Remarks");
  await remarks.fill("a line\n".repeat(9));
  await remarks.hover();
  const scroll = () => tab.evaluate(() => page.controller.scrollOffset.y);
  const textScroll = () => remarks.evaluate((each) => each.scrollTop);
  const [before, textBefore] = [await scroll(), await textScroll()];
  // The same turn of the wheel comes twice: while the field has the focus its text scrolls and the
  // pages stay; after the blur the pages go up by 20.
  await tab.mouse.wheel(0, -20);
  await expect.poll(textScroll).toBeLessThan(textBefore);
  expect(await scroll()).toBe(before);
  await remarks.blur();
  await tab.mouse.wheel(0, -20);
  await expect.poll(scroll).toBeCloseTo(before - 20);
});

test("follows what is typed into a field that is wider than the view", async () => {
  const { tab, touch } = await tabs.openPhone();
  await tabs.show(tab, "form.pdf", makeForm(20));
  const name = tab.getByLabel("Name");
  await name.waitFor();
  await tab.evaluate(() => {
    page.controller.zoomLevel = 3;
    page.controller.jumpTo(0, 0);
  });
  const scroll = () => tab.evaluate(() => page.controller.scrollOffset);
  await expect.poll(async () => (await name.boundingBox())!.width).toBeGreaterThan(900);
  const { x, y } = (await name.boundingBox())!;
  await tab.touchscreen.tap(x + 200, y + 20);
  await untilSeen(name);
  // A busy page hears of many keys before its next frame.
  const paint = await tab.evaluateHandle(() => {
    const { requestAnimationFrame } = window;
    const held: FrameRequestCallback[] = [];
    // Collects the callbacks, so the frames asked for from here on don't come until the release.
    // The result of push is a number, as a request for a frame has to give.
    window.requestAnimationFrame = (callback) => held.push(callback);
    return () => {
      window.requestAnimationFrame = requestAnimationFrame;
      for (const callback of held) requestAnimationFrame(callback);
    };
  });
  await tab.keyboard.type("a long name that ends out of sight");
  // The view has to move with the frames still held: to the right after the typed text, and back
  // to the left with Home.
  await expect.poll(async () => (await scroll()).x).toBeGreaterThan(50);
  await tab.keyboard.press("Home");
  await expect.poll(async () => (await scroll()).x).toBeLessThan(25);
  await paint.evaluate((go) => go());
  // Name keeps the focus while page 3 is shown, so one key has to bring page 1 back.
  await tab.evaluate(() => page.controller.jumpToPage(3));
  await tab.keyboard.type("x");
  await expect.poll(async () => (await scroll()).y).toBeLessThan(100);

  // A finger on a field with several lines moves the pages, too.
  await tab.evaluate(() => {
    page.controller.zoomLevel = 1;
    page.controller.jumpToPage(20);
  });
  const remarks = tab.getByLabel("Remarks");
  await remarks.waitFor();
  await tab.waitForTimeout(200);
  const before = (await scroll()).y;
  const box = (await remarks.boundingBox())!;
  await touch("touchStart", [box.x + 50, box.y + 10]);
  // The finger goes down by 100, so the offset has to get smaller, by more than 50.
  for (let step = 1; step <= 10; step++)
    await touch("touchMove", [box.x + 50, box.y + 10 + 10 * step]);
  await tab.waitForTimeout(100);
  await touch("touchEnd");
  await expect.poll(async () => (await scroll()).y).toBeLessThan(before - 50);
});

test("keeps the last field of the last page above the phone's keyboard", async () => {
  const { tab } = await tabs.openPhone();
  await tabs.show(tab, "form.pdf", makeForm(20));
  await tab.getByLabel("Name").waitFor();
  await tab.evaluate(() => page.controller.jumpToPage(20));
  const remarks = tab.getByLabel("Remarks");
  await remarks.tap();
  const bottom = async () => {
    const { y, height } = (await remarks.boundingBox())!;
    return y + height;
  };
  // The field ends below 500 at first, so a view cut to 400 would hide it unless the pages move.
  expect(await bottom()).toBeGreaterThan(500);
  const leaveRoom = (height: number) =>
    tab.evaluate((value) => {
      // Sets the height as a keyboard on the screen would change it, and the event tells the page.
      // The property is configurable because a later call defines it again.
      Object.defineProperty(visualViewport, "height", { value, configurable: true });
      visualViewport!.dispatchEvent(new Event("resize"));
    }, height);
  await leaveRoom(400);
  await expect.poll(bottom).toBeLessThan(400);

  // Who reads elsewhere stays there without the keyboard, and after a look at another window.
  await tab.evaluate(() => page.controller.jumpToPage(1));
  // The room grows back while the focus is still in Remarks on page 20; the view has to stay on
  // page 1.
  await leaveRoom(800);
  const session = await tab.context().newCDPSession(tab);
  // Playwright has a page believe that it is focused. Without this, hasFocus would stay true when
  // the other page comes to the front.
  await session.send("Emulation.setFocusEmulationEnabled", { enabled: false });
  const other = await tab.context().newPage();
  await other.bringToFront();
  await expect.poll(() => tab.evaluate(() => document.hasFocus())).toBe(false);
  await tab.bringToFront();
  await expect.poll(() => tab.evaluate(() => document.hasFocus())).toBe(true);
  // The key that has led back goes up here.
  await tab.keyboard.press("Alt");
  await tab.waitForTimeout(100);
  expect(await remarks.evaluate((each) => each === document.activeElement)).toBe(true);
  expect(await tab.evaluate(() => page.controller.pageNumber)).toBe(1);
});

// The shownWidth is the page's width in points as it is seen: 400 for the turned page, whose sides
// change places, and 300 - 10 = 290 for the crop box.
test.each([
  { what: "an upright page", entries: "/MediaBox[0 0 300 400]", shownWidth: 300 },
  { what: "a turned page", entries: "/MediaBox[0 0 300 400]/Rotate 90", shownWidth: 400 },
  {
    what: "a cropped page",
    entries: "/MediaBox[-20 -20 330 430]/CropBox[10 10 300 400]",
    shownWidth: 290,
  },
])("takes the place of what is painted on $what", async ({ entries, shownWidth }) => {
  const tab = await tabs.open({ deviceScaleFactor: 2 });
  // The field's background is blue and its stored appearance red, so the colour tells which of the
  // two is seen.
  const look = "/MK<</BG[0 0 1]>>/BS<</W 0>>/AP<</N 5 0 R>>";
  const file = buildFile([
    "<</Type/Catalog/Pages 2 0 R/AcroForm<</Fields[4 0 R]>>>>",
    "<</Type/Pages/Kids[3 0 R]/Count 1>>",
    `<</Type/Page/Parent 2 0 R/Annots[4 0 R]${entries}>>`,
    `<</Type/Annot/Subtype/Widget/FT/Tx/T(a)/F 4/Rect[50 200 150 250]${look}>>`,
    stream("/Type/XObject/Subtype/Form/BBox[0 0 100 50]", "1 0 0 rg 0 0 100 50 re f"),
  ]);
  await tabs.show(tab, "place.pdf", file);
  const count = async (without: string) => {
    const picture = await takePicture(tab);
    return tab.evaluate((args) => page.countPixels(...args), [picture, without] as const);
  };
  const field = tab.getByLabel("a", { exact: true });
  await field.waitFor();
  // Pixels without green and blue are red: nothing of the stored appearance may show through or
  // beside the field.
  expect(await count("gb")).toBe(0);
  const pixelsPerPoint = (2 * width) / shownWidth;
  // The field is 100 by 50 points. A precision of -3 allows a difference of 500 pixels, which
  // leaves room for the edges.
  expect(await count("rg")).toBeCloseTo(100 * 50 * pixelsPerPoint ** 2, -3);
});

/** How dark each pixel of a form is on the screen, and in its file for every other program. */
async function compareToFile(tab: Page, file: Uint8Array) {
  const clip = { x: 0, y: 160, width, height: 480 };
  const screenshot = await takePicture(tab, { clip });
  const shown = await tab.evaluate((each) => page.readDarkness(each), screenshot);

  const document = new PdfDocument({ inputBytes: file });
  for (const field of document.form.fields) field.flatten = true;
  // The renderer makes rows as long as those of the screenshot, whose clip has to start at the
  // page's corner: the two pictures are compared by index.
  const scale = (2 * width) / 300;
  const { width: columns, pixels } = new RenderedFile(document.saveSync()).render(0, scale);
  // Takes the first of the four bytes of a pixel and turns it round: white gives 0, black 255.
  const saved = Array.from({ length: pixels.length / 4 }, (_, index) => 255 - pixels[4 * index]);
  return { shown, saved, columns, scale };
}

/** The middle and the top of what is dark in an area of a picture, from its top left corner. */
function findInk(darkness: readonly number[], columns: number, place: PdfRectangle) {
  // Darkness is the weight: 255 at column 2 and 85 at column 6 give (510 + 510) / 340 = 3. With
  // nothing dark the middle is NaN and the top Infinity, so the comparison with a limit fails.
  let [sum, x, y, top] = [0, 0, 0, Infinity];
  for (let row = 0; row < place.height; row++) {
    for (let column = 0; column < place.width; column++) {
      // Row and column are rounded one by one, as places scaled to pixels have fractions and would
      // miss the array's whole indexes.
      const at = Math.round(place.y + row) * columns + Math.round(place.x + column);
      // The field's own colour is lighter.
      if (darkness[at] < 64) continue;
      top = Math.min(top, row);
      sum += darkness[at];
      x += darkness[at] * column;
      y += darkness[at] * row;
    }
  }
  return { x: x / sum, y: y / sum, top };
}

test("shows texts where the saved file has them", async () => {
  const tab = await tabs.open({ deviceScaleFactor: 2 });
  const fonts = ["Helv", "TiRo", "Cour"];
  const kinds = {
    line: "/FT/Tx/V(ÎÎ)",
    "line whose size fits": "/FT/Tx/V(ÎÎ)/DA(/Font 0 Tf)",
    paragraph: "/FT/Tx/V(ÎÎ)/Ff 4096",
    comb: "/FT/Tx/V(ÎÎ)/MaxLen 2/Ff 16777216",
    "combo box": "/FT/Ch/V(ÎÎ)/Ff 131072/Opt[(ÎÎ)]",
    "list box": "/FT/Ch/Opt[(ÎÎ)]",
  };
  // Makes three rows of six fields. The last column starts at 5 + 49 * 5 = 250 and ends at 295,
  // inside the page's 300 points.
  const fields = fonts.flatMap((font, row) =>
    Object.entries(kinds).map(([kind, entries], column) => ({
      name: `${kind} in ${font}`,
      entries: `/DA(/Font 14 Tf)${entries}`.replaceAll("Font", font),
      place: new PdfRectangle(5 + 49 * column, 5 + 40 * row, 45, 22),
    })),
  );
  // Browsers make its line higher than the field.
  const entries = "/DA(/Helv 12 Tf)/FT/Tx/V(HH)";
  fields.push({ name: "low line", entries, place: new PdfRectangle(5, 125, 45, 10.8) });
  const references = fields.map((_, index) => `${index + 4} 0 R`).join(" ");
  const file = buildFile([
    `<</Type/Catalog/Pages 2 0 R/AcroForm<</Fields[${references}]>>>>`,
    "<</Type/Pages/Kids[3 0 R]/Count 1/MediaBox[0 0 300 400]>>",
    `<</Type/Page/Parent 2 0 R/Annots[${references}]>>`,
    ...fields.map(({ name, entries, place: { x, y, right, bottom } }) => {
      // The file counts from the bottom, the place from the top: a field from 5 to 27 gets the
      // corners 373 and 395.
      const corners = [x, 400 - bottom, right, 400 - y].join(" ");
      return `<</Type/Annot/Subtype/Widget/F 4/T(${name})/Rect[${corners}]${entries}>>`;
    }),
  ]);
  // As an application for languages that are written from the right may have it.
  await tab.addStyleTag({ content: "body input { text-align: right }" });
  await tabs.show(tab, "fonts.pdf", file);
  await tab.getByLabel(fields[0].name, { exact: true }).waitFor();
  const { shown, saved, columns, scale } = await compareToFile(tab, file);
  for (const { name, place } of fields) {
    // The arrow of a combo box is on the screen alone.
    const area = [place.x, place.y, place.width - 12, place.height].map((each) => each * scale);
    const [a, b] = [shown, saved].map((picture) =>
      findInk(picture, columns, new PdfRectangle(area[0], area[1], area[2], area[3])),
    );
    // In points: the browser's letters have shapes of their own, and stand on whole pixels.
    expect(Math.hypot(a.x - b.x, a.y - b.y) / scale, name).toBeLessThan(1.5);
    // The sign matters: a top that lies lower on the screen than in the file fails, as when an
    // accent is cut off, while a higher one passes.
    expect((a.top - b.top) / scale, `accents of the ${name}`).toBeLessThan(1.5);
  }
});

test("shows buttons that are on with the signs that the saved file has", async () => {
  const tab = await tabs.open({ deviceScaleFactor: 2 });
  const signs = [..."4l8unH"];
  const references = signs.map((_, index) => `${index + 4} 0 R`).join(" ");
  const file = buildFile([
    `<</Type/Catalog/Pages 2 0 R/AcroForm<</Fields[${references}]>>>>`,
    "<</Type/Pages/Kids[3 0 R]/Count 1/MediaBox[0 0 300 400]>>",
    `<</Type/Page/Parent 2 0 R/Annots[${references}]>>`,
    ...signs.map((sign, index) => {
      // Six squares of 50 points fill the 300 of the page's upper edge, so a sign's index gives
      // its place.
      const place = `/Rect[${50 * index} 350 ${50 * index + 50} 400]`;
      return `<</Type/Annot/Subtype/Widget/F 4/FT/Btn/T(${sign})/V/Yes/MK<</CA(${sign})/BG[1]>>${place}>>`;
    }),
  ]);
  await tabs.show(tab, "signs.pdf", file);
  await tab.getByLabel("H", { exact: true }).waitFor();
  const { shown, saved, columns } = await compareToFile(tab, file);
  const side = columns / signs.length;
  const cut = (picture: readonly number[], index: number) =>
    Array.from({ length: side }, (_, row) => {
      // The rows lie one after another in the array: the second sign starts at column side, and
      // its next row is columns further on.
      const start = row * columns + index * side;
      return picture.slice(start, start + side);
    }).flat();
  for (const [index, sign] of signs.entries()) {
    const own = cut(shown, index);
    // Adds up how far the sign on the screen is from each of the six in the file. The nearest has
    // to be the same sign, so small differences in shape need no limit.
    const distances = signs.map((_, other) =>
      cut(saved, other).reduce((sum, dark, at) => sum + Math.abs(dark - own[at]), 0),
    );
    expect(signs[distances.indexOf(Math.min(...distances))]).toBe(sign);
  }
});
