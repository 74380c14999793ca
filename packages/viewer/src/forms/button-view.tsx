/*
 * Shows one widget of a check box or radio field as a native input laid over the page. Whether it
 * is on comes from the field, and a press goes back to the field by the widget's index, so widgets
 * of one field stay in step through it.
 */
import type { PdfCheckBoxStyle } from "@paperlon/engine";
import { useSyncExternalStore } from "react";
import type { WidgetFacts } from "./field-facts.ts";
import { ownSize, styleField } from "./field-style.ts";
import type { FormWidget, PdfButtonFormField } from "./form-fields.ts";
import styles from "./form-layer.module.css";

/** The outlines of what buttons show while they are on. */
const outlines: Record<PdfCheckBoxStyle, string> = {
  check: "polygon(0 55%, 14% 40%, 38% 64%, 86% 12%, 100% 26%, 38% 92%)",
  circle: "circle()",
  cross:
    "polygon(12% 0, 50% 36%, 88% 0, 100% 12%, 64% 50%, 100% 88%, 88% 100%, 50% 64%, 12% 100%, 0 88%, 36% 50%, 0 12%)",
  diamond: "polygon(50% 0, 100% 50%, 50% 100%, 0 50%)",
  square: "none",
  star: "polygon(50% 0, 62% 37%, 100% 37%, 69% 60%, 81% 97%, 50% 74%, 19% 97%, 31% 60%, 0 37%, 38% 37%)",
};

interface ButtonViewProps {
  readonly field: PdfButtonFormField;
  readonly widget: FormWidget;
}

/** A check box or a radio button. */
export function ButtonView({ field, widget }: ButtonViewProps) {
  // The id ends in the field's and the widget's index. Cut at its last hyphen, "form-1-4-2" gives
  // the name "form-1-4", which groups the radio buttons of one field.
  const { facts, index, id } = widget;
  // A plain boolean, so a change to the field's other buttons doesn't render this one again.
  const isOn = useSyncExternalStore(field.subscribe, () => field.getValue()[index]);
  const { kind, label, values, signs, readOnly, required } = field.facts;
  const isRadio = kind === "radioButton";
  const place = isRadio ? styleCircle(facts) : styleField(facts);
  const style = { ...place, "--sign": outlines[signs[index]] };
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
      style={style}
      onChange={() => field.press(index)}
    />
  );
}

/** In the middle of the field's place, all of which takes taps. */
function styleCircle(facts: WidgetFacts) {
  const { width, height } = ownSize(facts);
  // A field of 30 by 20 gets a circle of 20, with 5 left on both sides and 0 above.
  const side = Math.min(width, height);
  return {
    ...styleField(facts, { width: side, height: side }),
    "--beside": `${(width - side) / 2}px`,
    "--above": `${(height - side) / 2}px`,
  };
}
