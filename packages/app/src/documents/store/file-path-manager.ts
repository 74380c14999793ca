import { downloadPath, type FileInfo, files, temporaryPath } from "@paperlon/platform";

/** Where files go that the application makes. */
export const FilePathManager = {
  /** Writes a file into the Download folder, in the place of one with that name. */
  saveBytesToDownloads(bytes: Uint8Array, fileName: string): Promise<FileInfo> {
    return files.write(`${downloadPath}/${fileName}`, bytes);
  },

  /** Copies a file there. */
  async saveFileToDownloads(path: string, fileName: string): Promise<FileInfo> {
    return FilePathManager.saveBytesToDownloads(await files.read(path), fileName);
  },

  isFileInAppCache: (path: string) => path.startsWith(`${temporaryPath}/`),
};
