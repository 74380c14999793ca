import { loadPictures } from "./page-pictures.ts";

/** The page's title names the print job. */
const jobName = "Document";

let clear = () => {};

/** The phone's print service, which is the browser's own dialog. */
export const printing = {
  /** Gets a PDF that needs no password ready to be printed. The result opens the dialog. */
  async layoutPdf(file: Blob): Promise<() => void> {
    clear();
    return (navigator.pdfViewerEnabled && (await showDocument(file))) || showPictures(file);
  },
};

/** Shows the browser the document, to print it as it is. Undefined where the page isn't let do that. */
async function showDocument(file: Blob): Promise<(() => void) | undefined> {
  const address = URL.createObjectURL(new Blob([file], { type: "application/pdf" }));
  const frame = document.createElement("iframe");
  frame.style.cssText = "position: fixed; width: 0; height: 0; border: 0; visibility: hidden";
  frame.src = address;
  const loaded = new Promise((resolve) => frame.addEventListener("load", resolve));
  document.body.append(frame);
  await loaded;
  const print = prepare(frame, [address], () => frame.contentWindow!.print());
  try {
    // A browser that keeps its viewer apart fails at the mere look.
    void frame.contentWindow!.print;
    return print;
  } catch {
    clear();
  }
}

/** Lays out pictures of the pages, for browsers that can't show a PDF. */
async function showPictures(file: Blob): Promise<() => void> {
  const { sheets, addresses } = await loadPictures(file);
  // Beside the body, which isn't printed.
  document.documentElement.append(sheets);
  return prepare(sheets, addresses, () => print());
}

/** Gives the job its name. What is printed stays until the user is back from the dialog. */
function prepare(printed: Element, addresses: readonly string[], print: () => void): () => void {
  const { title } = document;
  const listening = new AbortController();
  clear = () => {
    clear = () => {};
    listening.abort();
    document.title = title;
    printed.remove();
    for (const address of addresses) URL.revokeObjectURL(address);
  };
  return () => {
    const options = { capture: true, signal: listening.signal };
    for (const event of ["pointerdown", "keydown"]) addEventListener(event, () => clear(), options);
    document.title = jobName;
    print();
  };
}
