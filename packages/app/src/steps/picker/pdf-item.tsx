import type { FileInfo } from "@paperlon/platform";
import { FileDescription } from "../../documents/rows/file-description.tsx";
import { convertByte, convertDate } from "../../documents/rows/texts.ts";

/** What the row of a PDF says of it where a tool works with several. */
export function PdfItem({ file, isLocked = false }: { file: FileInfo; isLocked?: boolean }) {
  const { path, size, modified } = file;
  const details = `${convertDate(modified)} •\u00a0${convertByte(size)}`;
  return <FileDescription type="pdf" isLocked={isLocked} path={path} details={details} />;
}
