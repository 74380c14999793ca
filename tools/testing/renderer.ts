import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { init, type WrappedPdfiumModule } from "@embedpdf/pdfium";

const wasm = createRequire(import.meta.url).resolve("@embedpdf/pdfium/pdfium.wasm");
const renderer = await startPdfium();
const { wasmExports, UTF16ToString } = renderer.pdfium;
const memory = () => (renderer.pdfium as unknown as { HEAPU8: Uint8Array }).HEAPU8;
renderer.PDFiumExt_Init();

export function startPdfium(): Promise<WrappedPdfiumModule> {
  return init({
    wasmBinary: readFileSync(wasm).buffer as ArrayBuffer,
    // It would take the path of the running script, and fails with most letters in it.
    thisProgram: "pdfium",
  });
}

export interface Picture {
  readonly width: number;
  readonly height: number;
  /** Blue, green, red and a spare byte for each pixel, on white. */
  readonly pixels: Uint8Array;
}

interface RenderedCharacter {
  readonly character: string;
  readonly left: number;
  readonly right: number;
  readonly bottom: number;
  readonly top: number;
}

/** A file as an independent program sees it. */
export class RenderedFile {
  readonly #data: number;
  readonly #document: number;

  constructor(file: Uint8Array, password = "") {
    this.#data = wasmExports.malloc(file.length);
    memory().set(file, this.#data);
    this.#document = renderer.FPDF_LoadMemDocument(this.#data, file.length, password);
    if (!this.#document) {
      const code = renderer.FPDF_GetLastError();
      wasmExports.free(this.#data);
      throw new Error(`The renderer cannot open the file: code ${code}`);
    }
  }

  get pageCount(): number {
    return renderer.FPDF_GetPageCount(this.#document);
  }

  /** Width and height as displayed, in points. */
  pageSize(index: number): [number, number] {
    const place = wasmExports.malloc(8);
    const isFound = renderer.FPDF_GetPageSizeByIndexF(this.#document, index, place);
    const [width, height] = new Float32Array(memory().buffer, place, 2);
    wasmExports.free(place);
    if (!isFound) throw new Error(`The renderer cannot find page ${index}.`);
    return [width, height];
  }

  /** The page at `scale` pixels a point, with its annotations if asked for, and then with its form fields too. */
  render(index: number, scale = 1, withAnnotations = false, withFields = withAnnotations): Picture {
    return this.#withPage(index, (page) => {
      const width = Math.max(1, Math.round(renderer.FPDF_GetPageWidthF(page) * scale));
      const height = Math.max(1, Math.round(renderer.FPDF_GetPageHeightF(page) * scale));
      const bitmap = renderer.FPDFBitmap_Create(width, height, 1);
      renderer.FPDFBitmap_FillRect(bitmap, 0, 0, width, height, 0xffffffff);
      const flags = withAnnotations ? 1 : 0;
      renderer.FPDF_RenderPageBitmap(bitmap, page, 0, 0, width, height, 0, flags);
      if (withFields) this.#drawFields(page, bitmap, width, height);
      const start = renderer.FPDFBitmap_GetBuffer(bitmap);
      const pixels = memory().slice(start, start + width * height * 4);
      renderer.FPDFBitmap_Destroy(bitmap);
      return { width, height, pixels };
    });
  }

  #drawFields(page: number, bitmap: number, width: number, height: number): void {
    const information = renderer.PDFiumExt_OpenFormFillInfo();
    const form = renderer.PDFiumExt_InitFormFillEnvironment(this.#document, information);
    renderer.FPDF_SetFormFieldHighlightAlpha(form, 0);
    renderer.FORM_OnAfterLoadPage(page, form);
    renderer.FPDF_FFLDraw(form, bitmap, page, 0, 0, width, height, 0, 0);
    renderer.FORM_OnBeforeClosePage(page, form);
    renderer.PDFiumExt_ExitFormFillEnvironment(form);
    renderer.PDFiumExt_CloseFormFillInfo(information);
  }

  text(index: number): string {
    return this.#withPage(index, (page) => {
      const text = renderer.FPDFText_LoadPage(page);
      const count = renderer.FPDFText_CountChars(text);
      const buffer = wasmExports.malloc(2 * (count + 1));
      const written = count > 0 ? renderer.FPDFText_GetText(text, 0, count, buffer) : 0;
      const result = written > 0 ? (UTF16ToString(buffer) as string) : "";
      wasmExports.free(buffer);
      renderer.FPDFText_ClosePage(text);
      return result;
    });
  }

  /** The characters that it finds on a page, each with its box in the page's own coordinates. */
  characters(index: number): RenderedCharacter[] {
    return this.#withPage(index, (page) => {
      const text = renderer.FPDFText_LoadPage(page);
      const box = wasmExports.malloc(32);
      const count = Math.max(0, renderer.FPDFText_CountChars(text));
      const characters = Array.from({ length: count }, (_, at) => {
        renderer.FPDFText_GetCharBox(text, at, box, box + 8, box + 16, box + 24);
        const [left, right, bottom, top] = new Float64Array(memory().slice(box, box + 32).buffer);
        const character = String.fromCodePoint(renderer.FPDFText_GetUnicode(text, at));
        return { character, left, right, bottom, top };
      });
      wasmExports.free(box);
      renderer.FPDFText_ClosePage(text);
      return characters;
    });
  }

  close(): void {
    renderer.FPDF_CloseDocument(this.#document);
    wasmExports.free(this.#data);
  }

  #withPage<T>(index: number, use: (page: number) => T): T {
    const page = renderer.FPDF_LoadPage(this.#document, index);
    if (!page) throw new Error(`The renderer cannot load page ${index}.`);
    try {
      return use(page);
    } finally {
      renderer.FPDF_ClosePage(page);
    }
  }
}

/**
 * The share of pixels that differ by more than `tolerance`, a shift of one pixel at an edge not counted.
 * Without it only rounding is tolerated.
 */
export function difference(a: Picture, b: Picture, tolerance = 24): number {
  if (a.width !== b.width || a.height !== b.height) return 1;
  let count = 0;
  for (let y = 0; y < a.height; y++) {
    for (let x = 0; x < a.width; x++) {
      if (!isNear(a, b, x, y, tolerance) || !isNear(b, a, x, y, tolerance)) count++;
    }
  }
  return count / (a.width * a.height);
}

/** Whether `b` has nearly the colour that `a` has at a place, there or at a neighbour. */
function isNear(a: Picture, b: Picture, x: number, y: number, tolerance: number): boolean {
  const at = 4 * (y * a.width + x);
  for (let ny = Math.max(0, y - 1); ny <= Math.min(a.height - 1, y + 1); ny++) {
    for (let nx = Math.max(0, x - 1); nx <= Math.min(a.width - 1, x + 1); nx++) {
      const other = 4 * (ny * a.width + nx);
      let distance = 0;
      for (let i = 0; i < 3; i++) {
        distance = Math.max(distance, Math.abs(a.pixels[at + i] - b.pixels[other + i]));
      }
      if (distance <= tolerance) return true;
    }
  }
  return false;
}
