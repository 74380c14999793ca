/*
 * Builds a one-page payslip from the date of payment and fixed figures. The earnings are added up
 * first, because each deduction is a percentage of that gross pay, and the net pay in the panel is
 * what the deductions leave of it. Both lists then go through the same table drawing, which adds
 * up its rows again for the last line. Everything stands at fixed coordinates, with y growing
 * downwards, and the inner functions draw on the single page that the outer one has added.
 */
import {
  type PdfColor,
  PdfDocument,
  PdfPen,
  PdfPoint,
  PdfRectangle,
  PdfSolidBrush,
} from "@paperlon/engine";
import { formatDate, formatMonth, rgb, textStyle, writeLine } from "./text.ts";

const ink = rgb(0x1d2b2a);
const soft = rgb(0x6b7a78);
const accent = rgb(0x17594f);
const faint = rgb(0xd5dedc);

const name = textStyle("helvetica", 15, accent, { style: "bold" });
const title = textStyle("helvetica", 26, ink, { style: "bold" });
const heading = textStyle("helvetica", 11, accent, { style: "bold" });
const label = textStyle("helvetica", 8.5, soft);
const text = textStyle("helvetica", 10, ink);
const strong = textStyle("helvetica", 10, ink, { style: "bold" });
const onAccent = textStyle("helvetica", 12, rgb(0xffffff));
const onAccentSmall = textStyle("helvetica", 8.5, rgb(0xc4dbd6));
const netPay = textStyle("helvetica", 24, rgb(0xffffff), { style: "bold" });

const [left, right] = [56, 539];
/**
 * Right edges of the two middle number columns. The amounts end at the right margin.
 */
const [quantityEnd, rateEnd] = [336, 438];

interface Row {
  readonly name: string;
  /**
   * Already formatted, for display alone. Only the amount is a number, since only it is added up.
   */
  readonly quantity?: string;
  readonly rate?: string;
  readonly amount: number;
}

export function makePayslip(paid: Date): PdfDocument {
  const earnings: Row[] = [
    { name: "Basic pay", quantity: "160", rate: "19.80", amount: 160 * 19.8 },
    { name: "Overtime", quantity: "6", rate: "29.70", amount: 6 * 29.7 },
    { name: "Travel allowance", amount: 65 },
  ];
  const gross = sum(earnings);
  // The percentage is a plain number, so gross times percent is already in cents: 3411.20 at 14.5
  // gives 49462.4, rounded to 49462, which is 494.62. Rounding each row to cents makes the printed
  // amounts add up to the printed total.
  const share = (name: string, percent: number): Row => ({
    name,
    quantity: formatMoney(gross),
    rate: `${percent.toFixed(1)} %`,
    amount: Math.round(gross * percent) / 100,
  });
  const deductions = [
    share("Income tax", 14.5),
    share("Social insurance", 8.2),
    share("Pension plan", 5),
  ];

  const document = new PdfDocument();
  document.pageSettings.setMargins(0);
  const { graphics } = document.pages.add();

  writeLine(graphics, "Kestrel Lane Joinery", name, left, 74);
  writeLine(graphics, "8 Kestrel Lane, Port Aldern", label, right, 74, "right");
  writeLine(graphics, `Payslip for ${formatMonth(paid)}`, title, left, 136);

  const facts = [
    ["Employee", "Nora Whitlow"],
    ["Staff number", "0417"],
    ["Position", "Furniture maker"],
    ["Paid on", formatDate(paid)],
  ];
  facts.forEach(([what, value], index) => {
    // Four columns 124 apart begin at 56, 180, 304 and 428.
    const x = left + index * 124;
    writeLine(graphics, what, label, x, 172);
    writeLine(graphics, value, strong, x, 187);
  });

  const panel = new PdfRectangle(left, 216, right - left, 72);
  graphics.drawRectangle(panel, { brush: new PdfSolidBrush(accent) });
  writeLine(graphics, "Net pay", onAccent, left + 20, 249);
  writeLine(graphics, "to your account ending in 2096", onAccentSmall, left + 20, 265);
  // 3411.20 less 494.62, 279.72 and 170.56 leaves 2,466.30.
  const net = formatMoney(gross - sum(deductions));
  writeLine(graphics, `€ ${net}`, netPay, right - 20, 262, "right");

  // The tops are fixed. With three rows the earnings end with their total at 432, and each further
  // row moves that down by 24, towards the next caption at 500.
  drawTable(336, "Earnings", ["Hours", "Rate"], earnings, "Gross pay");
  drawTable(500, "Deductions", ["Based on", "Rate"], deductions, "Total deductions");

  writeLine(graphics, "Holiday", heading, left, 664);
  drawRule(672, accent, 1);
  writeLine(graphics, "16 of 25 days taken, 9 left", text, left, 690);
  const days = 25;
  for (let day = 0; day < days; day++) {
    // Counted back from the right margin, so that the last box ends exactly there: day 0 begins at
    // 291, day 24 at 531, and each is 8 wide with a gap of 2.
    const box = new PdfRectangle(right - (days - day) * 10 + 2, 682, 8, 8);
    graphics.drawRectangle(box, { brush: new PdfSolidBrush(day < 16 ? accent : faint) });
  }

  const question = "Questions about your pay? Ask Martin Oake in the office, extension 14.";
  writeLine(graphics, question, label, left, 786);
  return document;

  // Declared after the return, yet callable above it, since function declarations are hoisted.
  function drawTable(
    top: number,
    caption: string,
    columns: readonly string[],
    rows: readonly Row[],
    total: string,
  ): void {
    const rowHeight = 24;
    writeLine(graphics, caption, heading, left, top);
    writeLine(graphics, columns[0], label, quantityEnd, top, "right");
    writeLine(graphics, columns[1], label, rateEnd, top, "right");
    writeLine(graphics, "Amount", label, right, top, "right");
    drawRule(top + 8, accent, 1);
    let y = top + 8;
    // A row without quantity or rate, such as the travel allowance, leaves those cells blank.
    for (const { name, quantity = "", rate = "", amount } of rows) {
      writeLine(graphics, name, text, left, y + 16);
      writeLine(graphics, quantity, text, quantityEnd, y + 16, "right");
      writeLine(graphics, rate, text, rateEnd, y + 16, "right");
      writeLine(graphics, formatMoney(amount), text, right, y + 16, "right");
      y += rowHeight;
      drawRule(y, faint, 0.5);
    }
    writeLine(graphics, total, strong, left, y + 16);
    writeLine(graphics, formatMoney(sum(rows)), strong, right, y + 16, "right");
  }

  function drawRule(y: number, color: PdfColor, width: number): void {
    graphics.drawLine(new PdfPen(color, { width }), new PdfPoint(left, y), new PdfPoint(right, y));
  }
}

function sum(rows: readonly Row[]): number {
  return rows.reduce((total, { amount }) => total + amount, 0);
}

function formatMoney(amount: number): string {
  // Two decimals even for whole amounts, and commas between thousands: 3411.2 becomes 3,411.20.
  return amount.toLocaleString("en", { minimumFractionDigits: 2, maximumFractionDigits: 2 });
}
