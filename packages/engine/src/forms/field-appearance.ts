import { readColor } from "../annotations/annotation-entries.ts";
import type { PdfTextAlignment } from "../fonts/string-format.ts";
import { PdfRectangle } from "../geometry.ts";
import { PdfSolidBrush } from "../graphics/pdf-brush.ts";
import type { PdfGraphics } from "../graphics/pdf-graphics.ts";
import { PdfPen } from "../graphics/pdf-pen.ts";
import { PdfTemplate } from "../graphics/pdf-template.ts";
import { PdfReader } from "../io/pdf-reader.ts";
import { PdfDictionary, PdfName, type PdfStream, StreamFacts } from "../primitives/index.ts";
import { createFieldFont, drawablePart, parseDefaultAppearance } from "./field-text-style.ts";
import {
  drawButtonSign,
  drawOptions,
  drawText,
  FieldFlags,
  type FieldPainting,
  numberOf,
  textOf,
} from "./field-value.ts";

const alignments: readonly PdfTextAlignment[] = ["left", "center", "right"];

/**
 * Draws a field from its value if it has no appearance, or if its form says that the present ones are out of date. It
 * leaves buttons that only trigger something and signatures alone.
 */
export function createFieldAppearance(
  field: PdfDictionary,
  bounds: PdfRectangle,
  form: PdfDictionary | undefined,
  present: PdfStream | undefined,
): PdfStream | undefined {
  const isOutdated = form?.getBoolean("NeedAppearances") === true;
  if (!isOutdated && field.getDictionary("AP")?.getDictionary("N")) return undefined;
  const flags = numberOf(field.getValue("Ff"));
  const drawValue = chooseDrawing(field, flags, present);
  if (!drawValue) return undefined;

  const look = field.getDictionary("MK") ?? new PdfDictionary();
  const turn = look.getInt("R");
  const isOnSide = turn % 180 !== 0;
  const width = isOnSide ? bounds.height : bounds.width;
  const height = isOnSide ? bounds.width : bounds.height;
  const template = new PdfTemplate(width, height);
  if (turn !== 0) template.element.setArray("Matrix", turnMatrix(turn));
  const graphics = template.graphics!;
  const border = Math.max(0, field.getDictionary("BS")?.getNumber("W") ?? 1);
  drawBox(graphics, look, border, (flags & FieldFlags.radio) !== 0);

  const style = parseDefaultAppearance(textOf(field.getValue("DA") ?? form?.get("DA")));
  const fonts = form?.getDictionary("DR")?.getDictionary("Font");
  drawValue({
    field,
    flags,
    graphics,
    area: new PdfRectangle(border, border, width - 2 * border, height - 2 * border),
    brush: new PdfSolidBrush(style.color),
    alignment: alignments[numberOf(field.getValue("Q") ?? form?.resolve("Q"))] ?? "left",
    fontSize: style.size,
    createFont: (size) => createFieldFont(style.fontName, size, fonts),
  });
  return template.element;
}

function chooseDrawing(
  field: PdfDictionary,
  flags: number,
  present: PdfStream | undefined,
): ((painting: FieldPainting) => void) | undefined {
  const type = field.getValue("FT");
  const kind = type instanceof PdfName ? type.value : undefined;
  // The states of a button never go out of date.
  if (kind === "Btn") return present || flags & FieldFlags.pushButton ? undefined : drawButtonSign;
  if (kind !== "Tx" && kind !== "Ch") return undefined;
  // Letters that the fonts at hand lack are better shown as they were than not at all.
  const text = textOf(field.getValue("V"));
  if (present && drawablePart(text) !== text && textPresence.of(present)) return undefined;
  return kind === "Ch" && !(flags & FieldFlags.combo) ? drawOptions : drawText;
}

/** Whether a form shows any text. */
const textPresence = new StreamFacts((form) => {
  const reader = new PdfReader(form.getDecompressedData());
  return reader.searchForward("Tj") >= 0 || reader.searchForward("TJ") >= 0;
});

/** Turns to the left by quarters; where the result lies does not matter. */
function turnMatrix(angle: number): number[] {
  const cos = Math.round(Math.cos((angle * Math.PI) / 180));
  const sin = Math.round(Math.sin((angle * Math.PI) / 180));
  return [cos, sin, -sin, cos, 0, 0];
}

function drawBox(
  graphics: PdfGraphics,
  look: PdfDictionary,
  border: number,
  isRound: boolean,
): void {
  const background = readColor(look, "BG");
  const color = readColor(look, "BC");
  const pen = color && border > 0 ? new PdfPen(color, { width: border }) : undefined;
  if (!background && !pen) return;
  const inset = pen ? border / 2 : 0;
  const { width, height } = graphics.clientSize;
  const box = new PdfRectangle(inset, inset, width - 2 * inset, height - 2 * inset);
  const tools = { pen, brush: background && new PdfSolidBrush(background) };
  if (isRound) graphics.drawEllipse(box, tools);
  else graphics.drawRectangle(box, tools);
}
