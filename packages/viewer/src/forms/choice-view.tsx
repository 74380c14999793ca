/*
 * Shows a choice field as a list box or, for a combo box, as a native select whose values are
 * positions among the options. A choice goes to the field, whose notice then renders the select
 * anew.
 */
import { useSyncExternalStore } from "react";
import type { DocumentForm } from "./document-form.ts";
import { styleField } from "./field-style.ts";
import { lineFontSize, placeLine } from "./field-text.ts";
import type { FormWidget, PdfChoiceFormField } from "./form-fields.ts";
import styles from "./form-layer.module.css";
import { ListBox } from "./list-box.tsx";

export interface ChoiceViewProps {
  readonly field: PdfChoiceFormField;
  readonly widget: FormWidget;
  readonly form: DocumentForm;
}

export function ChoiceView(props: ChoiceViewProps) {
  return props.field.facts.kind === "comboBox" ? <ComboBox {...props} /> : <ListBox {...props} />;
}

function ComboBox({ field, widget }: ChoiceViewProps) {
  // With nothing selected this is -1, the value of the hidden option that shows the field's own
  // text.
  const [selected = -1] = useSyncExternalStore(field.subscribe, field.getValue);
  const { facts, id } = widget;
  const { label, readOnly, required, options, ownText } = field.facts;
  // No option stands at -1, so the size is then fitted to the own text. An option that is an empty
  // string still counts as chosen.
  const fontSize = lineFontSize(facts, options[selected] ?? ownText);
  return (
    <select
      id={id}
      value={selected}
      disabled={readOnly}
      required={required}
      aria-label={label}
      className={`${styles.field} ${styles.combo}`}
      style={{ ...styleField(facts), ...placeLine(facts, fontSize, true) }}
      onChange={({ target }) => field.select([Number(target.value)], widget.index)}
    >
      <option value={-1} hidden>
        {selected < 0 ? ownText : ""}
      </option>
      {options.map((text, index) => (
        <option key={index} value={index}>
          {text}
        </option>
      ))}
    </select>
  );
}
