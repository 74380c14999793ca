import { PdfViewerPlatform } from "../renderer/client.ts";

const dotsPerInch = 200;

/**
 * What the page prints instead of its own content: it stands beside the body. WebKit, which alone knows
 * the property that is asked for, keeps to the dialog's paper and margins, whatever a sheet's size: what
 * is larger shrinks to that. The pixel is the one that a sheet lacks in height.
 */
const printRules = `
  @media screen { .sheets { display: none } }
  @media print {
    html { display: block; height: auto; background: none }
    html > body { display: none }
    .sheets > div { break-inside: avoid; overflow: hidden }
    .sheets img { display: block; width: 100% }
    @supports (-webkit-nbsp-mode: normal) {
      html, .sheets { height: 100% }
      .sheets > div { break-before: page; max-width: 100%; max-height: 100% }
      .sheets img { max-height: calc(100% + 1px); object-fit: contain }
    }
  }`;

export interface PagePictures {
  readonly sheets: HTMLElement;
  /** Those of the pictures, to be given back when they are printed. */
  readonly addresses: readonly string[];
}

interface PagePicture {
  readonly picture: Blob;
  /** In points. */
  readonly width: number;
  readonly height: number;
}

/** Paints the pages of a PDF, each for a sheet of its own size. */
export async function loadPictures(file: Blob): Promise<PagePictures> {
  const sheets = document.createElement("div");
  const addresses: string[] = [];
  const formats: string[] = [];
  sheets.className = "sheets";
  try {
    for await (const { picture, width, height } of paintPages(file)) {
      const address = URL.createObjectURL(picture);
      addresses.push(address);
      const format = `${width}pt ${height}pt`;
      if (!formats.includes(format)) formats.push(format);
      const sheet = document.createElement("div");
      // Browsers round a sheet's height down, and what is left over would get a sheet of its own.
      sheet.style.cssText = `
        page: sheet-${formats.indexOf(format)};
        width: ${width}pt;
        height: calc(${height}pt - 1px)`;
      sheet.append(await loadPicture(address));
      sheets.append(sheet);
    }
  } catch (error) {
    for (const address of addresses) URL.revokeObjectURL(address);
    throw error;
  }
  const style = document.createElement("style");
  const sizes = formats.map(
    (format, index) => `@page sheet-${index} { size: ${format}; margin: 0 }`,
  );
  style.textContent = [printRules, ...sizes].join("\n");
  sheets.prepend(style);
  return { sheets, addresses };
}

async function* paintPages(file: Blob): AsyncGenerator<PagePicture> {
  const renderer = PdfViewerPlatform.instance;
  const documentID = crypto.randomUUID();
  try {
    await renderer.initializePdfRenderer({ documentID, readDocument: async () => file });
    const widths = await renderer.getPagesWidth(documentID);
    const heights = await renderer.getPagesHeight(documentID);
    for (const [index, width] of widths.entries()) {
      const page = { documentID, pageNumber: index + 1 };
      const picture = await renderer.getPicture({ ...page, dotsPerInch, type: "image/jpeg" });
      yield { picture, width, height: heights[index] };
    }
  } finally {
    void renderer.closeDocument(documentID);
  }
}

async function loadPicture(address: string): Promise<HTMLImageElement> {
  const picture = new Image();
  picture.src = address;
  await picture.decode();
  return picture;
}
