import {
  downloadPath,
  type FileData,
  type FileInfo,
  files,
  picturesPath,
  temporaryPath,
} from "@paperlon/platform";

/** Where files go that the application makes. */
export const FilePathManager = {
  /** Writes a new file into the Download folder, under another name where that is taken. */
  saveBytesToDownloads(bytes: FileData, fileName: string): Promise<FileInfo> {
    return files.create(`${downloadPath}/${fileName}`, bytes);
  },

  /** Copies a file there. */
  async saveFileToDownloads(path: string, fileName: string): Promise<FileInfo> {
    return FilePathManager.saveBytesToDownloads(await files.readBlob(path), fileName);
  },

  /** Puts a picture into the phone's gallery, under another name where that is taken. */
  saveLocalImage(image: Blob, fileName: string): Promise<FileInfo> {
    return files.create(`${picturesPath}/${fileName}`, image);
  },

  isFileInAppCache: (path: string) => path.startsWith(`${temporaryPath}/`),
};
