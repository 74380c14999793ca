export { PdfArray } from "./pdf-array.ts";
export { PdfBoolean } from "./pdf-boolean.ts";
export { formatPdfDate, parsePdfDate } from "./pdf-date.ts";
export { PdfDictionary, type PdfSaveHook } from "./pdf-dictionary.ts";
export { PdfName } from "./pdf-name.ts";
export { PdfNull } from "./pdf-null.ts";
export { formatNumber, PdfNumber } from "./pdf-number.ts";
export {
  type IPdfObjectEncryption,
  type IPdfObjectTable,
  type IPdfPrimitive,
  type IPdfWrapper,
  type IPdfWriter,
  toElement,
} from "./pdf-primitive.ts";
export { PdfReference } from "./pdf-reference.ts";
export { dereference, PdfReferenceHolder } from "./pdf-reference-holder.ts";
export { PdfStream } from "./pdf-stream.ts";
export { PdfString } from "./pdf-string.ts";
export { StreamFacts } from "./stream-facts.ts";
