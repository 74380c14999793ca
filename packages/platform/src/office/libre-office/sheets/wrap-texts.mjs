// Wraps long texts, which make the rest of a sheet small.
import { as, count, get, Module, set, toArray } from "../uno.mjs";
import { contents, getCells, getColumns, getRows, listCells, mostSteps, query } from "./cells.mjs";
import { phoneWidth } from "./pages.mjs";

/** More rows would take too long to get another height. */
const mostRows = 10_000;

/**
 * Texts are wrapped where they have room: in the last column, in those that would get too wide, and over
 * free cells, such as those beside a note below a table.
 * @param {any} sheet
 * @param {import("./cells.mjs").Area} used
 * @param {any[]} wideColumns
 */
export function wrapTexts(sheet, { EndColumn, EndRow }, wideColumns) {
  const visible = query(getCells(sheet, { EndRow })).queryVisibleCells();
  if (EndRow > mostRows || count(visible) > mostSteps) return;
  const last = getColumns(sheet).getByIndex(EndColumn).get();
  const long = isLong(last) ? [...wideColumns, last] : wideColumns;
  const notes = findNotes(sheet, EndColumn);
  if (long.length === 0 && notes.length === 0) return;

  const pictureRows = findPictureRows(sheet).map((row) => ({ row, Height: get(row, "Height") }));
  // Rows of a fixed height would show one line. Hidden ones would appear.
  for (const range of toArray(visible)) set(getRows(range), { OptimalHeight: true });
  for (const column of long) {
    // The highest row has room for some 250 lines.
    const isVeryLong = search(column, ".{5000}", 1).length > 0;
    set(column, { Width: isVeryLong ? 4 * phoneWidth : phoneWidth, IsTextWrapped: true });
  }
  for (const note of notes) set(note, { IsTextWrapped: true });
  for (const { row, Height } of pictureRows) {
    if (get(row, "Height") < Height) set(row, { Height });
  }
}

/** Whether its texts need more than a column's width, and a phone's. @param {any} column */
function isLong(column) {
  const width = get(column, "Width");
  set(column, { OptimalWidth: true });
  const needed = get(column, "Width");
  set(column, { Width: width });
  return needed > Math.max(width, phoneWidth);
}

/**
 * Long texts beside free cells, which they get.
 * @param {any} sheet
 * @param {number} lastColumn
 */
function findNotes(sheet, lastColumn) {
  const { TEXT } = Module.uno_Type_com$sun$star$table$CellContentType;
  return search(sheet, ".{100}", mostSteps).filter((cell) => {
    if (as("table$XCell", cell).getType() !== TEXT || get(cell, "IsTextWrapped")) return false;
    if (as("util$XMergeable", cell).getIsMerged()) return true;
    const { Column, Row } = as("sheet$XCellAddressable", cell).getCellAddress();
    if (Column === lastColumn) return false;
    const row = { StartRow: Row, EndRow: Row, EndColumn: Math.max(lastColumn, Column + 5) };
    const others = query(getCells(sheet, { ...row, StartColumn: Column + 1 }));
    const isFree = count(others.queryContentCells(contents.any)) === 0;
    const whole = getCells(sheet, { ...row, StartColumn: Column });
    if (isFree) as("util$XMergeable", whole).merge(true);
    return isFree;
  });
}

/** @param {any} sheet */
function findPictureRows(sheet) {
  const shapes = toArray(as("drawing$XDrawPageSupplier", sheet).getDrawPage());
  return shapes.flatMap((shape) => {
    const cell = as("sheet$XCellAddressable", get(shape, "Anchor"));
    return cell ? [getRows(sheet).getByIndex(cell.getCellAddress().Row).get()] : [];
  });
}

/**
 * The first cells whose text or formula matches.
 * @param {any} cells
 * @param {string} pattern
 * @param {number} most
 */
function search(cells, pattern, most) {
  const searchable = as("util$XSearchable", cells);
  const wanted = searchable.createSearchDescriptor();
  wanted.setSearchString(pattern);
  set(wanted, { SearchRegularExpression: true });
  const found = searchable.findAll(wanted);
  return found ? listCells(found, most) : [];
}
