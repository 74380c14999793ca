import { files } from "@paperlon/platform";
import { LoadingOverlay } from "../../elements/loading-overlay.tsx";
import { F } from "../../flavor.ts";
import { L10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { whileAway } from "../../placements/while-away.ts";
import { baseName } from "../store/file-name.ts";
import { getFileType } from "../store/file-system-type.ts";

/** Where others find the application, for builds that are published somewhere. */
const appLink: string | undefined = import.meta.env.VITE_APP_LINK;

/** The time from one download to the next: browsers drop those beyond ten in a second. */
const downloadInterval = 120;

let isSharing = false;

export const ShareUtil = {
  /** Shares documents, which are read when it is their turn. */
  shareFiles(paths: readonly string[]): Promise<void> {
    return ShareUtil.share(() => Promise.all(paths.map(readFile)));
  },

  /** Hands files to the browser's share sheet, or saves them where it doesn't take them. */
  async share(read: () => Promise<File[]>): Promise<void> {
    if (isSharing) return;
    isSharing = true;
    try {
      await whileAway(async () => {
        const shared = await read();
        await appRouter.rest();
        if (!(await offer(shared))) await downloadAll(shared);
      });
    } finally {
      isSharing = false;
    }
  },
};

async function readFile(path: string): Promise<File> {
  const name = baseName(path);
  const type = getFileType(path) === "pdf" ? "application/pdf" : "";
  return new File([await files.readBlob(path)], name, { type });
}

/** False when the browser doesn't share these files. */
async function offer(shared: File[]): Promise<boolean> {
  const data = {
    files: shared,
    ...(appLink && { text: L10n.tr.shareMessage(F.title, appLink) }),
  };
  if (!navigator.canShare?.(data)) return false;
  try {
    await navigator.share(data);
    return true;
  } catch (error) {
    // The user may close the sheet without choosing anybody.
    return error instanceof DOMException && error.name === "AbortError";
  }
}

async function downloadAll(shared: File[]): Promise<void> {
  // Many take a while.
  if (shared.length > 1) LoadingOverlay.show();
  try {
    for (const file of shared) {
      download(file);
      await new Promise((resolve) => setTimeout(resolve, downloadInterval));
    }
  } finally {
    if (shared.length > 1) LoadingOverlay.hide();
  }
}

function download(file: File): void {
  const address = URL.createObjectURL(file);
  const link = Object.assign(document.createElement("a"), { href: address, download: file.name });
  link.click();
  // The browser reads the file after the click.
  setTimeout(() => URL.revokeObjectURL(address), 60_000);
}
