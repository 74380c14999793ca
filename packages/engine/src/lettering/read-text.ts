import { utf8Text } from "../bytes.ts";
import { maxFieldLength } from "../limits.ts";
import {
  dereference,
  type IPdfPrimitive,
  PdfStream,
  PdfString,
  StreamFacts,
} from "../primitives/index.ts";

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
