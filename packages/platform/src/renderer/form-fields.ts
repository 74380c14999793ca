import type { WrappedPdfiumModule } from "@embedpdf/pdfium";

/** Where a whole page lies on a bitmap, in device pixels. */
export type PaintedArea = readonly [x: number, y: number, width: number, height: number];

const widget = 20;

/** Paints the form fields of one document: for PDFium they are no part of the page. */
export class FormFields {
  readonly #pdfium: WrappedPdfiumModule;
  readonly #information: number;
  readonly #form: number;

  constructor(pdfium: WrappedPdfiumModule, document: number) {
    this.#pdfium = pdfium;
    this.#information = pdfium.PDFiumExt_OpenFormFillInfo();
    this.#form = pdfium.PDFiumExt_InitFormFillEnvironment(document, this.#information);
    pdfium.FPDF_SetFormFieldHighlightAlpha(this.#form, 0);
  }

  static areOn(pdfium: WrappedPdfiumModule, page: number): boolean {
    const count = pdfium.FPDFPage_GetAnnotCount(page);
    for (let index = 0; index < count; index++) {
      const annotation = pdfium.FPDFPage_GetAnnot(page, index);
      if (!annotation) continue;
      const isField = pdfium.FPDFAnnot_GetSubtype(annotation) === widget;
      pdfium.FPDFPage_CloseAnnot(annotation);
      if (isField) return true;
    }
    return false;
  }

  openPage(page: number): void {
    this.#pdfium.FORM_OnAfterLoadPage(page, this.#form);
  }

  closePage(page: number): void {
    this.#pdfium.FORM_OnBeforeClosePage(page, this.#form);
  }

  /** Paints them where the page was painted. */
  paint(bitmap: number, page: number, area: PaintedArea, flags: number): void {
    this.#pdfium.FPDF_FFLDraw(this.#form, bitmap, page, ...area, 0, flags);
  }

  /** Comes after its pages and before its document. */
  close(): void {
    this.#pdfium.PDFiumExt_ExitFormFillEnvironment(this.#form);
    this.#pdfium.PDFiumExt_CloseFormFillInfo(this.#information);
  }
}
