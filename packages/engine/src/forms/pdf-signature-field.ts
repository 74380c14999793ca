import { PdfDictionary } from "../primitives/index.ts";
import { PdfSignature } from "../security/pdf-signature.ts";
import { PdfField } from "./pdf-field.ts";

export class PdfSignatureField extends PdfField {
  #signature: PdfSignature | undefined;

  /** Undefined while the field is not signed. */
  get signature(): PdfSignature | undefined {
    const value = this.getValue("V");
    if (!this.#signature && value instanceof PdfDictionary) {
      this.#signature = new PdfSignature(value.getArray("ByteRange"));
    }
    return this.#signature;
  }

  /** @internal What a signature looks like is its signer's. */
  override updateAppearance(): boolean {
    return true;
  }
}
