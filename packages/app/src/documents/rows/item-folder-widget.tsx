import { memo, type ReactNode, useContext, useSyncExternalStore } from "react";
import { IconButton } from "../../elements/icon-button.tsx";
import { Icon } from "../../elements/icons/icon.tsx";
import { Spoken } from "../../elements/spoken.tsx";
import { ToastUtil } from "../../elements/toast.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { registry } from "../../state/holders.ts";
import type { FileModel } from "../store/file-model.ts";
import { baseName } from "../store/file-name.ts";
import { FileSystemManager } from "../store/file-system-manager.ts";
import { NamesakeCubit } from "../store/namesakes.ts";
import type { TabBarType } from "../store/tab-bar-type.ts";
import { FileIcon } from "./file-icon.tsx";
import { FileName } from "./file-name.tsx";
import styles from "./item-folder-widget.module.css";
import { RowTabIndex } from "./scroller.tsx";
import { convertDetails } from "./texts.ts";

interface ItemFolderWidgetProps {
  fileModel: FileModel;
  /** Without it, the row has no bookmark. */
  onTapBookmark: ((file: FileModel) => void) | undefined;
  /** Without it, the row has no three dots. */
  onTapMore?: (file: FileModel) => void;
  /** What a tap elsewhere on the row does. */
  onTap?: (file: FileModel) => void;
}

/** A document's row in the lists, with its bookmark. */
export const ItemFolderWidget = memo(function ItemFolderWidget({
  fileModel,
  onTapBookmark,
  onTapMore,
  onTap,
}: ItemFolderWidgetProps) {
  return (
    <Row
      path={fileModel.file.path}
      description={<Description fileModel={fileModel} />}
      isBookmark={fileModel.isBookmark}
      onTapBookmark={onTapBookmark && (() => onTapBookmark(fileModel))}
      onTapMore={onTapMore && (() => onTapMore(fileModel))}
      onTap={onTap && (() => onTap(fileModel))}
    />
  );
});

interface CheckBoxRowProps {
  fileModel: FileModel;
  isSelected: boolean;
  onTap: (file: FileModel) => void;
}

/** A document's row where documents are selected. */
export const CheckBoxRow = memo(function CheckBoxRow({
  fileModel,
  isSelected,
  onTap,
}: CheckBoxRowProps) {
  return (
    <SelectableRow isSelected={isSelected} onTap={() => onTap(fileModel)}>
      <Description fileModel={fileModel} />
    </SelectableRow>
  );
});

interface ChoiceRowProps {
  onTap: () => void;
  /** The description of a file. */
  children: ReactNode;
}

/** The row of a file where a tap goes on with it. */
export function ChoiceRow({ onTap, children }: ChoiceRowProps) {
  const tabIndex = useContext(RowTabIndex);
  return (
    <div className={styles.row} data-row>
      <button
        type="button"
        tabIndex={tabIndex}
        className={`${styles.main} ${styles.selectable}`}
        onClick={onTap}
      >
        {children}
        <Icon name="arrowRight" size={20} />
      </button>
    </div>
  );
}

interface SelectableRowProps extends ChoiceRowProps {
  isSelected: boolean;
}

export function SelectableRow({ isSelected, onTap, children }: SelectableRowProps) {
  const tabIndex = useContext(RowTabIndex);
  return (
    <div className={styles.row} data-row>
      {/* biome-ignore lint/a11y/useSemanticElements: a native check box can't hold the row */}
      <button
        type="button"
        role="checkbox"
        aria-checked={isSelected}
        tabIndex={tabIndex}
        className={`${styles.main} ${styles.selectable}`}
        onClick={onTap}
      >
        {children}
        <Icon name={isSelected ? "checkBoxOn" : "checkBoxOff"} />
      </button>
    </div>
  );
}

const sampleEndings = { all: ".pdf", pdf: ".pdf", word: ".doc", excel: ".xlsx", ppt: ".ppt" };

interface SampleRowProps {
  type: TabBarType;
  isBookmark?: boolean;
}

/** Shows a user without documents what one looks like here. */
export function SampleRow({ type, isBookmark = false }: SampleRowProps) {
  const tr = useL10n();
  const explain = () => ToastUtil.showMess(tr.thisSampleFile);
  const path = `${tr.sampleFile}${sampleEndings[type]}`;
  return (
    <Row
      path={path}
      description={
        <FileDescription
          type={type === "all" ? "pdf" : type}
          path={path}
          details={convertDetails(Date.now(), 403 * 1024)}
        />
      }
      isBookmark={isBookmark}
      onTapBookmark={explain}
      onTapMore={explain}
      onTap={explain}
    />
  );
}

interface RowProps {
  path: string;
  description: ReactNode;
  isBookmark: boolean;
  onTapBookmark: (() => void) | undefined;
  onTapMore?: (() => void) | undefined;
  onTap?: (() => void) | undefined;
}

function Row({ path, description, isBookmark, onTapBookmark, onTapMore, onTap }: RowProps) {
  const tr = useL10n();
  const tabIndex = useContext(RowTabIndex);
  return (
    <div className={styles.row} data-row>
      {onTap ? (
        <button type="button" className={styles.main} tabIndex={tabIndex} onClick={onTap}>
          {description}
        </button>
      ) : (
        <div className={styles.main}>{description}</div>
      )}
      {onTapBookmark && (
        <IconButton
          icon={isBookmark ? "bookmarkFill" : "bookmark"}
          className={isBookmark ? styles.marked : styles.unmarked}
          label={`${tr.bookmark}, ${baseName(path)}`}
          tabIndex={tabIndex}
          aria-pressed={isBookmark}
          onClick={onTapBookmark}
        />
      )}
      {onTapMore && (
        <IconButton
          icon="threeDot"
          className={styles.unmarked}
          label={`${tr.more}, ${baseName(path)}`}
          tabIndex={tabIndex}
          aria-haspopup="dialog"
          onClick={onTapMore}
        />
      )}
    </div>
  );
}

function Description({ fileModel }: { fileModel: FileModel }) {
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
  const folder = useSyncExternalStore(namesakes.listen, () => namesakes.tellingFolder(path));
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
