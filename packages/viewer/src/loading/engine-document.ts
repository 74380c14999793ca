// On its own, so that the page loads the engine only when a document is changed.
export { PdfDocument } from "@paperlon/engine";
