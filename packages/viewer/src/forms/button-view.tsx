import { useSyncExternalStore } from "react";
import type { WidgetFacts } from "./field-facts.ts";
import { ownSize, styleField } from "./field-style.ts";
import type { FormWidget, PdfButtonFormField } from "./form-fields.ts";
import styles from "./form-layer.module.css";

interface ButtonViewProps {
  readonly field: PdfButtonFormField;
  readonly widget: FormWidget;
}

/** A check box or a radio button. */
export function ButtonView({ field, widget }: ButtonViewProps) {
  const { facts, index, id } = widget;
  const isOn = useSyncExternalStore(field.subscribe, () => field.getValue()[index]);
  const { kind, label, values, readOnly, required } = field.facts;
  const isRadio = kind === "radioButton";
  return (
    <input
      id={id}
      type={isRadio ? "radio" : "checkbox"}
      name={isRadio ? id.slice(0, id.lastIndexOf("-")) : undefined}
      checked={isOn}
      disabled={readOnly}
      required={required}
      aria-label={values.length > 1 ? `${label}: ${values[index]}` : label}
      className={`${styles.field} ${isRadio ? styles.radio : styles.check} ${isOn ? styles.on : ""}`}
      style={isRadio ? styleCircle(facts) : styleField(facts)}
      onChange={() => field.press(index)}
    />
  );
}

/** In the middle of the field's place, all of which takes taps. */
function styleCircle(facts: WidgetFacts) {
  const { width, height } = ownSize(facts);
  const side = Math.min(width, height);
  return {
    ...styleField(facts, { width: side, height: side }),
    "--beside": `${(width - side) / 2}px`,
    "--above": `${(height - side) / 2}px`,
  };
}
