// ISO 32000-2, 7.3.2: boolean objects.

import type { IPdfPrimitive, IPdfWriter } from "./pdf-primitive.ts";

/**
 * Holds a true or false that can be changed in place, so cloning makes a separate object.
 */
export class PdfBoolean implements IPdfPrimitive {
  value: boolean;

  constructor(value: boolean) {
    this.value = value;
  }

  save(writer: IPdfWriter): void {
    writer.write(this.value ? "true" : "false");
  }

  cloneObject(): PdfBoolean {
    return new PdfBoolean(this.value);
  }
}
