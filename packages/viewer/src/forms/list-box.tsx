/*
 * Draws a list box as a button with as many rows as fit, and leaves the choosing to a dialog. A
 * click puts the field and its widget into form.openList, which ListDialog follows. The rows
 * follow the field's value, so a new choice or an undo shows at once.
 */
import { useSyncExternalStore } from "react";
import type { ChoiceViewProps } from "./choice-view.tsx";
import { ownSize, styleField } from "./field-style.ts";
import { placeLines, textPadding } from "./field-text.ts";
import styles from "./form-layer.module.css";

/** Shows as many options as there is room for. They are too small for fingers, so a tap opens them as a list. */
export function ListBox({ field, widget, form }: ChoiceViewProps) {
  const selected = useSyncExternalStore(field.subscribe, field.getValue);
  const { facts, id } = widget;
  const { label, readOnly, required, options } = field.facts;
  const fontSize = facts.look.fontSize || 12;
  // With a height of 60 and a size of 12 this is floor(60 / 14.4) = 4. One row more is drawn
  // below, for the part that is left over.
  const room = Math.floor(ownSize(facts).height / (1.2 * fontSize));
  const [firstChosen = 0] = selected;
  // With room for 4, a first choice of 2 leaves the list at its top, while 6 makes it begin with
  // row 6.
  const start = firstChosen < room ? 0 : firstChosen;
  const { line, side } = textPadding(facts.look);
  const { lineHeight, fall } = placeLines(facts.look, fontSize);
  return (
    <button
      id={id}
      type="button"
      role="combobox"
      aria-haspopup="dialog"
      aria-expanded={false}
      aria-label={label}
      aria-required={required}
      disabled={readOnly}
      className={`${styles.field} ${styles.list}`}
      style={{ ...styleField(facts), fontSize, lineHeight, padding: line }}
      onClick={() => {
        form.openList = { field, widget };
      }}
    >
      <div className={styles.rows} style={{ top: fall }}>
        {options.slice(start, start + room + 1).map((text, index) => {
          // The index counts from the first row drawn, but the selection from the first option.
          const isChosen = selected.includes(start + index);
          return (
            <div
              key={index}
              // The value, for those who hear it, is what is chosen.
              aria-hidden={!isChosen}
              className={`${styles.row} ${isChosen ? styles.chosen : ""}`}
              style={{ paddingLeft: side - line }}
            >
              {text || "\u00a0"}
            </div>
          );
        })}
      </div>
    </button>
  );
}
