import { latin1Bytes } from "../bytes.ts";
import type { PdfTextAlignment } from "../fonts/string-format.ts";
import { PdfColor } from "../graphics/pdf-color.ts";
import { PdfReader } from "../io/pdf-reader.ts";
import { onceForEach } from "../once-for-each.ts";
import { type IPdfPrimitive, type PdfDictionary, PdfName, PdfNumber } from "../primitives/index.ts";
import { readText } from "./read-text.ts";

/** How the text of a field or an annotation looks. */
export interface TextStyle {
  /** A font's name in the form's resources. */
  readonly fontName: string;
  /** In points; 0 for a size that fits. */
  readonly fontSize: number;
  readonly foreColor: PdfColor;
  readonly textAlignment: PdfTextAlignment;
}

const alignments: readonly PdfTextAlignment[] = ["left", "center", "right"];

export function readTextStyle(
  dictionary: PdfDictionary,
  form: PdfDictionary | undefined,
): TextStyle {
  const appearance = dictionary.getValue("DA") ?? form?.resolve("DA");
  const alignment = dictionary.getValue("Q") ?? form?.resolve("Q");
  return {
    ...(appearance ? readDefaultAppearance(appearance) : parseDefaultAppearance("")),
    textAlignment: (alignment instanceof PdfNumber && alignments[alignment.intValue]) || "left",
  };
}

const componentCounts = { g: 1, rg: 3, k: 4 };

/** Most fields share that of their form. */
const readDefaultAppearance = onceForEach((source: IPdfPrimitive) =>
  parseDefaultAppearance(readText(source)),
);

/** Reads operators such as "/Helv 12 Tf 0 0 1 rg". */
function parseDefaultAppearance(text: string): Omit<TextStyle, "textAlignment"> {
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
        const color = PdfColor.fromComponents(components.map((part) => Number(part) || 0));
        style.foreColor = color ?? style.foreColor;
        operands = [];
        break;
      }
      default:
        operands.push(token);
    }
  }
  return style;
}
