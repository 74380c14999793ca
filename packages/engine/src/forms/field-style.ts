import { readColor, toColor } from "../annotations/annotation-entries.ts";
import { PdfAnnotationBorder, type PdfBorderStyle } from "../annotations/pdf-annotation-border.ts";
import { latin1Bytes } from "../bytes.ts";
import type { PdfTextAlignment } from "../fonts/string-format.ts";
import { PdfColor } from "../graphics/pdf-color.ts";
import { PdfReader } from "../io/pdf-reader.ts";
import { onceForEach } from "../once-for-each.ts";
import { type IPdfPrimitive, type PdfDictionary, PdfName } from "../primitives/index.ts";
import { numberOf, readText } from "./field-entries.ts";

/** How a field looks in one place, whatever its value. */
export interface PdfFieldStyle {
  /** A font's name in the form's resources. */
  readonly fontName: string;
  /** In points; 0 for a size that fits. */
  readonly fontSize: number;
  readonly foreColor: PdfColor;
  readonly textAlignment: PdfTextAlignment;
  /** Undefined without a background. */
  readonly backColor: PdfColor | undefined;
  /** Undefined without a border. */
  readonly borderColor: PdfColor | undefined;
  readonly borderWidth: number;
  readonly borderStyle: PdfBorderStyle;
  /** Lengths of dashes and gaps in turn, in points. */
  readonly dashArray: readonly number[];
  /** How far the field is turned to the left, in degrees: a multiple of 90. */
  readonly rotation: number;
}

const alignments: readonly PdfTextAlignment[] = ["left", "center", "right"];

export function readFieldStyle(
  widget: PdfDictionary,
  form: PdfDictionary | undefined,
): PdfFieldStyle {
  const look = widget.getDictionary("MK");
  const border = new PdfAnnotationBorder(widget);
  const rotation = look?.getInt("R") ?? 0;
  const appearance = widget.getValue("DA") ?? form?.resolve("DA");
  return {
    ...(appearance ? readDefaultAppearance(appearance) : parseDefaultAppearance("")),
    textAlignment: alignments[numberOf(widget.getValue("Q") ?? form?.resolve("Q"))] ?? "left",
    backColor: look && readColor(look, "BG"),
    borderColor: look && readColor(look, "BC"),
    borderWidth: border.width,
    borderStyle: border.borderStyle,
    dashArray: border.dashArray,
    rotation: rotation % 90 === 0 ? ((rotation % 360) + 360) % 360 : 0,
  };
}

const componentCounts = { g: 1, rg: 3, k: 4 };

type TextStyle = Pick<PdfFieldStyle, "fontName" | "fontSize" | "foreColor">;

/** Most fields share that of their form. */
const readDefaultAppearance = onceForEach((source: IPdfPrimitive) =>
  parseDefaultAppearance(readText(source)),
);

/** Reads operators such as "/Helv 12 Tf 0 0 1 rg". */
function parseDefaultAppearance(text: string): TextStyle {
  const reader = new PdfReader(latin1Bytes(text));
  const style = { fontName: "Helv", fontSize: 0, foreColor: new PdfColor(0, 0, 0) };
  let operands: string[] = [];
  for (let token = reader.getNextToken(); token !== ""; token = reader.getNextToken()) {
    switch (token) {
      case "/":
        operands = [];
        break;
      case "Tf":
        style.fontName = PdfName.fromSource(operands.at(-2) ?? style.fontName).value;
        style.fontSize = Math.abs(Number(operands.at(-1))) || 0;
        operands = [];
        break;
      case "g":
      case "rg":
      case "k": {
        // What other operators took may still stand before the colour.
        const components = operands.slice(-componentCounts[token]);
        style.foreColor = toColor(components.map((part) => Number(part) || 0)) ?? style.foreColor;
        operands = [];
        break;
      }
      default:
        operands.push(token);
    }
  }
  return style;
}
