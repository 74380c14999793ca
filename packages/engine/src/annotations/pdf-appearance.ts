// ISO 32000-2, 12.5.5: appearance streams.

import { PdfTemplate } from "../graphics/pdf-template.ts";
import {
  type IPdfPrimitive,
  PdfDictionary,
  PdfReferenceHolder,
  PdfStream,
} from "../primitives/index.ts";

/** One look, or one for each state of a box or button by the state's name. */
export type PdfAppearanceLook = PdfTemplate | ReadonlyMap<string, PdfTemplate>;

/** What an annotation or a form field looks like, read from its dictionary on demand and written there at once. */
export class PdfAppearance {
  readonly #annotation: PdfDictionary;
  readonly #onChange: () => void;

  /** @internal */
  constructor(annotation: PdfDictionary, onChange = () => {}) {
    this.#annotation = annotation;
    this.#onChange = onChange;
  }

  /** The look in the present state, which can be drawn elsewhere but not drawn on. */
  get normal(): PdfTemplate | undefined {
    return toTemplate(findLook(this.#annotation, "N"));
  }

  set normal(look: PdfAppearanceLook) {
    // What else there is shows the old look.
    this.#annotation.addItems("AP", new PdfDictionary()).addItems("N", toEntry(look));
    this.#onChange();
  }

  /** The look while a pointer is down on it; most annotations have none. */
  get pressed(): PdfTemplate | undefined {
    return toTemplate(findLook(this.#annotation, "D"));
  }

  set pressed(look: PdfAppearanceLook) {
    const looks = new PdfDictionary(this.#annotation.getDictionary("AP"));
    looks.addItems("D", toEntry(look));
    this.#annotation.addItems("AP", looks);
  }
}

function toEntry(look: PdfAppearanceLook): IPdfPrimitive {
  if (look instanceof PdfTemplate) return new PdfReferenceHolder(look);
  const states = new PdfDictionary();
  for (const [name, template] of look) states.addItems(name, new PdfReferenceHolder(template));
  return states;
}

const toTemplate = (form: PdfStream | undefined) => form && PdfTemplate.fromPdfStream(form);

/** The form that a file has for the present state of an annotation. */
export function findLook(annotation: PdfDictionary, key: "N" | "D"): PdfStream | undefined {
  const look = annotation.getDictionary("AP")?.getDictionary(key);
  const form = look instanceof PdfStream ? look : look?.resolve(annotation.getName("AS") ?? "Off");
  return form instanceof PdfStream && form.getRectangle("BBox") ? form : undefined;
}
