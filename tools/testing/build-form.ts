import { buildFile } from "./build-file.ts";

export interface FormFile {
  /** The objects from number 5 on. */
  objects: readonly string[];
  /** The numbers of the form's fields; 5 unless given. */
  fields?: readonly number[];
  /** The numbers of the widgets on the page; the fields unless given. */
  widgets?: readonly number[];
  /** More entries of the form, and of its page. */
  form?: string;
  page?: string;
}

const references = (numbers: readonly number[]) => numbers.map((n) => `${n} 0 R`).join(" ");

/** A page of 200 by 120 points with a form. */
export function buildForm({
  objects,
  fields = [5],
  widgets = fields,
  form = "",
  page = "",
}: FormFile): Uint8Array {
  return buildFile([
    "<</Type/Catalog/Pages 2 0 R/AcroForm 4 0 R>>",
    "<</Type/Pages/Kids[3 0 R]/Count 1/MediaBox[0 0 200 120]>>",
    `<</Type/Page/Parent 2 0 R/Annots[${references(widgets)}]${page}>>`,
    `<</Fields[${references(fields)}]${form}>>`,
    ...objects,
  ]);
}

/** A field, or one of its places on the page: `widget("/FT/Btn/T(a)")` is a check box. */
export const widget = (entries: string, bottom = 40, height = 20) =>
  `<</Type/Annot/Subtype/Widget/Rect[20 ${bottom} 120 ${bottom + height}]${entries}>>`;
