/*
 * Draws a row with a main part and, beside it, an optional bookmark button and an optional
 * three-dot button. The row of a real document and the sample row both hand their content to the
 * same private component, which knows of a file only its path, for the labels. A handler that is
 * left out takes its control away, so callers shape a row by what they pass. The element marked
 * `data-row` is what `guardRows` looks for when it compares the places of rows, and the buttons
 * get their `tabIndex` from the context of the surrounding `Scroller`.
 */
import { memo, type ReactNode, useContext } from "react";
import { IconButton } from "../../elements/icon-button.tsx";
import { ToastUtil } from "../../elements/toast.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import type { FileModel } from "../store/file-model.ts";
import { baseName } from "../store/file-name.ts";
import type { TabBarType } from "../store/tab-bar-type.ts";
import { DocumentDescription, FileDescription } from "./file-description.tsx";
import styles from "./row.module.css";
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
  // These closures are new at each rendering, but `memo` compares the props above them. A row is
  // therefore skipped as long as its caller passes the same model and the same handlers; a handler
  // written inline by the caller would undo that.
  return (
    <Row
      path={fileModel.file.path}
      description={<DocumentDescription fileModel={fileModel} />}
      isBookmark={fileModel.isBookmark}
      onTapBookmark={onTapBookmark && (() => onTapBookmark(fileModel))}
      onTapMore={onTapMore && (() => onTapMore(fileModel))}
      onTap={onTap && (() => onTap(fileModel))}
    />
  );
});

/**
 * There is one ending for each tab. `all` is no kind of file, so it borrows the ending of a PDF,
 * just as the description below takes "pdf" for it.
 */
const sampleEndings = { all: ".pdf", pdf: ".pdf", word: ".doc", excel: ".xlsx", ppt: ".ppt" };

interface SampleRowProps {
  type: TabBarType;
  isBookmark?: boolean;
}

/** Shows a user without documents what one looks like here. */
export function SampleRow({ type, isBookmark = false }: SampleRowProps) {
  const tr = useL10n();
  // No file stands behind the sample, so each of its controls gives the same message.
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

/**
 * Without `onTap` the main part is a plain `div`, which takes no focus and has no press of its
 * own.
 */
function Row({ path, description, isBookmark, onTapBookmark, onTapMore, onTap }: RowProps) {
  const tr = useL10n();
  // This is -1 within a `Scroller`, where the arrow keys move between rows, and 0 elsewhere, such
  // as in a bottom sheet, where Tab reaches each button.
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
