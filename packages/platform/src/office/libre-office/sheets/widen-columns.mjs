// Widens the columns of texts that the next filled cell cuts off, which could be read nowhere.
import { as, create, get, set, toAny, toArray, toSequence } from "../uno.mjs";
import {
  contents,
  findValues,
  getCells,
  getColumns,
  groupByFormat,
  mostSteps,
  query,
} from "./cells.mjs";
import { phoneWidth } from "./pages.mjs";

/** To search more for such texts would take too long. */
const mostCells = 100_000;

/**
 * Gives the columns whose texts need more than a phone's width.
 * @param {any} document
 * @param {any} sheet
 * @param {import("./cells.mjs").Area} used
 */
export function widenColumns(document, sheet, used) {
  if (used.EndColumn > mostSteps) return [];
  const all = getColumns(sheet);
  const columns = Array.from({ length: used.EndColumn }, (_, index) => all.getByIndex(index).get());
  const widths = columns.map((column) => get(column, "Width"));
  const long = new Set();
  for (const { areas, span } of findCutTexts(document, sheet, used)) {
    fitColumns(document, areas);
    // The others may still have the width that earlier texts needed.
    for (const [index, column] of columns.entries()) {
      if (!areas.some((area) => area.StartColumn <= index && index <= area.EndColumn)) continue;
      const room = widths.slice(index, index + span).reduce((sum, width) => sum + width);
      const missing = get(column, "Width") - room;
      // LibreOffice leaves 2 mm free.
      if (missing <= 200) continue;
      const most = Math.max(widths[index], phoneWidth);
      if (widths[index] + missing > most) long.add(column);
      widths[index] = Math.min(widths[index] + missing, most);
    }
  }
  for (const [index, column] of columns.entries()) {
    // A change takes LibreOffice long in some sheets.
    if (get(column, "Width") !== widths[index]) set(column, { Width: widths[index] });
  }
  return [...long];
}

/**
 * Finds texts with a filled cell after them, by how many columns they have until there.
 * @param {any} document
 * @param {any} sheet
 * @param {import("./cells.mjs").Area} used
 */
function* findCutTexts(document, sheet, { EndColumn, EndRow }) {
  // The first rows show how wide the columns of a longer list have to be.
  const lastRow = Math.min(EndRow, Math.ceil(mostCells / EndColumn));
  const whole = getCells(sheet, { EndColumn, EndRow: lastRow });
  const visible = toArray(query(whole).queryVisibleCells());
  const ranges = visible.length > mostSteps ? [whole] : visible;
  const beside = ranges.flatMap(groupByFormat).flatMap((group) => {
    if (["IsTextWrapped", "ShrinkToFit", "RotateAngle"].some((name) => get(group, name))) return [];
    // LibreOffice takes the width of a new column for what merged cells need.
    const first = as("container$XIndexAccess", group).getByIndex(0).get();
    if (as("util$XMergeable", first).getIsMerged()) return [];
    return findValues(group, "texts").flatMap((cells) => getAreas(cells, 1));
  });
  // Column by column, as LibreOffice takes long for each that it fits.
  beside.sort((a, b) => a.StartColumn - b.StartColumn);
  while (beside.length > 0) {
    // LibreOffice takes long for more ranges at once.
    let next = beside.splice(0, 2000);
    for (let span = 1; span <= EndColumn && next.length > 0; span++) {
      const cells = query(collect(document, next));
      const cut = getAreas(cells.queryContentCells(contents.any), -span);
      if (cut.length > 0) yield { areas: cut, span };
      next = getAreas(cells.queryEmptyCells(), 1);
    }
  }
}

/**
 * Gives columns the width that these cells need. Only a view can leave out the others.
 * @param {any} document
 * @param {import("./cells.mjs").Area[]} areas
 */
function fitColumns(document, areas) {
  const view = as("frame$XModel", document).getCurrentController();
  as("view$XSelectionSupplier", view).select(toAny(collect(document, areas)));
  const frame = as("frame$XDispatchProvider", view.getFrame());
  const dispatcher = create("frame$DispatchHelper$$create");
  const command = ".uno:SetOptimalColumnWidthDirect";
  dispatcher.executeDispatch(frame, command, "", 0, toSequence("beans$PropertyValue", []));
}

/**
 * Where these cells lie, or those some columns after them.
 * @param {any} cells
 * @param {number} distance
 * @returns {import("./cells.mjs").Area[]}
 */
function getAreas(cells, distance) {
  const areas = as("sheet$XSheetCellRanges", cells).getRangeAddresses();
  return Array.from({ length: areas.size() }, (_, index) => {
    const { StartColumn, EndColumn, ...rest } = areas.get(index);
    return { ...rest, StartColumn: StartColumn + distance, EndColumn: EndColumn + distance };
  });
}

/**
 * @param {any} document
 * @param {import("./cells.mjs").Area[]} areas
 */
function collect(document, areas) {
  const factory = as("lang$XMultiServiceFactory", document);
  const cells = factory.createInstance("com.sun.star.sheet.SheetCellRanges");
  const list = toSequence("table$CellRangeAddress", areas);
  as("sheet$XSheetCellRangeContainer", cells).addRangeAddresses(list, false);
  return cells;
}
