/*
 * Lists a file's name, path, times and size in a bottom sheet. It draws at once with what the
 * caller knows, then asks the platform for the file's current state and draws again if there is an
 * answer.
 */
import { type FileInfo, files, openingTimes } from "@paperlon/platform";
import { useEffect, useState } from "react";
import { Heading } from "react-aria-components";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { BottomSheet } from "../../elements/bottom-sheet.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { FilePath } from "../rows/file-path.tsx";
import { convertByte, convertDateTime } from "../rows/texts.ts";
import { baseName } from "../store/file-name.ts";
import styles from "./file-details-bottom-sheet.module.css";
import headings from "./sheet-heading.module.css";

/** Shows where a file is, how large it is, and when it was used. */
export async function showFileDetailsBottomSheet(file: FileInfo): Promise<void> {
  await appRouter.show(() => <FileDetailsBottomSheet file={file} />);
}

function FileDetailsBottomSheet({ file }: { file: FileInfo }) {
  useScreenView("FileDetailsBottomSheet");
  const tr = useL10n();
  const { path, size, modified } = useCurrentFile(file);
  // The time of opening is kept apart from the file's own details and looked up by path. Without
  // one, a dash is shown.
  const opened = openingTimes.get(path);
  // Labels serve as keys below, so no two may be the same. The size is rounded down at each step:
  // 1,572,864 bytes become 1536 KB and then 1 MB.
  const rows = [
    [tr.fileName, baseName(path)],
    [tr.storagePath, <FilePath key="path" path={path} />],
    [tr.lastView, opened ? convertDateTime(opened) : "–"],
    [tr.lastModified, convertDateTime(modified)],
    [tr.size, convertByte(size)],
  ] as const;
  return (
    <BottomSheet>
      <Heading slot="title" className={headings.heading}>
        {tr.detail}
      </Heading>
      <dl className={styles.rows}>
        {rows.map(([label, value]) => (
          <div key={label}>
            <dt>{label}</dt>
            <dd>
              <bdi>{value}</bdi>
            </dd>
          </div>
        ))}
      </dl>
    </BottomSheet>
  );
}

/** The file as it is now, or as it was last seen. */
function useCurrentFile(file: FileInfo): FileInfo {
  // The argument only sets the first value. Later ones come from the effect.
  const [current, setCurrent] = useState(file);
  useEffect(() => {
    // An empty answer or a failure leaves the details as they were, so a file that has gone still
    // shows its last known ones.
    files.stat(file.path).then(
      (found) => found && setCurrent(found),
      () => undefined,
    );
  }, [file]);
  return current;
}
