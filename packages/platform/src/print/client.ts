import { loadPictures } from "./page-pictures.ts";

/** The page's title names the print job. */
const jobName = "Document";

let clear = () => {};

/** The phone's print service, which is the browser's own dialog. */
export const printing = {
  /** Lets the user print a PDF that needs no password. */
  async layoutPdf(file: Blob): Promise<void> {
    clear();
    const isPrinted = navigator.pdfViewerEnabled && (await printDocument(file));
    if (!isPrinted) await printPictures(file);
  },
};

/** Has the browser print the document as it shows it. False where it doesn't let the page do that. */
async function printDocument(file: Blob): Promise<boolean> {
  const address = URL.createObjectURL(new Blob([file], { type: "application/pdf" }));
  const frame = document.createElement("iframe");
  frame.style.cssText = "position: fixed; width: 0; height: 0; border: 0; visibility: hidden";
  frame.src = address;
  const loaded = new Promise((resolve) => frame.addEventListener("load", resolve));
  document.body.append(frame);
  await loaded;
  prepare(frame, [address]);
  try {
    frame.contentWindow!.print();
    return true;
  } catch {
    clear();
    return false;
  }
}

/** Prints pictures of the pages, for browsers that can't show a PDF. */
async function printPictures(file: Blob): Promise<void> {
  const { sheets, addresses } = await loadPictures(file);
  // Beside the body, which isn't printed.
  document.documentElement.append(sheets);
  prepare(sheets, addresses);
  print();
}

/** Gives the job its name. What is printed stays until the user is back from the dialog. */
function prepare(printed: Element, addresses: readonly string[]): void {
  const { title } = document;
  const listening = new AbortController();
  document.title = jobName;
  clear = () => {
    clear = () => {};
    listening.abort();
    document.title = title;
    printed.remove();
    for (const address of addresses) URL.revokeObjectURL(address);
  };
  const options = { capture: true, signal: listening.signal };
  for (const event of ["pointerdown", "keydown"]) addEventListener(event, () => clear(), options);
}
