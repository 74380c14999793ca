import { afterAll, beforeAll, expect, test } from "vitest";
import { RenderedFile } from "../../../tools/testing/renderer.ts";
import type { ViewerPage } from "./page/main.tsx";
import { ViewerTabs } from "./start-viewer.ts";

declare const page: ViewerPage;

let tabs: ViewerTabs;

beforeAll(async () => {
  tabs = await ViewerTabs.start();
});
afterAll(() => tabs?.end());

/**
 * In every language of the application; those that the host's own font lacks without any letter that it has, and
 * without the full stop that fonts of other writings have, too.
 */
const lines = [
  "مرحبا بالعالم (Paperlon) 2024",
  "পরীক্ষা",
  "Grüße aus Köln – 100 €",
  "The quick brown fox",
  "¿Dónde está el niño?",
  "L’été, où êtes-vous ? Cœur",
  "नमस्ते",
  "Selamat pagi, apa kabar?",
  "日本語のテスト！カタカナ！",
  "안녕하세요",
  "Olá, coração e opções",
  "Você está à toa?",
  "Привет, мир! Это проверка.",
  "İstanbul'da şişesi çığlık",
  "這是個測試！",
  "这是个测试！",
  "שלום עולם (123) של Paperlon!",
];

test("a text in any language is written as the browser writes it", async () => {
  const tab = await tabs.open();
  const { file, drawn } = await tab.evaluate((each) => page.writeLines(each), lines);
  const rendered = new RenderedFile(Uint8Array.from(file));
  const { width, height, pixels } = rendered.render(0);
  const written = Array.from({ length: width * height }, (_, index) => 255 - pixels[4 * index]);
  const lineHeight = height / lines.length;
  /** The share of a line's dark pixels on one picture that have nothing dark near them on the other. */
  const findLost = (line: number, picture: readonly number[], other: readonly number[]) => {
    const isNear = (index: number) =>
      [-1, 0, 1].some((row) =>
        [-1, 0, 1].some((column) => other[index + row * width + column] > 64),
      );
    const start = line * lineHeight * width;
    const indexes = Array.from({ length: lineHeight * width }, (_, index) => start + index);
    const dark = indexes.filter((index) => picture[index] > 128);
    return dark.filter((index) => !isNear(index)).length / dark.length;
  };
  for (const [index, line] of lines.entries()) {
    const lost = [findLost(index, written, drawn), findLost(index, drawn, written)];
    expect(Math.max(...lost), line).toBeLessThan(0.01);
  }
});
