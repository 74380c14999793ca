import { utf8Text } from "../bytes.ts";
import { maxFieldLength } from "../limits.ts";
import { onceForEach } from "../once-for-each.ts";
import {
  dereference,
  type IPdfPrimitive,
  PdfArray,
  PdfNumber,
  PdfStream,
  PdfString,
  StreamFacts,
} from "../primitives/index.ts";
import type { PdfFieldOption } from "./field-rules.ts";

/** The text of a string, or of a stream that stands for a long one. */
export function readText(value: IPdfPrimitive | undefined): string {
  const source = dereference(value);
  if (source instanceof PdfStream) return streamTexts.of(source);
  return source instanceof PdfString ? source.value : "";
}

const streamTexts = new StreamFacts((stream) => {
  const data = stream.getDecompressedData();
  const isWide = data[0] === 0xfe || data[0] === 0xff;
  return (isWide ? undefined : utf8Text(data)) ?? PdfString.fromBytes(data).value;
});

/** As much of a text as a page has room for: any number of fields may share one that is long. */
export function readShortText(value: IPdfPrimitive | undefined): string {
  const source = dereference(value);
  const short =
    source instanceof PdfString
      ? PdfString.fromBytes(source.data.subarray(0, 2 * maxFieldLength))
      : source;
  return readText(short).slice(0, maxFieldLength);
}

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
    const pair = option instanceof PdfArray ? option.elements : [option, option];
    return { value: readText(pair[0]), text: readText(pair[1] ?? pair[0]) };
  }),
);

const textsIn = onceForEach((list: PdfArray) => readOptions(list).map(({ text }) => text));

export function numberOf(value: IPdfPrimitive | undefined): number {
  return value instanceof PdfNumber ? value.intValue : 0;
}
