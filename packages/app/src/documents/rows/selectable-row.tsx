/*
 * Draws rows that are one single button from edge to edge, either to tick a document or to go on
 * with a file. The row with a check box wraps the general selectable one and adds a document's
 * description. None of them keeps state: a tap only calls `onTap`, and the tick changes once the
 * parent passes another `isSelected`.
 */
import { memo, type ReactNode, useContext } from "react";
import { Icon } from "../../elements/icons/icon.tsx";
import type { FileModel } from "../store/file-model.ts";
import { DocumentDescription } from "./file-description.tsx";
import styles from "./row.module.css";
import { RowTabIndex } from "./scroller.tsx";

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
  // The model is handed back to `onTap`, so a parent can share one handler among all rows, which
  // also lets `memo` skip those that haven't changed.
  return (
    <SelectableRow isSelected={isSelected} onTap={() => onTap(fileModel)}>
      <DocumentDescription fileModel={fileModel} />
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

/**
 * It takes over `onTap` and `children`, so a change to the props of a choice reaches this row too.
 */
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
