import { readFileSync } from "node:fs";
import {
  exportFormData,
  PdfCheckBoxField,
  PdfComboBoxField,
  PdfDocument,
  PdfListBoxField,
  PdfRadioButtonListField,
  PdfTextBoxField,
} from "@paperlon/engine";
import { findAnnotationFault } from "./annotations.ts";
import { type Check, checkFile, newFindings } from "./checker.ts";
import { compareText, type PageAgreement } from "./text-agreement.ts";
import type { WorkerMessage } from "./workers.ts";

/** What the engine made of one file. */
export interface Examination {
  pages?: number;
  /** Why the file could not be opened. */
  refusal?: string;
  /** What went wrong with reading the text of its first pages. */
  textFault?: string;
  /** How far that text is what an independent program reads, page by page. */
  text?: PageAgreement[];
  /** What went wrong with each way of saving it, undefined where all is well. */
  update?: string;
  wholeFile?: string;
  /** What went wrong with reading, adding and removing annotations. */
  annotations?: string;
}

process.on("message", async (file: string) => {
  send({ answer: await examine(readFileSync(file)) });
});

function send(message: WorkerMessage<Examination>): void {
  process.send!(message);
}

async function examine(source: Uint8Array): Promise<Examination> {
  send({ step: "opening" });
  let pages: number;
  try {
    pages = countPages(source);
  } catch (error) {
    return { refusal: describe(error) };
  }
  const text = readText(source);
  const check = await checkFile(source);
  const update = await findFault({ source, pages, check, isUpdate: true });
  const wholeFile = await findFault({ source, pages, check, isUpdate: false });
  send({ step: "marking the first page" });
  const annotations = await findAnnotationFault(source, check).catch(describe);
  return { pages, ...text, update, wholeFile, annotations };
}

function readText(source: Uint8Array): Pick<Examination, "text" | "textFault"> {
  send({ step: "reading the text" });
  try {
    const document = new PdfDocument({ inputBytes: source });
    const text = compareText(document, source);
    document.dispose();
    return { text };
  } catch (error) {
    return { textFault: describe(error) };
  }
}

function countPages(file: Uint8Array): number {
  const document = new PdfDocument({ inputBytes: file });
  const { count } = document.pages;
  document.dispose();
  return count;
}

/** Gives every field that takes one another value, and says which values there are now. */
function fillForm(document: PdfDocument): string {
  let count = 0;
  for (const field of document.form.fields) {
    if (field instanceof PdfTextBoxField) field.text = `Text ${++count}`;
    else if (field instanceof PdfCheckBoxField) field.isChecked = !field.isChecked;
    else if (field instanceof PdfListBoxField) field.selectedIndexes = [field.items.length - 1];
    else if (field instanceof PdfRadioButtonListField || field instanceof PdfComboBoxField) {
      field.selectedIndex = (field.selectedIndex + 1) % (field.items.length || 1);
    }
  }
  return listValues(document);
}

const listValues = ({ form }: PdfDocument) => Buffer.from(exportFormData(form)).toString();

interface Attempt {
  source: Uint8Array;
  pages: number;
  /** What the checker says of the source itself. */
  check: Check;
  isUpdate: boolean;
}

/** Changes and saves a file, and says what is wrong with the result. */
async function findFault(attempt: Attempt): Promise<string | undefined> {
  const { source, pages, check, isUpdate } = attempt;
  try {
    send({ step: isUpdate ? "saving an update" : "saving the whole file" });
    const document = new PdfDocument({ inputBytes: source });
    document.fileStructure.incrementalUpdate = isUpdate;
    document.documentInformation.modificationDate = new Date();
    const values = fillForm(document);
    const result = document.saveSync();
    document.dispose();

    send({ step: isUpdate ? "reading the update" : "reading the whole file" });
    const saved = new PdfDocument({ inputBytes: result });
    const { count } = saved.pages;
    if (count !== pages) return `has ${count} pages, not ${pages}`;
    if (listValues(saved) !== values) return "lost values of its form";
    saved.dispose();
    const findings = newFindings(check, await checkFile(result), isUpdate);
    return findings.length > 0 ? `the checker says: ${findings.join("; ")}` : undefined;
  } catch (error) {
    return describe(error);
  }
}

/** An error in one line, with its place in the engine. */
function describe(error: unknown): string {
  if (!(error instanceof Error)) return String(error);
  const place = /engine\/src\/(\S+?:\d+)/.exec(error.stack ?? "")?.[1];
  return `${error.name}: ${error.message.split("\n")[0]}${place ? ` (${place})` : ""}`;
}
