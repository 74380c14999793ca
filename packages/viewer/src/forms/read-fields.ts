/*
 * Turns the form of a document into plain facts, from which the viewer makes its own fields. For
 * each field, readValue picks what its kind needs, then readWidget and readLook describe the
 * places where it shows. Positions matter throughout: a change finds its way back by the field's
 * index, and a widget is named by its place in the list.
 */
import {
  maxCells,
  PdfCheckBoxField,
  PdfComboBoxField,
  type PdfDocument,
  type PdfField,
  type PdfFieldItem,
  PdfListBoxField,
  PdfRadioButtonListField,
  PdfTextBoxField,
  switchButtons,
} from "@paperlon/engine";
import { toCssColor } from "../css-color.ts";
import { fontFamilies } from "../css-font.ts";
import type {
  ButtonFacts,
  ChoiceFacts,
  FieldFacts,
  FieldLook,
  TextFacts,
  WidgetFacts,
} from "./field-facts.ts";

/** Tells of the fields that people fill in, where a page shows them. */
export function readFields(document: PdfDocument): FieldFacts[] {
  // Counting the pages of a long document takes a while.
  if (document.form.fields.count === 0) return [];
  // Page numbers count from 1, which leaves 0 free for widgets that no page shows.
  const pageNumbers = new Map(Array.from(document.pages, (page, index) => [page, index + 1]));
  // The index counts the skipped fields too, because fillForm looks fields up in the same full
  // list.
  return Array.from(document.form.fields).flatMap((field, index) => {
    const value = readValue(field);
    if (!value) return [];
    const { readOnly, required, toolTip, name } = field;
    // Widgets that aren't shown stay in the list with page 0. Dropping them would shift the
    // positions of the others, which setValue uses to find the place of a change.
    const widgets = field.widgets.map((widget) => {
      // What nobody can change looks best as its file has it.
      const isLeft = !widget.isVisible || (readOnly && widget.isDrawn);
      const pageNumber = !isLeft && widget.page && pageNumbers.get(widget.page);
      return readWidget(widget, pageNumber || 0);
    });
    // The label falls back to the field's name when the tool tip is empty.
    return [{ ...value, index, label: toolTip || name, readOnly, required, widgets }];
  });
}

/**
 * What depends on the kind of a field; readFields adds the rest, which all kinds share.
 */
type Value<Facts> = Omit<Facts, "index" | "label" | "readOnly" | "required" | "widgets">;

/** Undefined for signatures, and for buttons that only trigger something. */
function readValue(
  field: PdfField,
): Value<TextFacts> | Value<ButtonFacts> | Value<ChoiceFacts> | undefined {
  if (field instanceof PdfTextBoxField) {
    // Cells need a maxLength from 2 to maxCells; with any other, the text shows as a plain line or
    // as paragraphs.
    return {
      kind: "text",
      text: field.text,
      maxLength: field.maxLength,
      isMultiline: field.multiline,
      isPassword: field.isPassword,
      isComb: field.insertSpaces && field.maxLength > 1 && field.maxLength <= maxCells,
    };
  }
  if (field instanceof PdfCheckBoxField) {
    // The three lists run parallel, with one entry for each item, so a button's position fits them
    // all.
    return {
      kind: "checkBox",
      values: field.items.map(({ value }) => value),
      signs: field.items.map(({ sign }) => sign),
      states: field.items.map(({ checked }) => checked),
      inUnison: true,
    };
  }
  if (field instanceof PdfRadioButtonListField) {
    const { selectedIndex, inUnison } = field;
    const values = field.items.map(({ value }) => value);
    // The field knows one index, the viewer a state for each button. The function that also
    // handles presses derives them, so buttons in unison follow the same rule from the start. An
    // index of -1 switches nothing on.
    const states = switchButtons(values, selectedIndex, selectedIndex >= 0, inUnison);
    const signs = field.items.map(({ sign }) => sign);
    return { kind: "radioButton", values, signs, states, inUnison };
  }
  if (field instanceof PdfComboBoxField) {
    const { selectedIndex, selectedValue } = field;
    const isOption = selectedIndex >= 0;
    // A combo box may hold a text that is none of its options. Its index is then negative, so the
    // selection stays empty and ownText carries the text.
    return {
      kind: "comboBox",
      options: field.itemTexts,
      selected: isOption ? [selectedIndex] : [],
      ownText: isOption ? "" : selectedValue,
      multiSelect: false,
    };
  }
  if (field instanceof PdfListBoxField) {
    return {
      kind: "listBox",
      options: field.itemTexts,
      selected: field.selectedIndexes,
      ownText: "",
      multiSelect: field.multiSelect,
    };
  }
  return undefined;
}

function readWidget(widget: PdfFieldItem, pageNumber: number): WidgetFacts {
  const { x, y, width, height } = widget.bounds;
  const place = widget.annotationIndex;
  // A widget without a page still needs a rotation, though its page number of 0 keeps it from
  // being shown.
  const pageRotation = widget.page?.rotation ?? "rotateAngle0";
  return { pageNumber, pageRotation, place, x, y, width, height, look: readLook(widget) };
}

function readLook({ style, fontLikeness }: PdfFieldItem): FieldLook {
  const { fontSize, textAlignment, borderWidth, borderStyle, rotation } = style;
  const { family, multiStyle, ascent, descent } = fontLikeness;
  // Justified text becomes left-aligned and dotted borders dashed; other alignments and border
  // styles pass through. Background and border colours are converted only if the style has them.
  return {
    fontFamily: fontFamilies[family],
    isBold: multiStyle.includes("bold"),
    isItalic: multiStyle.includes("italic"),
    ascent,
    descent,
    fontSize,
    color: toCssColor(style.foreColor),
    textAlign: textAlignment === "justify" ? "left" : textAlignment,
    backColor: style.backColor && toCssColor(style.backColor),
    borderColor: style.borderColor && toCssColor(style.borderColor),
    borderWidth,
    borderStyle: borderStyle === "dot" ? "dashed" : borderStyle,
    rotation,
  };
}
