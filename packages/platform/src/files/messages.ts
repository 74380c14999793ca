/** The phone's shared storage. Only the host knows which real folder plays it. */
export const storagePath = "/storage/emulated/0";
/** The public folder for what the application makes. The first write into it makes it. */
export const downloadPath = `${storagePath}/Download`;
/** What the phone's gallery shows. The first write into it makes it. */
export const picturesPath = `${storagePath}/Pictures`;
/** The application's own documents, which no scan of the storage finds. */
export const documentsPath = "/data/user/0/paperlon/files";
/** The application's temporary files. */
export const temporaryPath = "/data/user/0/paperlon/cache";
/** Copies of what other applications handed over. */
export const sharedPath = `${temporaryPath}/shared`;

/** A path that only the application itself uses. */
export type OwnPath = `${typeof documentsPath | typeof temporaryPath}/${string}`;

export interface FileInfo {
  path: string;
  size: number;
  /** In milliseconds since the epoch. */
  modified: number;
}

/** Comes with a file's bytes and tells its time, as `modified` does. */
export const modifiedHeader = "x-modified";

/** One line of the answer to a walk. */
export interface WalkBatch {
  files: FileInfo[];
  /** Folders whose files are unknown, as they could not be read. */
  unreadable: string[];
}

/** What can go wrong with a file, and the status with which the host says so. */
export const errorStatus = {
  denied: 403,
  missing: 404,
  exists: 409,
  changed: 412,
  full: 507,
  failed: 500,
} as const;

/** "unreachable": there was no answer, or its last lines never came. */
export type FileErrorCode = keyof typeof errorStatus | "unreachable";

export class FileError extends Error {
  override readonly name = "FileError";
  readonly code: FileErrorCode;

  constructor(code: FileErrorCode, options?: ErrorOptions) {
    super(`The host answered: ${code}`, options);
    this.code = code;
  }
}
