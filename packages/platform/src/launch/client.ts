interface LaunchQueue {
  setConsumer(consumer: (launch: { files: readonly FileSystemFileHandle[] }) => void): void;
}

/** What the manifest puts into the address when the system opens a file with the application. */
const mark = "file";

/** The browser hands the file over at once, if it does so at all, in milliseconds. */
const patience = 3000;

/**
 * Takes what the system opened this window for: of several files the last one. There is none in a
 * window that was opened otherwise, or is loaded anew.
 */
export async function takeLaunchFile(): Promise<File | undefined> {
  const address = new URL(location.href);
  const { launchQueue } = globalThis as { launchQueue?: LaunchQueue };
  if (!launchQueue || !address.searchParams.has(mark)) return undefined;
  address.searchParams.delete(mark);
  history.replaceState(history.state, "", address);
  const handle = await new Promise<FileSystemFileHandle | undefined>((resolve) => {
    launchQueue.setConsumer(({ files }) => resolve(files.at(-1)));
    setTimeout(resolve, patience);
  });
  // It may have gone since.
  return handle?.getFile().catch(() => undefined);
}
