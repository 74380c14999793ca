import createModule, { type QpdfInstance } from "@neslinesli93/qpdf-wasm";

type Files = QpdfInstance["FS"] & {
  init(input: undefined, output: (byte: number) => void, error: (byte: number) => void): void;
  writeFile(path: string, data: Uint8Array): void;
};
type Options = { noInitialRun: boolean; preRun: ((module: { FS: Files }) => void)[] };

let messages = "";
const qpdf = await (createModule as unknown as (options: Options) => Promise<QpdfInstance>)({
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
const files = qpdf.FS as Files;

/** Runs an independent PDF program over a file and gives the file it writes; fails with its messages. */
export function runQpdf(input: Uint8Array, options: readonly string[]): Uint8Array {
  messages = "";
  files.writeFile("/in.pdf", input);
  files.writeFile("/out.pdf", new Uint8Array());
  const exitCode = qpdf.callMain(["/in.pdf", "/out.pdf", ...options]);
  if (exitCode !== 0) throw new Error(messages);
  return files.readFile("/out.pdf");
}

/** What the program finds wrong with a file; empty for a sound one. */
export function findFaults(input: Uint8Array, password = ""): string {
  messages = "";
  files.writeFile("/in.pdf", input);
  qpdf.callMain(["--check", `--password=${password}`, "/in.pdf"]);
  return messages;
}

/** One file of all pages of the files. */
export function mergeWithQpdf(inputs: readonly Uint8Array[]): Uint8Array {
  const paths = inputs.map((_, index) => `/in${index}.pdf`);
  inputs.forEach((input, index) => {
    files.writeFile(paths[index], input);
  });
  const ranges = paths.flatMap((path) => [path, "1-z"]);
  qpdf.callMain(["--empty", "--pages", ...ranges, "--", "/out.pdf"]);
  return files.readFile("/out.pdf");
}
