import { stream } from "../../../../tools/testing/build-file.ts";
import { latin1Bytes, latin1Text } from "../../src/bytes.ts";
import { CrossTable } from "../../src/io/cross-table.ts";
import { PdfParser } from "../../src/io/pdf-parser.ts";
import {
  type IPdfObjectTable,
  type IPdfPrimitive,
  PdfArray,
  PdfBoolean,
  PdfDictionary,
  PdfName,
  PdfNumber,
  PdfReferenceHolder,
  PdfStream,
  PdfString,
} from "../../src/primitives/index.ts";

/** A file put together from its objects; notes where each begins. */
export class FileText {
  text: string;
  readonly offsets: number[] = [];

  constructor(start = "%PDF-1.7\n") {
    this.text = start;
  }

  object(objectNumber: number, body: string, header = `${objectNumber} 0 obj\n`): this {
    this.offsets[objectNumber] = this.text.length;
    this.text += `${header}${body}\nendobj\n`;
    return this;
  }

  stream(objectNumber: number, entries: string, data: string): this {
    return this.object(objectNumber, stream(entries, data));
  }

  /** A table with the given objects, counted from `origin`; gives its own offset in `offsets[0]`. */
  table(trailer: string, objectNumbers: readonly number[], origin = 0): this {
    this.offsets[0] = this.text.length - origin;
    const rows = objectNumbers.map((objectNumber) => {
      const offset = String(this.offsets[objectNumber] - origin).padStart(10, "0");
      return `${objectNumber} 1\n${offset} 00000 n \n`;
    });
    this.text += `xref\n0 1\n0000000000 65535 f \n${rows.join("")}trailer\n<<${trailer}>>\n`;
    return this.end(this.offsets[0]);
  }

  end(startCrossReference: number): this {
    this.text += `startxref\n${startCrossReference}\n%%EOF\n`;
    return this;
  }

  open(): CrossTable {
    return openFile(this.text);
  }
}

export const twoObjects = () => new FileText().object(1, "<</Pages 2 0 R>>").object(2, "(two)");

/** Rows of a cross-reference stream with one byte a field. */
export const rows = (...fields: number[]) => String.fromCharCode(...fields);

export function openFile(text: string): CrossTable {
  const table: IPdfObjectTable = {
    getObject: (reference) => file?.getObject(reference.objNum),
    copyOf: (source) => source,
  };
  let file: CrossTable | undefined;
  file = new CrossTable(latin1Bytes(text), table);
  return file;
}

export const noTable: IPdfObjectTable = { getObject: () => undefined, copyOf: (source) => source };

/** The dictionary that a text stands for; its references lead nowhere. */
export function parseDictionary(text: string): PdfDictionary {
  const value = new PdfParser(latin1Bytes(text), noTable).simple();
  if (!(value instanceof PdfDictionary)) throw new Error(`${text} is no dictionary.`);
  return value;
}

/** A value as plain data: names begin with "/", strings stand in parentheses, references are not followed. */
export function plain(value: IPdfPrimitive | undefined): unknown {
  if (value instanceof PdfNumber || value instanceof PdfBoolean) return value.value;
  if (value instanceof PdfName) return value.toString();
  if (value instanceof PdfString) return `(${latin1Text(value.data)})`;
  if (value instanceof PdfReferenceHolder) return value.reference?.toString();
  if (value instanceof PdfArray) return value.elements.map(plain);
  if (value instanceof PdfStream) return latin1Text(value.dataStream);
  if (value instanceof PdfDictionary) {
    return Object.fromEntries([...value.entries()].map(([key, item]) => [key, plain(item)]));
  }
  return value && null;
}
