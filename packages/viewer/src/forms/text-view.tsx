import { commonFontSizes, fillCells } from "@paperlon/engine";
import {
  type ChangeEvent,
  type CompositionEvent,
  type PointerEvent,
  useLayoutEffect,
  useRef,
  useState,
  useSyncExternalStore,
} from "react";
import { usePointerClaim } from "../viewer-context.ts";
import { styleField } from "./field-style.ts";
import { cellWidth, lineFontSize, placeLine, placeLines, textPadding } from "./field-text.ts";
import { findChange } from "./find-change.ts";
import type { FormWidget, PdfTextFormField } from "./form-fields.ts";
import styles from "./form-layer.module.css";

type TextElement = HTMLInputElement | HTMLTextAreaElement;

interface TextViewProps {
  readonly field: PdfTextFormField;
  readonly widget: FormWidget;
}

export function TextView(props: TextViewProps) {
  const { isMultiline, isComb } = props.field.facts;
  if (isMultiline) return <Paragraphs {...props} />;
  return isComb ? <Comb {...props} /> : <Line {...props} />;
}

/** What all kinds of text fields have in common. */
function useText({ field, widget }: TextViewProps) {
  const value = useSyncExternalStore(field.subscribe, field.getValue);
  const claim = usePointerClaim();
  const { label, readOnly, required, maxLength } = field.facts;
  const { id } = widget;
  /** What the element showed last, or was given by whoever types in it. */
  const shown = useRef(value);
  /** What an input method still works on. It may be longer than the field takes, until it is done. */
  const [composed, setComposed] = useState<string>();
  const change = (text: string, isComposing = false) => {
    field.setText(text, widget.index);
    shown.current = isComposing ? field.getValue() : text;
    setComposed(isComposing ? text : undefined);
  };
  useLayoutEffect(() => {
    const element = document.activeElement;
    const isOther = value !== shown.current;
    // The browser ends the work of an input method then, too.
    if (isOther) setComposed(undefined);
    // Undone or cut, a text has the caret behind its end, and people would go on there.
    if (isOther && element?.id === id) {
      const [, place] = findChange(shown.current, value);
      (element as TextElement).setSelectionRange(place, place);
    }
    shown.current = value;
  }, [id, value, composed]);
  const text = composed ?? value;
  return {
    id,
    value: text,
    readOnly,
    required,
    "aria-label": label,
    // Chromium cuts a longer text while the focus leaves it, and loses what is typed next.
    maxLength: maxLength > 0 ? Math.max(maxLength, text.length) : undefined,
    tabIndex: readOnly ? -1 : undefined,
    onChange: ({ target, nativeEvent }: ChangeEvent<TextElement>) =>
      change(target.value, (nativeEvent as InputEvent).isComposing),
    onCompositionEnd: ({ currentTarget }: CompositionEvent<TextElement>) =>
      change(currentTarget.value),
    onPointerDown: (event: PointerEvent) => {
      // It selects text, while a finger goes on moving the pages unless the text itself can be moved.
      const isMouse = event.pointerType === "mouse";
      if (isMouse || event.currentTarget.matches(`.${styles.long}:focus`)) claim(event, {});
    },
  };
}

function Line(props: TextViewProps) {
  const { facts } = props.widget;
  const { isPassword } = props.field.facts;
  const text = useText(props);
  const fontSize = lineFontSize(facts, isPassword ? "*".repeat(text.value.length) : text.value);
  return (
    <input
      {...text}
      type={isPassword ? "password" : "text"}
      // Browsers offer to keep what is in any other password field.
      autoComplete={isPassword ? "one-time-code" : undefined}
      className={styles.field}
      style={{ ...styleField(facts), ...placeLine(facts, fontSize) }}
    />
  );
}

/** Each character has a cell of its own. */
function Comb(props: TextViewProps) {
  const { facts } = props.widget;
  const text = useText(props);
  const { borderWidth, textAlign } = facts.look;
  const cells = fillCells(text.value, props.field.facts.maxLength, textAlign);
  const width = cellWidth(facts, cells.length);
  const isEmpty = text.value === "";
  const start = isEmpty ? 0 : cells.findIndex((cell) => cell !== "");
  // All letters of the font are as wide as its "0".
  const fontSize = lineFontSize(facts, "0", cells.length);
  const fontFamily = "monospace";
  return (
    <div
      className={`${styles.field} ${styles.comb}`}
      style={{ ...styleField(facts), fontFamily, fontSize }}
    >
      {/* Their edges lie in the middle of the lines, and places count from within the border. */}
      {cells.slice(1).map((_, index) => (
        <span
          key={index}
          className={styles.cell}
          style={{ left: (index + 1) * width - 1.5 * borderWidth, borderLeftWidth: borderWidth }}
        />
      ))}
      <input
        {...text}
        style={{
          ...placeLine({ ...facts, look: { ...facts.look, fontFamily } }, fontSize),
          left: -borderWidth,
          width: (cells.length + 1) * width,
          // The cells count from the left, whatever an application has its fields do.
          textAlign: "left",
          paddingRight: 0,
          paddingLeft: `calc(${start * width}px + (${width}px - 1ch) / 2)`,
          letterSpacing: `calc(${width}px - 1ch)`,
        }}
      />
    </div>
  );
}

/** The sizes that a text gets which has to fit, the largest first. */
const paragraphSizes = commonFontSizes.filter((size) => size <= 12).reverse();

function Paragraphs(props: TextViewProps) {
  const { facts } = props.widget;
  const { look } = facts;
  const text = useText(props);
  const { value } = text;
  const { side } = textPadding(look);
  const area = useRef<HTMLTextAreaElement>(null);
  useLayoutEffect(() => {
    const element = area.current!;
    const isTooLong = () => element.scrollHeight > element.clientHeight;
    for (const size of look.fontSize > 0 ? [look.fontSize] : paragraphSizes) {
      const { lineHeight, fall } = placeLines(look, size);
      element.style.fontSize = `${size}px`;
      element.style.lineHeight = `${lineHeight}`;
      element.style.paddingTop = `${Math.max(0, side + fall)}px`;
      if (!isTooLong()) break;
    }
    // Then a finger or a wheel scrolls the text in place of the pages.
    element.classList.toggle(styles.long, isTooLong());
  }, [look, side, value]);
  return (
    <textarea
      ref={area}
      {...text}
      className={styles.field}
      style={{
        ...styleField(facts),
        fontSize: undefined,
        paddingBottom: side,
        paddingLeft: side,
        paddingRight: side,
      }}
    />
  );
}
