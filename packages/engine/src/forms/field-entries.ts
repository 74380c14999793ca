/*
 * Turns entries of field dictionaries into option lists and whole numbers, with an empty list or 0
 * for a value of another kind. Lists are kept for each array and shared between callers, so they
 * are read-only.
 */
import { readText } from "../lettering/read-text.ts";
import { onceForEach } from "../once-for-each.ts";
import { dereference, type IPdfPrimitive, PdfArray, PdfNumber } from "../primitives/index.ts";
import type { PdfFieldOption } from "./field-rules.ts";

/** One list for all fields that share theirs: a form may have a thousand times the same countries. */
export function readOptions(value: IPdfPrimitive | undefined): readonly PdfFieldOption[] {
  return value instanceof PdfArray ? optionsIn(value) : [];
}

export function readOptionTexts(value: IPdfPrimitive | undefined): readonly string[] {
  return value instanceof PdfArray ? textsIn(value) : [];
}

const optionsIn = onceForEach((list: PdfArray): readonly PdfFieldOption[] =>
  list.elements.map((element) => {
    const option = dereference(element);
    // A plain entry is both value and text. The pair "de", "Germany" gives one each, and an array
    // of one item uses it twice.
    const pair = option instanceof PdfArray ? option.elements : [option, option];
    return { value: readText(pair[0]), text: readText(pair[1] ?? pair[0]) };
  }),
);

const textsIn = onceForEach((list: PdfArray) => readOptions(list).map(({ text }) => text));

export function numberOf(value: IPdfPrimitive | undefined): number {
  return value instanceof PdfNumber ? value.intValue : 0;
}
