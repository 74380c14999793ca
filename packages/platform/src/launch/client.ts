interface LaunchQueue {
  setConsumer(consumer: (launch: { files: readonly FileSystemFileHandle[] }) => void): void;
}

/** The browser hands the file over at once, if it does so at all, in milliseconds. */
const patience = 3000;

/**
 * Takes what the system opened this window for: of several files the last one, which may have gone
 * since. There is none in a window that was opened otherwise, or is loaded anew.
 */
export async function takeLaunchFile(): Promise<FileSystemFileHandle | undefined> {
  const { launchQueue } = globalThis as { launchQueue?: LaunchQueue };
  if (takeMark("file") === null || !launchQueue) return undefined;
  return new Promise((resolve) => {
    launchQueue.setConsumer(({ files }) => resolve(files.at(-1)));
    setTimeout(resolve, patience);
  });
}

/** Takes the name of the shortcut that this window was opened with, if it was. */
export function takeShortcut(): string | undefined {
  return takeMark("shortcut") ?? undefined;
}

/** Reads what the manifest put into the address, and takes it off: a page that is loaded anew has none. */
function takeMark(name: string): string | null {
  const address = new URL(location.href);
  const value = address.searchParams.get(name);
  if (value === null) return null;
  address.searchParams.delete(name);
  history.replaceState(history.state, "", address);
  return value;
}
