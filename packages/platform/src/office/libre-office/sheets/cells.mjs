// The cells of a sheet, and how to find them.
import { as, toArray } from "../uno.mjs";

/**
 * Where cells lie.
 * @typedef {{ Sheet: number, StartColumn: number, StartRow: number, EndColumn: number, EndRow: number }} Area
 */

/** To change more cells or ranges one by one would take too long. */
export const mostSteps = 500;

// What cells hold, and what their formulas give, as LibreOffice counts it.
export const contents = { numbers: 1 + 2, texts: 4, any: 1 + 2 + 4 + 16 };
export const results = { numbers: 1, texts: 2, errors: 4, any: 1 + 2 + 4 };

/** @param {any} cells */
export function query(cells) {
  return as("sheet$XCellRangesQuery", cells);
}

/**
 * The cells that hold numbers or texts, and those whose formulas give some.
 * @param {any} cells
 * @param {"numbers" | "texts"} kind
 */
export function findValues(cells, kind) {
  const all = query(cells);
  return [all.queryContentCells(contents[kind]), all.queryFormulaCells(results[kind])];
}

/**
 * @param {any} cells
 * @returns {any[]}
 */
export function groupByFormat(cells) {
  return toArray(as("sheet$XUniqueCellFormatRangesSupplier", cells).getUniqueCellFormatRanges());
}

/**
 * @param {any} ranges
 * @param {number} most
 * @returns {any[]}
 */
export function listCells(ranges, most = Infinity) {
  const cells = as("sheet$XSheetCellRanges", ranges).getCells().createEnumeration();
  const list = [];
  while (list.length < most && cells.hasMoreElements()) list.push(cells.nextElement().get());
  return list;
}

/**
 * @param {any} sheet
 * @param {Partial<Area>} area
 */
export function getCells(sheet, { StartColumn = 0, StartRow = 0, EndColumn = 0, EndRow = 0 }) {
  const cells = as("table$XCellRange", sheet);
  return cells.getCellRangeByPosition(StartColumn, StartRow, EndColumn, EndRow);
}

/** @param {any} cells */
export function getColumns(cells) {
  return as("table$XColumnRowRange", cells).getColumns();
}

/** @param {any} cells */
export function getRows(cells) {
  return as("table$XColumnRowRange", cells).getRows();
}
