/*
 * Writes a tenancy agreement over as many pages as its clauses need, then a record of handover on
 * a page of its own, both with signatures. The inner functions share two variables, the graphics
 * of the current page and the baseline of the next line: each section writes at the baseline and
 * moves it down, and a new page replaces both. So the order of the calls is the order on paper.
 * The footers come last, in a second pass over all pages, because they name the number of pages.
 */
import { PdfDocument, type PdfGraphics, PdfPath, PdfPen, PdfPoint } from "@paperlon/engine";
import { type Column, formatDate, rgb, textStyle, writeLine, writeText } from "./text.ts";

const ink = rgb(0x22252b);
const soft = rgb(0x737985);
const title = textStyle("timesRoman", 30, ink);
const subtitle = textStyle("timesRoman", 13, soft, { style: "italic" });
const sideHead = textStyle("helvetica", 9, ink, { style: "bold" });
const text = textStyle("timesRoman", 11, ink);
const small = textStyle("helvetica", 8, soft);

const [left, right] = [64, 531];
/**
 * The bodies of all sections share this column, 341 wide, to the right of their heads.
 */
const column: Column = { x: 190, width: right - 190, leading: 15.5 };
/**
 * No clause may put a line below this, which keeps them clear of the footer at 802.
 */
const lastBaseline = 760;
const home = "Flat 2, 17 Harbour Row, Port Aldern";
const landlord = "Edith Marlowe";
const tenant = "Nora Whitlow";

export function makeTenancyAgreement(signed: Date): PdfDocument {
  // The first day of the month after signing. In December the month becomes 12, which Date carries
  // over to January of the next year.
  const start = new Date(signed.getFullYear(), signed.getMonth() + 1, 1);
  const document = new PdfDocument();
  document.pageSettings.setMargins(0);
  // Reassigned with each new page. The inner functions read it when they are called, so they draw
  // on the latest page.
  let { graphics } = document.pages.add();
  let baseline = 0;

  writeTitle("Tenancy agreement", home);
  for (const [head, body] of summarize(start)) writeSection(head, left, body, 5);
  drawRule(baseline - 4);
  baseline += 24;
  clauses.forEach(([head, body], index) => {
    // Measured without a format, thus at the font's own line height and not at the column's
    // leading. Dividing by that height gives the number of lines, and rounding takes away small
    // errors of the division.
    const { height } = text.font.measureString(body, undefined, column.width);
    const lineCount = Math.round(height / text.font.height);
    // A clause moves to the next page as a whole. Four lines take up three leadings, 46.5, so a
    // clause that begins at 713 still ends at 759.5 and stays, while one at 714 would end at 760.5
    // and moves.
    if (baseline + (lineCount - 1) * column.leading > lastBaseline) startPage();
    writeLine(graphics, `${index + 1}`, sideHead, left, baseline);
    writeSection(head, left + 18, body, 9);
  });
  baseline += 12;
  writeSignatures();

  // The title that follows stands at fixed heights and sets the baseline to 170, so it needs a
  // fresh page.
  startPage();
  writeTitle("Record of handover", "What we found when we walked through the rooms together");
  for (const [head, body] of findings) {
    writeSection(head, left, body, 8);
    // The section has left the baseline a leading of 15.5 and a gap of 8 below its last line, so
    // the rule lies 10 below that line. The 4 added next put the following head 17.5 below the
    // rule.
    drawRule(baseline - 13.5);
    baseline += 4;
  }
  baseline += 12;
  writeSignatures();

  const { pages } = document;
  for (let index = 0; index < pages.count; index++) {
    // Hides the outer variable of the same name, so that each footer lands on its own page and not
    // on the last.
    const { graphics } = pages.at(index);
    writeLine(graphics, `Tenancy agreement, ${home}`, small, left, 802);
    writeLine(graphics, `${index + 1} of ${pages.count}`, small, right, 802, "right");
  }
  return document;

  function startPage(): void {
    // The parentheses are needed, as a statement that begins with a brace would be read as a
    // block.
    ({ graphics } = document.pages.add());
    baseline = 84;
  }

  function writeTitle(name: string, explanation: string): void {
    writeLine(graphics, name, title, left, 100);
    writeLine(graphics, explanation, subtitle, left, 122);
    drawRule(142);
    baseline = 170;
  }

  // Head and first line of the body share a baseline. Only the body is counted for the height, so
  // a head has to fit on one line. The gap is added below the body.
  function writeSection(head: string, x: number, body: string, gap: number): void {
    writeLine(graphics, head, sideHead, x, baseline);
    baseline = writeText(graphics, body, text, column, baseline) + gap;
  }

  function drawRule(y: number): void {
    const pen = new PdfPen(rgb(0xb4b9c2), { width: 0.5 });
    graphics.drawLine(pen, new PdfPoint(left, y), new PdfPoint(right, y));
  }

  function writeSignatures(): void {
    writeSection("Signatures", left, `Port Aldern, ${formatDate(signed)}`, 0);
    // Leaves 55 for the pen strokes, which rise above the line. The two lines begin at 190 and 370
    // and are 150 long, so the second ends at 520, within the right margin.
    const y = baseline + 55;
    sign(graphics, column.x, y, `${landlord}, landlord`, [24, 9, 7, 12, 6, 8, 5]);
    sign(graphics, column.x + 180, y, `${tenant}, tenant`, [17, 8, 6, 20, 7, 15, 6, 5]);
  }
}

/** A line to sign on, signed with one loop of the pen for each height. */
function sign(
  graphics: PdfGraphics,
  x: number,
  y: number,
  name: string,
  heights: readonly number[],
): void {
  const path = new PdfPath();
  const stepsPerLoop = 24;
  let from: PdfPoint | undefined;
  // Draws each loop as 24 short straight pieces. The end is included, so that the last loop comes
  // back down to its foot.
  for (let step = 0; step <= heights.length * stepsPerLoop; step++) {
    const loop = step / stepsPerLoop;
    // At the very last step the loop number equals the number of heights, one past the end of the
    // list, so it is held at the last.
    const index = Math.min(Math.floor(loop), heights.length - 1);
    const turn = loop * 2 * Math.PI;
    // At each whole loop the cosine is 1 and the sine 0, so the height drops out and loops of
    // different heights join without a jump. Each loop moves 13 to the right and 1 up. Halfway
    // through a first loop of height 24 the pen is at y - 32.5.
    const to = new PdfPoint(
      x + 14 + loop * 13 + heights[index] * 0.3 * (1 - Math.cos(turn)) - 4 * Math.sin(turn),
      y - 8 - (heights[index] * (1 - Math.cos(turn))) / 2 - loop,
    );
    // The first step has no point to come from and only sets the start.
    if (from) path.addLine(from, to);
    from = to;
  }
  graphics.drawPath(path, { pen: new PdfPen(rgb(0x1f3f8f), { width: 1.1 }) });
  const line = new PdfPen(soft, { width: 0.5 });
  graphics.drawLine(line, new PdfPoint(x, y), new PdfPoint(x + 150, y));
  writeLine(graphics, name, small, x, y + 13);
}

function summarize(start: Date): [head: string, body: string][] {
  return [
    ["Landlord", `${landlord}, 3 Orchard Rise, Port Aldern`],
    ["Tenant", `${tenant}, 41 Mill Street, Port Aldern`],
    ["Home", `${home}: two rooms, kitchen, bathroom, balcony and cellar room 2`],
    ["Start", formatDate(start)],
    ["Rent", "€ 860 a month, and € 120 for heating and services"],
    ["Deposit", "€ 1,720"],
  ];
}

/**
 * The place in this list is the printed number, so a clause put in between renumbers those after
 * it. The first clause names the record of handover, whose title and keys have to agree with it.
 */
const clauses: [head: string, body: string][] = [
  [
    "The home",
    "The landlord lets the home named above to the tenant to live in. The tenant receives two keys to the front door, two to the flat and one to the letter box. Both sides have walked through the rooms together, and what they found is listed in the record of handover.",
  ],
  [
    "How long it runs",
    "The tenancy has no fixed end. The tenant can end it with three months’ notice to the end of any month, and the landlord with six. Notice is given in writing and counts from the day on which it arrives.",
  ],
  [
    "Rent",
    "The rent is due on the third working day of each month, by transfer to the landlord’s account. It can be raised once a year at most, by no more than prices in general have risen since it was last set, and the landlord says so in writing two months ahead.",
  ],
  [
    "Heating and services",
    "The monthly amount covers heating, water, waste, cleaning of the stairs and insurance of the building. By the end of June the landlord accounts for the year before. Whatever was paid too much is returned within a month; whatever is missing is paid in the same time.",
  ],
  [
    "Deposit",
    "The deposit may be paid in two equal parts, the first before the keys are handed over. The landlord keeps it in a separate account and returns it with its interest within eight weeks after the tenancy ends, less the cost of damage for which the tenant answers.",
  ],
  [
    "Repairs",
    "The landlord keeps the building, the heating and the kitchen’s fitted appliances in working order. The tenant reports damage as soon as it shows. If the heating or the hot water fails, the landlord sends someone within two days, and the rent is reduced for the time that it takes longer.",
  ],
  [
    "Changes to the home",
    "The tenant may paint, put up shelves and change lamps without asking. Walls, floors, pipes and wiring are altered only with the landlord’s written consent. At the end the tenant restores what was altered, unless both agree that it stays.",
  ],
  [
    "Living together",
    "The hours from ten at night to seven in the morning are quiet. Bicycles stand in the yard, prams under the stairs. A cat or a small dog is welcome; for other animals the tenant asks first.",
  ],
  [
    "Guests and subletting",
    "Guests may stay for up to six weeks. A room may be sublet with the landlord’s consent, which is withheld only for a good reason. Letting the home to holidaymakers is not allowed.",
  ],
  [
    "Visits",
    "The landlord may enter the home to look at damage, to have meters read or to show it to the next tenant, on a working day that was agreed at least three days before. In an emergency no notice is needed.",
  ],
  [
    "Moving out",
    "The home is returned empty and swept, with all its keys. Traces of ordinary use are no damage. Both sides record the state of the rooms and the readings of the meters on the day of handover.",
  ],
  [
    "Changes and copies",
    "Changes to this agreement are made in writing and signed by both. Should one of its clauses turn out to be void, the others remain. Each side keeps a signed copy.",
  ],
];

/**
 * Each entry becomes a section with a rule below it. These are written without a check for the end
 * of the page, so the list must fit on one together with the signatures.
 */
const findings: [where: string, what: string][] = [
  ["Living room", "Freshly painted. A scratch on the window sill, as long as a hand"],
  ["Bedroom", "Freshly painted, no damage"],
  ["Kitchen", "Hob, oven and fridge work. The lowest drawer sticks"],
  ["Bathroom", "Enamel chipped at the edge of the tub. The tap is new"],
  ["Balcony", "Two loose tiles, which the landlord will have fixed within four weeks"],
  ["Cellar room 2", "Empty and dry"],
  ["Electricity meter", "48,213 kWh"],
  ["Water meter", "307 m³"],
  ["Keys handed over", "Front door 2, flat 2, letter box 1"],
];
