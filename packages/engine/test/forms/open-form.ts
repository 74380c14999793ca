import { buildFile } from "../../../../tools/testing/build-file.ts";
import { PdfDocument } from "../../src/document/pdf-document.ts";
import type { PdfField } from "../../src/forms/pdf-field.ts";

export interface FormFile {
  /** The objects from number 5 on. */
  objects: readonly string[];
  /** The numbers of the form's fields; 5 unless given. */
  fields?: readonly number[];
  /** The numbers of the widgets on the page; the fields unless given. */
  widgets?: readonly number[];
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

export function openForm(file: FormFile): PdfDocument {
  return new PdfDocument({ inputBytes: buildForm(file) });
}

export function firstField<Kind extends PdfField>(document: PdfDocument): Kind {
  return document.form.fields.at(0) as Kind;
}

export const widget = (entries: string, bottom = 40, height = 20) =>
  `<</Type/Annot/Subtype/Widget/Rect[20 ${bottom} 120 ${bottom + height}]${entries}>>`;
