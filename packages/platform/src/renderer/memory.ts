import type { WrappedPdfiumModule } from "@embedpdf/pdfium";

/** PDFium's memory. It grows, so this view of it is good only until the next call. */
export function memoryOf({ pdfium }: WrappedPdfiumModule): Uint8Array<ArrayBuffer> {
  return (pdfium as unknown as { readonly HEAPU8: Uint8Array<ArrayBuffer> }).HEAPU8;
}

export function allocate({ pdfium }: WrappedPdfiumModule, size: number): number {
  const address = pdfium.wasmExports.malloc(size);
  if (!address) throw new Error(`The renderer has no ${size} bytes of memory left.`);
  return address;
}

/** Puts 32-bit words into memory of their own and returns its address. */
export function store(pdfium: WrappedPdfiumModule, words: readonly number[]): number {
  const address = allocate(pdfium, 4 * words.length);
  new Uint32Array(memoryOf(pdfium).buffer, address, words.length).set(words);
  return address;
}
