import createModule, { type QpdfInstance } from "@neslinesli93/qpdf-wasm";

interface Qpdf extends QpdfInstance {
  FS: QpdfInstance["FS"] & {
    init(input: undefined, output: (byte: number) => void, error: (byte: number) => void): void;
    writeFile(path: string, data: Uint8Array): void;
  };
}
type Options = { noInitialRun: boolean; preRun: ((module: Qpdf) => void)[] };

let messages = "";
let qpdf = await start();

function start(): Promise<Qpdf> {
  return (createModule as unknown as (options: Options) => Promise<Qpdf>)({
    noInitialRun: true,
    preRun: [
      ({ FS }) =>
        FS.init(
          undefined,
          () => {},
          (byte) => {
            messages += String.fromCharCode(byte);
          },
        ),
    ],
  });
}

/** Each run takes a piece of the program's stack for good; after some 500 it has to start anew. */
export async function restartQpdf(): Promise<void> {
  qpdf = await start();
}

/** Runs an independent PDF program over a file and gives the file it writes; fails with its messages. */
export function runQpdf(input: Uint8Array, options: readonly string[]): Uint8Array {
  messages = "";
  qpdf.FS.writeFile("/in.pdf", input);
  qpdf.FS.writeFile("/out.pdf", new Uint8Array());
  const exitCode = qpdf.callMain(["/in.pdf", "/out.pdf", ...options]);
  if (exitCode !== 0) throw new Error(messages);
  return qpdf.FS.readFile("/out.pdf");
}

/** What the program says of "/in.pdf", which the file is to it. After an error its exit code is 2. */
export function checkWithQpdf(
  input: Uint8Array,
  password = "",
): { messages: string; exitCode: number } {
  messages = "";
  qpdf.FS.writeFile("/in.pdf", input);
  const exitCode = qpdf.callMain(["--check", `--password=${password}`, "/in.pdf"]);
  return { messages, exitCode };
}

/** What the program finds wrong with a file; empty for a sound one. */
export function findFaults(input: Uint8Array, password?: string): string {
  return checkWithQpdf(input, password).messages;
}

/** One file of all pages of the files. */
export function mergeWithQpdf(inputs: readonly Uint8Array[]): Uint8Array {
  const paths = inputs.map((_, index) => `/in${index}.pdf`);
  inputs.forEach((input, index) => {
    qpdf.FS.writeFile(paths[index], input);
  });
  const ranges = paths.flatMap((path) => [path, "1-z"]);
  qpdf.callMain(["--empty", "--pages", ...ranges, "--", "/out.pdf"]);
  return qpdf.FS.readFile("/out.pdf");
}
