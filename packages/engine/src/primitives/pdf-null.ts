// ISO 32000-2, 7.3.9: the null object.

import type { IPdfPrimitive, IPdfWriter } from "./pdf-primitive.ts";

/**
 * Writes the keyword null; having no state, an instance serves as its own clone.
 */
export class PdfNull implements IPdfPrimitive {
  save(writer: IPdfWriter): void {
    writer.write("null");
  }

  cloneObject(): PdfNull {
    return this;
  }
}
