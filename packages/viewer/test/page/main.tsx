import { PdfPoint, PdfRectangle, type PdfTextMarkupAnnotationType } from "@paperlon/engine";
import { files, PdfViewerPlatform, setTaskScript, TaskRunner } from "@paperlon/platform";
import {
  CvPdfViewer,
  type CvPdfViewerProps,
  Drawing,
  PdfViewerController,
  StickyNoteAnnotation,
  TextMarkupAnnotation,
} from "@paperlon/viewer";
import { StrictMode } from "react";
import { createRoot } from "react-dom/client";
import { englishTexts, type ViewerTexts } from "../../src/viewer-texts.ts";
import { createDrawing, text } from "./drawings.ts";
import { addMarker } from "./marker.tsx";
import { buildOverlay } from "./overlay.tsx";
import { buildFrames } from "./placing.tsx";

setTaskScript(() => new Worker(new URL("./tasks.worker.ts", import.meta.url), { type: "module" }));

/** Shows a viewer and lets the tests drive it. */
export class ViewerPage {
  readonly controller = new PdfViewerController();
  readonly events: string[] = [];
  readonly #root = createRoot(document.getElementById("root")!);

  show(props: CvPdfViewerProps): void {
    this.#root.render(
      <StrictMode>
        <CvPdfViewer
          controller={this.controller}
          onDocumentLoaded={() => this.events.push("loaded")}
          onDocumentLoadFailed={({ error }) => this.events.push(error)}
          onPageChanged={({ newPageNumber }) => this.events.push(`page ${newPageNumber}`)}
          onTap={() => this.events.push("tap")}
          {...props}
        />
      </StrictMode>,
    );
  }

  showWithTexts(file: string, texts: Partial<ViewerTexts>): void {
    this.show({ file, texts: { ...englishTexts, ...texts } });
  }

  showWithOverlay(file: string): void {
    this.show({ file, pageBuilder: buildOverlay(this.events) });
  }

  showWithFrames(file: string): void {
    this.show({ file, pageBuilder: buildFrames(this.controller) });
  }

  /** Covers a place of the document, in points of the unturned page. */
  showWithMarker(file: string, ...place: [number, number, number, number]): void {
    addMarker(new PdfRectangle(...place), this.events);
    this.show({ file });
  }

  /** Marks lines of the first page, given in points of the unturned page. */
  mark(type: PdfTextMarkupAnnotationType, ...lines: [number, number, number, number][]): void {
    const places = lines.map((line) => ({ pageNumber: 1, bounds: new PdfRectangle(...line) }));
    this.controller.addAnnotation(new TextMarkupAnnotation(type, places));
  }

  /** Puts a note on the first page. */
  note(x: number, y: number, text: string): void {
    const note = new StickyNoteAnnotation("comment", 1, new PdfPoint(x, y), text);
    this.controller.addAnnotation(note);
  }

  drawText(words: string): void {
    const look = { ...text, font: "timesRoman", text: words, maxWidth: 130 } as const;
    this.controller.addDrawing(new Drawing(1, look));
  }

  async draw(kind: string): Promise<void> {
    this.controller.addDrawing(await createDrawing(kind));
  }

  /** How many pixels of a picture have nothing of some colours: "gb" finds all shades of red. */
  async countPixels(screenshot: string, without: string): Promise<number> {
    const pixels = readPixels(await openPicture(screenshot));
    const channels = [...without].map((channel) => "rgb".indexOf(channel));
    let count = 0;
    for (let index = 0; index < pixels.length; index += 4) {
      if (channels.every((channel) => pixels[index + channel] === 0)) count += 1;
    }
    return count;
  }

  /** How dark each pixel of a picture is. */
  async readDarkness(screenshot: string): Promise<number[]> {
    const pixels = readPixels(await openPicture(screenshot));
    return Array.from({ length: pixels.length / 4 }, (_, index) => 255 - pixels[4 * index]);
  }

  /** Which share of the red text on a picture of the screen is marked, and of the black text. */
  async measureMarks(
    screenshot: string,
  ): Promise<{ readonly red: number; readonly black: number }> {
    const image = await openPicture(screenshot);
    const { width } = image;
    const pixels = readPixels(image);
    const marks = [...document.querySelectorAll<SVGPathElement>("[data-page] path[d^=M]")];
    const inverses = marks.map((mark) => mark.getScreenCTM()!.inverse());
    const ink = { red: { all: 0, marked: 0 }, black: { all: 0, marked: 0 } };
    for (let index = 0; index < pixels.length; index += 4) {
      const [red, green, blue] = pixels.subarray(index, index + 3);
      if (green + blue > 100) continue;
      const pixel = index / 4;
      const point = new DOMPoint((pixel % width) + 0.5, Math.floor(pixel / width) + 0.5);
      const { [red > 150 ? "red" : "black"]: counts } = ink;
      counts.all += 1;
      const isIn = (mark: SVGPathElement, at: number) =>
        mark.isPointInFill(point.matrixTransform(inverses[at]));
      if (marks.some(isIn)) counts.marked += 1;
    }
    return { red: ink.red.marked / ink.red.all, black: ink.black.marked / ink.black.all };
  }

  /** Has texts written into a document, and drawn by the browser. */
  async writeLines(lines: readonly string[]) {
    const runner = new TaskRunner<typeof import("./write-lines.ts")>();
    const file = Array.from(await runner.run("writeLines", lines));
    return { file, drawn: await runner.run("drawLines", lines) };
  }

  hide(): void {
    this.#root.render(null);
  }

  /** How much a picture of the screen differs from the renderer's of a first page, 255 at most. */
  async compare(screenshot: string, paper: PageOnScreen): Promise<number> {
    const [shown, painted] = await this.#readPage(screenshot, paper);
    return (
      shown.reduce((sum, value, index) => sum + Math.abs(value - painted[index]), 0) / shown.length
    );
  }

  /**
   * How much of a first page's ink on the screen has no like in the renderer's picture beside it, or the
   * other way round: 0 for none, 1 for all.
   */
  async findStrays(screenshot: string, paper: PageOnScreen): Promise<number> {
    const [shown, painted] = await this.#readPage(screenshot, paper);
    const found = [
      findStrays(shown, painted, paper.width),
      findStrays(painted, shown, paper.width),
    ];
    return found.some(({ ink }) => ink === 0) ? 1 : Math.max(...found.map(({ share }) => share));
  }

  /** Where the ink of a first page lies on the screen, and on the renderer's picture: left, top, right and bottom. */
  async findInk(screenshot: string, paper: PageOnScreen): Promise<number[][]> {
    const pictures = await this.#readPage(screenshot, paper);
    return pictures.map((pixels) => boxInk(pixels, paper.width));
  }

  async #readPage(
    screenshot: string,
    paper: PageOnScreen,
  ): Promise<[Uint8ClampedArray, Uint8ClampedArray]> {
    const platform = PdfViewerPlatform.instance;
    const documentID = crypto.randomUUID();
    const { file, width, height, x, y } = paper;
    const readDocument = () => files.readBlob(file);
    await platform.initializePdfRenderer({ documentID, readDocument });
    const expected = await platform.getPage({ index: 1, width, height, documentID });
    await platform.closeDocument(documentID);
    const shown = await openPicture(screenshot);
    const area = {
      width: Math.min(width, shown.width - x),
      height: Math.min(height, shown.height - y),
    };
    return [readPixels(shown, { x, y, ...area }), readPixels(expected, { x: 0, y: 0, ...area })];
  }
}

interface Area {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** Where a file's first page lies on the screen, in device pixels. */
interface PageOnScreen extends Area {
  readonly file: string;
}

async function openPicture(address: string): Promise<ImageBitmap> {
  return createImageBitmap(await (await fetch(address)).blob());
}

function boxInk(pixels: Uint8ClampedArray, width: number): number[] {
  let [left, top, right, bottom] = [Infinity, Infinity, 0, 0];
  for (let at = 0; at < pixels.length; at += 4) {
    if (pixels[at] > 128) continue;
    const [x, y] = [(at / 4) % width, Math.floor(at / 4 / width)];
    [left, top] = [Math.min(left, x), Math.min(top, y)];
    [right, bottom] = [Math.max(right, x), Math.max(bottom, y)];
  }
  return [left, top, right, bottom];
}

/** How much two shades of a colour may differ where edges are smoothed in two ways. */
const likeness = 64;

/** How many pixels of a picture are inked, and which share of those has no like at or beside its place in another. */
function findStrays(
  pixels: Uint8ClampedArray,
  others: Uint8ClampedArray,
  width: number,
): { readonly ink: number; readonly share: number } {
  const isLike = (at: number, other: number) =>
    Math.abs(pixels[at] - others[other]) <= likeness &&
    Math.abs(pixels[at + 1] - others[other + 1]) <= likeness &&
    Math.abs(pixels[at + 2] - others[other + 2]) <= likeness;
  const hasLike = (at: number) => {
    for (let y = -1; y <= 1; y++) {
      for (let x = -1; x <= 1; x++) {
        if (isLike(at, at + 4 * (y * width + x))) return true;
      }
    }
    return false;
  };
  let [ink, strays] = [0, 0];
  for (let at = 0; at < pixels.length; at += 4) {
    if (Math.min(pixels[at], pixels[at + 1], pixels[at + 2]) > 255 - likeness) continue;
    ink += 1;
    if (!hasLike(at)) strays += 1;
  }
  return { ink, share: strays / ink };
}

/** Those of the whole image, unless an area is given. */
function readPixels(image: ImageBitmap, area?: Area): Uint8ClampedArray {
  const { x, y, width, height } = area ?? { x: 0, y: 0, width: image.width, height: image.height };
  const context = new OffscreenCanvas(width, height).getContext("2d")!;
  context.drawImage(image, -x, -y);
  return context.getImageData(0, 0, width, height).data;
}

Object.assign(globalThis, { page: new ViewerPage() });
