import type { FileInfo } from "@paperlon/platform";

type Flags = { isSelect: boolean; isLock: boolean; isBookmark: boolean };

/** One document on disk, as it was when last looked at. Its path is what identifies it. */
export class FileModel {
  readonly id: string;
  readonly file: FileInfo;
  readonly isSelect: boolean;
  /** The file is a PDF that needs a password. */
  readonly isLock: boolean;
  readonly isBookmark: boolean;

  constructor({ id, file, ...flags }: { id: string; file: FileInfo } & Partial<Flags>) {
    this.id = id;
    this.file = file;
    this.isSelect = flags.isSelect ?? false;
    this.isLock = flags.isLock ?? false;
    this.isBookmark = flags.isBookmark ?? false;
  }

  copyWith(changes: Partial<{ file: FileInfo } & Flags>): FileModel {
    return new FileModel({ ...this, ...changes });
  }

  equals(other: FileModel): boolean {
    return (
      this.id === other.id &&
      this.file === other.file &&
      this.isSelect === other.isSelect &&
      this.isLock === other.isLock &&
      this.isBookmark === other.isBookmark
    );
  }

  toJSON(): { id: string; file: string } & Flags {
    const { id, file, isSelect, isLock, isBookmark } = this;
    return { id, file: file.path, isSelect, isLock, isBookmark };
  }
}

/** Whether two looks at a path saw the same file there, unchanged. */
export function isSameFile(one: FileInfo, other: FileInfo): boolean {
  return one.size === other.size && one.modified === other.modified;
}
