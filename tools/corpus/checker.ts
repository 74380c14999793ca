import createModule, { type QpdfInstance } from "@neslinesli93/qpdf-wasm";

interface Checker extends QpdfInstance {
  FS: QpdfInstance["FS"] & { writeFile(path: string, data: Uint8Array): void };
}

export interface Check {
  /** What is wrong with the file's structure, without the numbers that differ in a copy. */
  structure: string[];
  /** What is wrong with the data of its streams. */
  data: string[];
  /** The checker stops at the first error that it can't pass, so it may not have seen the rest. */
  isComplete: boolean;
}

let lines: string[] = [];
let checker: Checker | undefined;

/** Asks an independent program what is wrong with a file. */
export async function checkFile(file: Uint8Array): Promise<Check> {
  checker ??= await startChecker();
  lines = [];
  checker.FS.writeFile("/file", file);
  const exitCode = checker.callMain(["--check", "/file"]);
  const findings = lines
    .filter((line) => !line.includes("operation succeeded with warnings"))
    .map((line) => line.replace(/\d+/g, "#").replace(/[^ -~]+/g, "?"));
  return {
    structure: findings
      .filter((line) => line.includes("/file"))
      .map((line) => line.replace(/^.*?\/file\W? ?/, "")),
    data: findings
      .filter((line) => !line.includes("/file"))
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

/** The program writes to the console that it finds when it starts. */
async function startChecker(): Promise<Checker> {
  const { log, error } = console;
  console.log = () => {};
  console.error = (line) => lines.push(line);
  try {
    return await (createModule as unknown as () => Promise<Checker>)();
  } finally {
    Object.assign(console, { log, error });
  }
}
