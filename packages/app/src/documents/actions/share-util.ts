import { files } from "@paperlon/platform";
import { LoadingOverlay } from "../../elements/loading-overlay.tsx";
import { ToastUtil } from "../../elements/toast.tsx";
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

  /** Hands files to the browser's share sheet, or saves them where it doesn't take them. */
  share(read: () => Promise<File[]>): Promise<void> {
    return shareOnce(async () => {
      const shared = await read();
      await appRouter.rest();
      const text = appLink && L10n.tr.shareMessage(F.title, appLink);
      if (!(await offer({ files: shared, ...(text && { text }) }))) await downloadAll(shared);
    });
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

async function readFile(path: string): Promise<File> {
  const name = baseName(path);
  const type = getFileType(path) === "pdf" ? "application/pdf" : "";
  return new File([await files.readBlob(path)], name, { type });
}

/** False when the browser doesn't share this. */
async function offer(data: ShareData): Promise<boolean> {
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
