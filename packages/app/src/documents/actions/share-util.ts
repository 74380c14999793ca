import { files } from "@paperlon/platform";
import { countSteps } from "../../elements/count-steps.tsx";
import { DialogWidget } from "../../elements/dialog-widget.tsx";
import { ToastUtil } from "../../elements/toast.tsx";
import { F } from "../../flavor.ts";
import { L10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { whileAway } from "../../placements/while-away.ts";
import { baseName } from "../store/file-name.ts";
import { getFileType } from "../store/file-system-type.ts";
import { inLanes } from "../store/in-lanes.ts";

/** Where others find the application, for builds that are published somewhere. */
const appLink: string | undefined = import.meta.env.VITE_APP_LINK;

/**
 * How long a single document is read without the dialog that keeps the user from the next one, in
 * milliseconds. To open and close that takes longer than to share a quick one.
 */
const patience = 300;

/** The time from one download to the next: browsers drop those beyond ten in a second. */
const downloadInterval = 120;

let isSharing = false;

export const ShareUtil = {
  /** Shares documents, which are read when it is their turn. `onUnread` hears which can't be read. */
  shareFiles(paths: readonly string[], onUnread: (path: string) => void): Promise<boolean> {
    const read = (path: string) =>
      readFile(path).catch((error) => {
        onUnread(path);
        throw error;
      });
    return ShareUtil.share(paths.map((path) => () => read(path)));
  },

  /** False in builds that are published nowhere. */
  canShareApp: appLink !== undefined,

  /** Tells others where to find the application. */
  shareApp(): Promise<void> {
    return shareOnce(async () => {
      const data = { text: appLink! };
      if (await offer(data)) return;
      await navigator.clipboard.writeText(data.text);
      ToastUtil.showMess(L10n.tr.linkCopied);
    });
  },

  /**
   * Hands files to the browser's share sheet, or saves them where it doesn't take them. True unless the user
   * gives up.
   */
  async share(readers: readonly (() => Promise<File>)[]): Promise<boolean> {
    let isShared = false;
    await shareOnce(async () => {
      const shared = await readAll(readers);
      if (!shared) return;
      await appRouter.rest();
      const text = appLink && L10n.tr.shareMessage(F.title, appLink);
      const answer = await offer({ files: [...shared], ...(text && { text }) });
      isShared = answer ? answer !== "closed" : await downloadAll(shared);
    });
    return isShared;
  },
};

/** Who is impatient taps twice. */
async function shareOnce(share: () => Promise<void>): Promise<void> {
  if (isSharing) return;
  isSharing = true;
  try {
    await whileAway(share);
  } finally {
    isSharing = false;
  }
}

/** Nothing when the user gives up. */
async function readAll(
  readers: readonly (() => Promise<File>)[],
): Promise<readonly File[] | undefined> {
  if (readers.length !== 1) return countFiles(readers);
  const reading = readers[0]();
  const late = new Promise<void>((resolve) => setTimeout(resolve, patience));
  const file = await Promise.race([reading, late]);
  return file ? [file] : countFiles([() => reading]);
}

function countFiles(
  readers: readonly (() => Promise<File>)[],
): Promise<readonly File[] | undefined> {
  return countSteps(readers.length, ({ signal, onProgress }) => {
    let done = 0;
    const givenUp = new Promise<never>((_, reject) => {
      signal.addEventListener("abort", () => reject(signal.reason));
    });
    const readOne = async (read: () => Promise<File>) => {
      // Something else can be shared at once.
      const file = await Promise.race([read(), givenUp]);
      onProgress(++done);
      return file;
    };
    return inLanes(readers, readOne);
  });
}

async function readFile(path: string): Promise<File> {
  const name = baseName(path);
  const type = getFileType(path) === "pdf" ? "application/pdf" : "";
  return new File([await files.readBlob(path)], name, { type });
}

/** A tap lets a page open the sheet for some seconds only, and large documents may take longer. */
async function askForTap({ files = [] }: ShareData): Promise<boolean> {
  const { share } = L10n.tr;
  const fileName = files.length === 1 ? files[0].name : undefined;
  const isTapped = await DialogWidget.show(share, { title: share, fileName });
  await appRouter.rest();
  return isTapped;
}

/** False when the browser doesn't share this, "closed" when the user closes its sheet without choosing anybody. */
async function offer(data: ShareData): Promise<boolean | "closed"> {
  if (!navigator.canShare?.(data)) return false;
  if (!navigator.userActivation.isActive && !(await askForTap(data))) return "closed";
  try {
    await navigator.share(data);
    return true;
  } catch (error) {
    return error instanceof DOMException && error.name === "AbortError" && "closed";
  }
}

/** False when the user gives up. */
async function downloadAll(shared: readonly File[]): Promise<boolean> {
  if (shared.length === 1) {
    download(shared[0]);
    return true;
  }
  const isDone = await countSteps(shared.length, async ({ signal, onProgress }) => {
    for (const [index, file] of shared.entries()) {
      signal.throwIfAborted();
      download(file);
      onProgress(index + 1);
      await new Promise((resolve) => setTimeout(resolve, downloadInterval));
    }
    return true;
  });
  return isDone ?? false;
}

function download(file: File): void {
  const address = URL.createObjectURL(file);
  const link = Object.assign(document.createElement("a"), { href: address, download: file.name });
  link.click();
  // The browser reads the file after the click.
  setTimeout(() => URL.revokeObjectURL(address), 60_000);
}
