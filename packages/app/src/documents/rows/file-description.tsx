/*
 * Lays out what a document's row says: icon, name, details and, where there is one to tell, the
 * folder. `DocumentDescription` derives plain values from a `FileModel` and passes them to
 * `FileDescription`, which therefore also suits a caller with a path but no model.
 */
import { useSyncExternalStore } from "react";
import { Spoken } from "../../elements/spoken.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { registry } from "../../state/holders.ts";
import type { FileModel } from "../store/file-model.ts";
import { FileSystemManager } from "../store/file-system-manager.ts";
import { NamesakeCubit } from "../store/namesakes.ts";
import type { TabBarType } from "../store/tab-bar-type.ts";
import styles from "./file-description.module.css";
import { FileIcon } from "./file-icon.tsx";
import { FileName } from "./file-name.tsx";
import { convertDetails } from "./texts.ts";

export function DocumentDescription({ fileModel }: { fileModel: FileModel }) {
  const { file, isLock } = fileModel;
  return (
    <FileDescription
      type={FileSystemManager.getTypeFile(file.path)}
      isLocked={isLock}
      path={file.path}
      details={convertDetails(file.modified, file.size)}
    />
  );
}

interface FileDescriptionProps {
  type: TabBarType;
  isLocked?: boolean;
  path: string;
  details: string;
}

export function FileDescription({ type, isLocked = false, path, details }: FileDescriptionProps) {
  const tr = useL10n();
  const namesakes = registry.get(NamesakeCubit);
  // The row listens to the cubit itself, but React renders it anew only when the result for its
  // own path differs from the last one. `listen` is passed without its object, so it has to work
  // without `this`.
  const folder = useSyncExternalStore(namesakes.listen, () => namesakes.tellingFolder(path));
  // Each `bdi` keeps the writing direction of its text from reordering its neighbour. The icon is
  // hidden from screen readers, so the padlock is also given as spoken text.
  return (
    <>
      <FileIcon type={type} isLocked={isLocked} />
      <span className={styles.description}>
        <FileName path={path} />
        <span className={styles.details}>
          {folder && <bdi>{folder}</bdi>}
          <bdi>{details}</bdi>
        </span>
        {isLocked && <Spoken>{tr.password}</Spoken>}
      </span>
    </>
  );
}
