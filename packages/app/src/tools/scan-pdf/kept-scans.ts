import { files, type OwnPath, Queue, TaskRunner, temporaryPath } from "@paperlon/platform";
import { storeLeftFile } from "../../documents/actions/kept-documents.ts";
import { forEachLeftFile } from "../../documents/store/left-files.ts";
import { L10n } from "../../l10n/l10n.ts";
import type { PickedImage } from "../image-to-pdf/image-picker-cubit.ts";
import type { toolTasks } from "../tasks.ts";

const lockName = "paperlon-scans";
const pathStart = `${temporaryPath}/scan_` as const;

const tasks = new TaskRunner<typeof toolTasks>();
/** What was discarded must not come back with the photo before. */
const changes = new Queue();

/** Where a new scan lies until somebody has stored it. */
export function createScanPath(): OwnPath {
  return `${pathStart}${crypto.randomUUID()}.pdf`;
}

/** Has a scan of these photos there, or none without any. */
export function keepScan(path: OwnPath, photos: readonly PickedImage[]): Promise<void> {
  return changes.run(async () => {
    const images = photos.map(({ file }) => file);
    if (images.length > 0) await files.writeOwn(path, await tasks.run("makeScan", images));
    else await files.remove(path);
  });
}

/** Makes a scan and does something with it. When its page is gone, that has ended too. */
export async function workOnScan(work: () => Promise<void>): Promise<void> {
  await navigator.locks.request(lockName, { mode: "shared" }, work);
}

/** Stores the scans whose page was gone before they had a name. */
export function storeLeftScans(): Promise<void> {
  return forEachLeftFile(lockName, pathStart, ({ path, modified }) =>
    storeLeftFile(path, `${L10n.tr.scanPDF}${modified}.pdf`),
  );
}
