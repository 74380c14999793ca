/*
 * Drives the colour picker in a browser and checks the number that it closes with, which has the
 * opacity in its highest byte and red, green and blue below. pick() opens the sheet, lets a test
 * use it and hands back the result, while look() reads pixels from a screenshot, so that what is
 * seen can be compared with what is given. One application and one page are passed from test to
 * test, so added colours and init scripts outlast the test that makes them, and the order of the
 * tests matters.
 */
import type { Locator, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { type Application, startApplication } from "../application.ts";

let application: Application;
let page: Page;

beforeAll(async () => {
  application = await startApplication();
  page = await application.open();
});
afterAll(() => application.close());

/** Blue, 40 % opaque. */
const initial = 0x663a87fd;

const sheet = () => page.getByRole("dialog");
const button = (name: string) => page.getByRole("button", { name, exact: true });
const radio = (name: string) => page.getByRole("radio", { name, exact: true });

async function reload(): Promise<void> {
  // What was closed still takes its entry from the history, which would stop the page from loading.
  await page.waitForFunction(() => !history.state?.depth);
  await page.reload();
  await page.getByRole("navigation").waitFor();
}

/** Opens the picker, uses it, and gives what it is closed with. */
async function pick(use: () => Promise<void>): Promise<number | undefined> {
  // The promise is wrapped in an object because evaluateHandle waits for a promise that is
  // returned bare. It would then wait for the picker to close, before use() had a chance to close
  // it.
  const result = await page.evaluateHandle(
    (color) => ({ color: stage.showColorPicker(color) }),
    initial,
  );
  await sheet().waitFor();
  // Tests click at measured places, which would be wrong while the sheet still slides.
  await page.waitForFunction(() => document.getAnimations().length === 0);
  await use();
  await sheet().waitFor({ state: "detached" });
  // Here the promise is returned bare, so evaluate waits for it and gives the colour, or undefined
  // if the picker was left without one.
  return result.evaluate(({ color }) => color);
}

/** The colours that are seen at places of an element, given as parts of its width and height. */
async function look(at: Locator, places: readonly (readonly [number, number])[]) {
  // Only plain data can be handed to the page, so the picture travels as base64 and is decoded
  // there.
  const picture = (await at.screenshot({ animations: "disabled" })).toString("base64");
  return page.evaluate(
    async ([picture, places]) => {
      const image = await createImageBitmap(await (await fetch(`data:;base64,${picture}`)).blob());
      const { width, height } = image;
      const context = new OffscreenCanvas(width, height).getContext("2d")!;
      context.drawImage(image, 0, 0);
      // Parts instead of pixels keep the places right whatever the scale of the screenshot: 0.45
      // of 300 pixels is column 135. The fourth byte, alpha, is dropped, and the spread makes a
      // plain array that can be returned.
      return places.map(([x, y]) => [
        ...context.getImageData(x * width, y * height, 1, 1).data.subarray(0, 3),
      ]);
    },
    [picture, places] as const,
  );
}

function expectAlike(actual: readonly number[], expected: readonly number[]): void {
  // The channel that is furthest off decides. With whole numbers a difference of 5 still passes
  // and one of 6 fails.
  const differences = actual.map((channel, index) => Math.abs(channel - expected[index]));
  expect(Math.max(...differences), `${actual} instead of ${expected}`).toBeLessThan(6);
}

/**
 * The opacity is left out: 0x8087fd gives 128, 135 and 253.
 */
const channelsOf = (color: number) => [16, 8, 0].map((shift) => (color >>> shift) & 255);

test("the spectrum gives the colours that it shows, as opaque as before", async () => {
  const xs = [0.05, 0.2, 0.45, 0.6, 0.9];
  const places = xs.flatMap((x) => [0.1, 0.45, 0.8].map((y) => [x, y] as const));
  const color = await pick(async () => {
    await page.getByText("Spectrum").click();
    const spectrum = page.locator("[class*=spectrum]");
    const { x, y, width, height } = (await spectrum.boundingBox())!;
    const press = (part: readonly [number, number]) =>
      page.mouse.click(x + part[0] * width, y + part[1] * height);
    // The marker lies over none of them there.
    await press([0.99, 0.99]);
    // One picture is taken before the 15 presses, as each of them moves the marker over the place
    // that is to be compared.
    const seen = await look(spectrum, places);
    for (const [index, place] of places.entries()) {
      await press(place);
      const marker = spectrum.locator("i");
      // The computed style is a text such as "rgb(58, 135, 253)". The first three numbers are its
      // channels, and what an alpha would add is cut off.
      const given = await marker.evaluate((element) => getComputedStyle(element).backgroundColor);
      expectAlike(given.match(/\d+/g)!.slice(0, 3).map(Number), seen[index]);
    }
    await button("Done").click();
  });
  expect(color! >>> 24).toBe(0x66);
});

test("own colours are kept with their opacity", async () => {
  const added = await pick(async () => {
    await button("Add").click();
    await radio("#ff6a00").click();
    await page.getByRole("slider", { name: "Opacity" }).fill("50");
    await button("Add").click();
    await button("Done").click();
  });
  // Half of 255 is 127.5, which is expected rounded down, as 0x7f.
  expect(added).toBe(0x7fff6a00);

  await reload();
  const first = await pick(async () => {
    // The same colour can be offered more than once, so the last one is taken. This one was kept
    // with 0x7f, and the next click has to bring back 0x66 together with its blue.
    await radio("#ff6a00").last().click();
    await radio("#3a87fd").last().click();
    await button("Done").click();
  });
  expect(first).toBe(initial);
  expect(await pick(() => page.keyboard.press("Escape"))).toBeUndefined();
});

test("a colour is picked from the screen where the browser can do that", async () => {
  const open = async (dropper: string) => {
    // An init script runs only when a document is loaded, so the page has to be loaded again
    // before the replaced EyeDropper counts.
    await page.addInitScript(`EyeDropper = ${dropper}`);
    await reload();
  };
  await open("class { open = async () => ({ sRGBHex: '#123456' }) }");
  const color = await pick(async () => {
    await button("Pick a color from the screen").click();
    // The sheet comes back with it.
    await page.locator("body[data-bare]").waitFor({ state: "detached" });
    await button("Done").click();
  });
  // The dropper knows no opacity, so the 0x66 of the initial colour stays above the 0x123456 that
  // was picked.
  expect(color).toBe(0x66123456);

  // Who goes back before the sheet is out of sight picks nothing any more.
  await open("class { open = async () => document.body.append('Opened') }");
  await pick(async () => {
    // Both happen in one call within the page. With two calls from here, the sheet could be out of
    // sight before the way back is taken.
    await button("Pick a color from the screen").evaluate((element: HTMLElement) => {
      element.click();
      stage.appRouter.pop();
    });
    await page.locator("body[data-bare]").waitFor({ state: "detached" });
    expect(await page.getByText("Opened").count()).toBe(0);
  });

  await open("undefined");
  await pick(async () => {
    expect(await button("Pick a color from the screen").count()).toBe(0);
    await button("Done").click();
  });
});

test("the row gives what is picked beside it, and nothing that wasn't chosen", async () => {
  const chosen = await page.evaluateHandle(() => {
    const chosen: number[] = [];
    const { appRouter, BottomSheet, ColorsTab, createElement } = stage;
    const props = { color: 0xff000000, onChange: (color: number) => chosen.push(color) };
    const children = createElement(ColorsTab, props);
    // show() isn't waited for, since the sheet has to stay open while the test clicks in it.
    void appRouter.show(() => createElement(BottomSheet, { label: "Row", children }));
    return chosen;
  });
  await radio("#01c7fc").click();
  await button("Colors").click();
  await button("Done").click();
  await button("Colors").click();
  await page.keyboard.press("Escape");
  // The row keeps its black prop, as nothing here passes the chosen blue back to it. So Done in
  // the untouched picker gives black, and Escape adds no third entry.
  expect(await chosen.jsonValue()).toEqual([0xff01c7fc, 0xff000000]);
});

test("right to left, sliders show black or nothing where they begin", async () => {
  // pick() and look() use the shared variable, so it is replaced here. No later test needs the
  // former page.
  page = await application.open({ locale: "ar" });
  await pick(async () => {
    await sheet().locator("label").last().click();
    const sliders = page.getByRole("slider");
    await sliders.first().fill("128");
    const ends = [
      [0.04, 0.5],
      [0.96, 0.5],
    ] as const;
    // The start is on the right, so the place at 0.04 is the far end of the red slider, where it
    // shows pure red, and the one at 0.96 is black.
    const [red, black] = await look(sliders.first(), ends);
    expectAlike(red, [255, 0, 0]);
    expectAlike(black, [0, 0, 0]);
    const [opaque] = await look(sliders.last(), ends);
    // Red was set to 128, or 0x80, while 0x87 and 0xfd are still the green and blue of the initial
    // colour.
    expectAlike(opaque, channelsOf(0x8087fd));
    await page.keyboard.press("Escape");
  });
});
