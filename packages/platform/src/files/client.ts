import { attempt, readLines, request } from "../session/request.ts";
import {
  downloadPath,
  FileError,
  type FileInfo,
  modifiedHeader,
  type OwnPath,
  sharedPath,
  type WalkBatch,
} from "./messages.ts";

export interface WalkOptions {
  /** Endings of the wanted files, such as ".pdf"; all files without it. */
  endings?: readonly string[];
  /** Hears of folders below the first whose files are unknown, as they could not be read. */
  onUnreadable?: (folder: string) => void;
}

/** What can be written to a file. */
export type FileData = Uint8Array | Blob;

/** The phone's files, for the page and its workers. Everything that fails throws a `FileError`. */
export const files = {
  /**
   * Lists the files below a folder, in batches while the host looks, some of them empty. `skip` holds
   * the paths of folders to leave out. Throws when the folder cannot be read, or not to the end.
   */
  async *walk(
    folder: string,
    skip: readonly string[],
    { endings = [], onUnreadable }: WalkOptions = {},
  ): AsyncGenerator<FileInfo[], void, undefined> {
    const query = new URLSearchParams({ path: folder });
    for (const path of skip) query.append("skip", path);
    for (const ending of endings) query.append("ending", ending);
    const { body } = await request("GET", `/files/walk?${query}`);
    for await (const line of readLines(body!)) {
      const batch: WalkBatch = JSON.parse(line);
      for (const unreadable of batch.unreadable) onUnreadable?.(unreadable);
      yield batch.files;
    }
  },

  /** Undefined where there is no file. */
  async stat(path: string): Promise<FileInfo | undefined> {
    const response = await request("GET", `/files/info?${new URLSearchParams({ path })}`);
    return response.status === 204 ? undefined : attempt(response.json());
  },

  async read(path: string): Promise<Uint8Array<ArrayBuffer>> {
    return readBytes(await request("GET", `/files?${new URLSearchParams({ path })}`));
  },

  /**
   * Reads a file that may be large: the browser keeps it apart from the page and its work. It has the
   * time that it had before it was read.
   */
  async readBlob(path: string): Promise<File> {
    const response = await request("GET", `/files?${new URLSearchParams({ path })}`);
    const lastModified = Number(response.headers.get(modifiedHeader));
    return new File([await attempt(response.blob())], "", { lastModified });
  },

  /** Reads a part, with positions as `slice` takes them. */
  async readRange(path: string, start: number, end?: number): Promise<Uint8Array<ArrayBuffer>> {
    const query = new URLSearchParams({ path, start: `${start}` });
    if (end !== undefined) query.set("end", `${end}`);
    return readBytes(await request("GET", `/files?${query}`));
  },

  /** Reads the last bytes of many files at once. A file that can't be read gives none. */
  async readEnds(paths: readonly string[], length: number): Promise<Uint8Array[]> {
    const body = JSON.stringify(paths);
    const data = await readBytes(await request("POST", `/files/ends?length=${length}`, { body }));
    const view = new DataView(data.buffer);
    let position = 0;
    return paths.map(() => {
      const start = position + 4;
      position = start + view.getUint32(position);
      return data.subarray(start, position);
    });
  },

  /**
   * Makes a new file. Where its name is taken, " (1)" or a later number comes behind it: the answer
   * tells the path that it has.
   */
  create(path: string, data: FileData): Promise<FileInfo> {
    return send("POST", `/files?${new URLSearchParams({ path })}`, data);
  },

  /**
   * Reads a file and puts in its place what `change` makes of it. Fails with "changed" when somebody
   * else has written to it meanwhile, and leaves their work.
   */
  async change(
    path: string,
    change: (data: Uint8Array<ArrayBuffer>) => FileData | Promise<FileData>,
  ): Promise<FileInfo> {
    // Before the file is read, so that no change in between goes unseen.
    const seen = await files.stat(path);
    if (!seen) throw new FileError("missing");
    return files.replace(seen, await change(await files.read(path)));
  },

  /**
   * Puts data in the place of a file, as `change` does. The `FileInfo` has to be from before the file was
   * read. What is made of a copy that another application handed over goes to the Download folder, where
   * people find it.
   * @param kept how many of the first bytes are those that the file has: they don't travel again
   */
  replace({ path, size, modified }: FileInfo, data: FileData, kept = 0): Promise<FileInfo> {
    if (path.startsWith(`${sharedPath}/`)) {
      return files.create(path.replace(sharedPath, downloadPath), data);
    }
    const numbers = { size: `${size}`, modified: `${modified}`, kept: `${kept}` };
    const query = new URLSearchParams({ path, ...numbers });
    return send("PUT", `/files?${query}`, kept > 0 ? data.slice(kept) : data);
  },

  /** Writes a file that only the application uses, whatever was there. */
  writeOwn(path: OwnPath, data: FileData): Promise<FileInfo> {
    return send("PUT", `/files/own?${new URLSearchParams({ path })}`, data);
  },

  /** Never replaces: fails with "exists" where the new name is taken. */
  async rename(path: string, to: string): Promise<FileInfo> {
    const response = await request("POST", `/files/name?${new URLSearchParams({ path, to })}`);
    return attempt(response.json());
  },

  async remove(path: string): Promise<void> {
    await request("DELETE", `/files?${new URLSearchParams({ path })}`);
  },
};

async function send(method: string, address: string, data: FileData): Promise<FileInfo> {
  const response = await request(method, address, { body: data as BodyInit });
  return attempt(response.json());
}

async function readBytes(response: Response): Promise<Uint8Array<ArrayBuffer>> {
  return new Uint8Array(await attempt(response.arrayBuffer()));
}
