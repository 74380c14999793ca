// Has spreadsheets look as on a screen: all columns of a sheet beside each other, whole texts, and few
// pages. LibreOffice's own setting for that, SinglePageSheets, cuts off texts that run past the last
// column, and leaves out all rows after the 1022nd.
import { as, count, get, Module, set, toArray } from "../uno.mjs";
import { calculate } from "./calculate.mjs";
import { findValues, getCells, getColumns, getRows, groupByFormat, mostSteps } from "./cells.mjs";
import { enlargePages, findUsedCells, fitPages } from "./pages.mjs";
import { widenColumns } from "./widen-columns.mjs";
import { wrapTexts } from "./wrap-texts.mjs";

/** @param {any} document */
export function prepareSheets(document) {
  const book = as("sheet$XSpreadsheetDocument", document);
  if (!book) return;
  // It was opened to be read only.
  set(document, { IsChangeReadOnlyEnabled: true });
  const sheets = toArray(book.getSheets());
  const styles = sheets.map((sheet) => get(sheet, "PageStyle"));
  try {
    calculate(document, sheets);
    layOut(document, sheets);
  } catch (error) {
    // The sheets are shown as on paper.
    for (const [index, PageStyle] of styles.entries()) set(sheets[index], { PageStyle });
    throw error;
  }
}

/**
 * @param {any} document
 * @param {any[]} sheets
 */
function layOut(document, sheets) {
  for (const sheet of sheets) {
    try {
      as("util$XProtectable", sheet).unprotect("");
    } catch {
      // It has a password, and its texts stay in one line.
    }
  }
  const styles = enlargePages(document, sheets);
  hideFilterButtons(document, sheets);
  for (const used of findUsedCells(document)) {
    const sheet = sheets[used.Sheet];
    as("sheet$XSheetPageBreak", sheet).removeAllManualPageBreaks();
    hideMargins(sheet, used);
    shrinkNumbers(sheet);
    const wideColumns = widenColumns(document, sheet, used);
    wrapTexts(sheet, used, wideColumns);
  }
  fitPages(document, sheets, styles);
}

/**
 * Columns would get wider for the buttons of filters, which are on no page.
 * @param {any} document
 * @param {any[]} sheets
 */
function hideFilterButtons(document, sheets) {
  const filters = as("sheet$XUnnamedDatabaseRanges", get(document, "UnnamedDatabaseRanges"));
  const lists = toArray(get(document, "DatabaseRanges"));
  for (const index of sheets.keys()) {
    if (filters.hasByTable(index)) lists.push(filters.getByTable(index).get());
  }
  for (const list of lists) set(list, { AutoFilter: false });
}

/**
 * Free columns and rows before the first cells would only make the rest small.
 * @param {any} sheet
 * @param {import("./cells.mjs").Area} used
 */
function hideMargins(sheet, { StartColumn, StartRow, EndRow }) {
  const first = getCells(sheet, { StartColumn, EndColumn: StartColumn, StartRow, EndRow });
  const { DEFAULT_VALUE } = Module.uno_Type_com$sun$star$beans$PropertyState;
  const alignment = as("beans$XPropertyState", first).getPropertyState("HoriJustify");
  // Texts that are centred run to both sides.
  if (StartColumn > 0 && alignment === DEFAULT_VALUE) {
    set(getColumns(getCells(sheet, { EndColumn: StartColumn - 1 })), { IsVisible: false });
  }
  if (StartRow > 0) set(getRows(getCells(sheet, { EndRow: StartRow - 1 })), { IsVisible: false });
}

/** Dates and amounts that are too wide for their column would be "###". @param {any} sheet */
function shrinkNumbers(sheet) {
  for (const group of groupByFormat(sheet)) {
    // Those without a format have as many digits as there is room for.
    if (count(group) > mostSteps || get(group, "NumberFormat") % 5000 === 0) continue;
    for (const cells of findValues(group, "numbers")) {
      if (count(cells) > 0) set(cells, { ShrinkToFit: true });
    }
  }
}
