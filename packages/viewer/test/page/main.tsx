import { files, PdfViewerPlatform } from "@paperlon/platform";
import { CvPdfViewer, type CvPdfViewerProps, PdfViewerController } from "@paperlon/viewer";
import { StrictMode } from "react";
import { createRoot } from "react-dom/client";

/** Shows a viewer and lets the tests, or the browser's console, drive it. */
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

  hide(): void {
    this.#root.render(null);
  }

  /**
   * Compares a picture of the screen with what the renderer makes of a file's first page at a
   * size; the page's top left corner lies at `x` and `y`. Returns the mean difference of a channel.
   */
  async compare(screenshot: string, file: string, paper: PageOnScreen): Promise<number> {
    const platform = PdfViewerPlatform.instance;
    const documentID = crypto.randomUUID();
    const { width, height, x, y } = paper;
    await platform.initializePdfRenderer({ documentBytes: await files.read(file), documentID });
    const expected = await platform.getPage({ index: 1, width, height, documentID });
    await platform.closeDocument(documentID);
    const shown = await createImageBitmap(await (await fetch(screenshot)).blob());
    const area = {
      width: Math.min(width + Math.min(x, 0), shown.width - Math.max(x, 0)),
      height: Math.min(height + Math.min(y, 0), shown.height - Math.max(y, 0)),
    };
    const a = readPixels(shown, { x: Math.max(x, 0), y: Math.max(y, 0), ...area });
    const b = readPixels(expected, { x: Math.max(-x, 0), y: Math.max(-y, 0), ...area });
    return a.reduce((sum, value, index) => sum + Math.abs(value - b[index]), 0) / a.length;
  }
}

/** Where a page lies on the screen, in device pixels. */
interface PageOnScreen {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

function readPixels(image: ImageBitmap, { x, y, width, height }: PageOnScreen): Uint8ClampedArray {
  const context = new OffscreenCanvas(image.width, image.height).getContext("2d")!;
  context.drawImage(image, 0, 0);
  return context.getImageData(x, y, width, height).data;
}

const page = new ViewerPage();
Object.assign(globalThis, { page });
const file = new URLSearchParams(location.search).get("file");
if (file) page.show({ file });
