import type { PdfCheckBoxStyle, PdfPageRotateAngle } from "@paperlon/engine";
import type { Box } from "../layout/box.ts";

/** What the document's worker tells of its form fields, in plain records. */
export type FieldFacts = TextFacts | ButtonFacts | ChoiceFacts;

interface CommonFacts {
  /** The field's place among those of the form. */
  readonly index: number;
  /** What people are told of the field. */
  readonly label: string;
  readonly readOnly: boolean;
  readonly required: boolean;
  readonly widgets: readonly WidgetFacts[];
}

export interface TextFacts extends CommonFacts {
  readonly kind: "text";
  readonly text: string;
  /** 0 when there is no limit. */
  readonly maxLength: number;
  readonly isMultiline: boolean;
  readonly isPassword: boolean;
  /** Whether the text stands in `maxLength` cells. */
  readonly isComb: boolean;
}

export interface ButtonFacts extends CommonFacts {
  readonly kind: "checkBox" | "radioButton";
  /** What the field's value is while a button is on, one for each widget. */
  readonly values: readonly string[];
  /** What each shows while it is on. */
  readonly signs: readonly PdfCheckBoxStyle[];
  readonly states: readonly boolean[];
  /** Whether buttons of one value go together. */
  readonly inUnison: boolean;
}

export interface ChoiceFacts extends CommonFacts {
  readonly kind: "comboBox" | "listBox";
  readonly options: readonly string[];
  /** Positions among the options. */
  readonly selected: readonly number[];
  /** What a combo box shows that is none of its options. */
  readonly ownText: string;
  readonly multiSelect: boolean;
}

/** One of the places where a field shows. */
export interface WidgetFacts extends Box {
  readonly pageNumber: number;
  readonly pageRotation: PdfPageRotateAngle;
  /** The position in the page's list of annotations, from 0. */
  readonly place: number;
  readonly look: FieldLook;
}

/** Lengths are in points, colours and fonts as CSS has them. */
export interface FieldLook {
  readonly fontFamily: string;
  readonly isBold: boolean;
  readonly isItalic: boolean;
  /** How far a line reaches above and below its baseline in a saved file, in sizes of the font. */
  readonly ascent: number;
  readonly descent: number;
  /** 0 for a size that fits. */
  readonly fontSize: number;
  readonly color: string;
  readonly textAlign: "left" | "center" | "right";
  readonly backColor: string | undefined;
  readonly borderColor: string | undefined;
  readonly borderWidth: number;
  readonly borderStyle: "solid" | "dashed" | "beveled" | "inset" | "underline";
  /** How far the field is turned to the left, in degrees: a multiple of 90. */
  readonly rotation: number;
}

/** Another value for a field: a text, the button that is on, or the chosen options by their places; -1 for none. */
export interface FieldChange {
  readonly index: number;
  readonly value: string | number | readonly number[];
}
