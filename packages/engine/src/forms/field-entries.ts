import { utf8Text } from "../bytes.ts";
import {
  dereference,
  type IPdfPrimitive,
  PdfArray,
  PdfNumber,
  PdfStream,
  PdfString,
} from "../primitives/index.ts";
import type { PdfFieldOption } from "./field-rules.ts";

/** The text of a string, or of a stream that stands for a long one. */
export function readText(value: IPdfPrimitive | undefined): string {
  const source = dereference(value);
  if (source instanceof PdfString) return source.value;
  if (!(source instanceof PdfStream)) return "";
  const data = source.getDecompressedData();
  const hasMark = data[0] === 0xfe || data[0] === 0xff;
  return (hasMark ? undefined : utf8Text(data)) ?? PdfString.fromBytes(data).value;
}

export function readOptions(value: IPdfPrimitive | undefined): PdfFieldOption[] {
  if (!(value instanceof PdfArray)) return [];
  return value.elements.map((element) => {
    const option = dereference(element);
    const pair = option instanceof PdfArray ? option.elements : [option, option];
    return { value: readText(pair[0]), text: readText(pair[1] ?? pair[0]) };
  });
}

export function numberOf(value: IPdfPrimitive | undefined): number {
  return value instanceof PdfNumber ? value.intValue : 0;
}
