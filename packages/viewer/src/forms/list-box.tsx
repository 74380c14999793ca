import { useContext, useSyncExternalStore } from "react";
import { ViewerContext } from "../viewer-context.ts";
import type { ChoiceViewProps } from "./choice-view.tsx";
import { styleField, textPadding } from "./field-style.ts";
import styles from "./form-layer.module.css";

/** Shows options from the first chosen one on. They are too small for fingers, so a tap opens them as a list. */
export function ListBox({ field, widget }: ChoiceViewProps) {
  const selected = useSyncExternalStore(field.subscribe, field.getValue);
  const viewer = useContext(ViewerContext);
  const { facts, id } = widget;
  const { label, readOnly, required, options } = field.facts;
  const fontSize = facts.look.fontSize || 12;
  const rows = Math.ceil(Math.max(facts.width, facts.height) / fontSize);
  const visibleRows = Math.floor(facts.height / (1.2 * fontSize));
  const first = Math.min(...selected);
  const start = first >= visibleRows && first < options.length ? first : 0;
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
      style={{ ...styleField(facts), fontSize, padding: textPadding(facts.look).line }}
      onClick={() => {
        viewer!.document!.form.openList = field;
      }}
    >
      <div className={styles.rows}>
        {options.slice(start, start + rows).map((text, index) => (
          <div
            key={index}
            className={`${styles.row} ${selected.includes(start + index) ? styles.chosen : ""}`}
          >
            {text || "\u00a0"}
          </div>
        ))}
      </div>
    </button>
  );
}
