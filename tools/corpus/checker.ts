import { checkWithQpdf, restartQpdf } from "../testing/qpdf.ts";

export interface Check {
  /** What is wrong with the file's structure, without the numbers that differ in a copy. */
  structure: string[];
  /** What is wrong with the data of its streams. */
  data: string[];
  /** The checker stops at the first error that it can't pass, so it may not have seen the rest. */
  isComplete: boolean;
}

const checksPerStart = 300;
let checks = 0;

/** Asks an independent program what is wrong with a file. */
export async function checkFile(file: Uint8Array): Promise<Check> {
  if (++checks % checksPerStart === 0) await restartQpdf();
  const { messages, exitCode } = checkWithQpdf(file);
  const findings = messages
    .split("\n")
    .filter((line) => line !== "" && !line.includes("operation succeeded with warnings"))
    .map((line) => line.replace(/\d+/g, "#").replace(/[^ -~]+/g, "?"));
  return {
    structure: findings
      .filter((line) => line.includes("/in.pdf"))
      .map((line) => line.replace(/^.*?\/in\.pdf\W? ?/, "")),
    data: findings
      .filter((line) => !line.includes("/in.pdf"))
      .map((line) => line.replace(/^\S+: /, "")),
    isComplete: exitCode !== 2,
  };
}

/** What is new in a saved file. Where the source's check was cut short, old faults may look new. */
export function newFindings(source: Check, saved: Check, isUpdate: boolean): string[] {
  if (!source.isComplete && isUpdate) return [];
  const known = new Set([...source.structure, ...source.data]);
  const found = new Set([...saved.structure, ...(source.isComplete ? saved.data : [])]);
  return [...found].filter((finding) => !known.has(finding));
}
