/*
 * Builds a form file in memory and opens it as a document, and hands a test its first field under
 * whatever type it asks for, unchecked.
 */
import { buildForm, type FormFile } from "../../../../tools/testing/build-form.ts";
import { PdfDocument } from "../../src/document/pdf-document.ts";
import type { PdfField } from "../../src/forms/pdf-field.ts";

export function openForm(file: FormFile): PdfDocument {
  return new PdfDocument({ inputBytes: buildForm(file) });
}

export function firstField<Kind extends PdfField>(document: PdfDocument): Kind {
  return document.form.fields.at(0) as Kind;
}
