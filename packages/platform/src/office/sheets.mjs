// Runs in LibreOffice's threads, and has spreadsheets look as on a screen: all columns of a sheet beside
// each other, whole texts, and few pages. LibreOffice's own setting for that, SinglePageSheets, cuts off
// texts that run past the last column, and leaves out all rows after the 1022nd.
import { createRequire } from "node:module";
import { join } from "node:path";

// All sizes are in hundredths of a millimetre.

/** A phone shows a page of this width in its real size. */
const leastWidth = 10_600;
const leastHeight = 700;

/** On wider pages, texts would be too small at any zoom. */
const mostWidth = 170_000;

/** Not even the lowest rows become more than LibreOffice paints on one page. */
const mostHeight = 200_000;

// More would take too long: cells and ranges that are changed one by one, rows whose texts are wrapped, and
// cells that are searched for texts that are cut off.
const mostSteps = 500;
const mostRows = 10_000;
const mostCells = 100_000;

// Kinds of cells, as LibreOffice counts them.
const numbers = 1 + 2;
const texts = 4;
const anyContent = numbers + texts + 16;
const numberResult = 1;
const textResult = 2;
const errorResult = 4;
const anyResult = numberResult + textResult + errorResult;

/** Functions that this LibreOffice can't call, unless they give whole numbers. */
const addInFunction = /\.ADDIN\./;
/** Those that give texts. */
const addInText = /\.GET(\w+2(BIN|HEX|OCT)|COMPLEX|IM\w+)\(/;

/** The PDF that LibreOffice has looked for last. */
let latest = "";

// It does so just before it writes one: the document is open then, and can be changed. Only this thread
// can do that. The one that serves the files hears of it, too, but has no part in LibreOffice's objects.
WebAssembly.Instance = class extends WebAssembly.Instance {
  /**
   * @param {WebAssembly.Module} module
   * @param {any} imports
   */
  constructor(module, imports) {
    const { __syscall_faccessat: access } = imports.env;
    imports.env.__syscall_faccessat = (/** @type {unknown[]} */ ...options) => {
      const path = Module.UTF8ToString(options[1]);
      if (/^\/out\/\d+\.pdf$/.test(path) && path !== latest) {
        latest = path;
        prepare();
      }
      return access(...options);
    };
    super(module, imports);
  }
};

/** What LibreOffice has begun with in this thread. @type {any} */
const Module = {};
Object.assign(globalThis, { Module });
createRequire(import.meta.url)(join(process.cwd(), "soffice.cjs"));

function prepare() {
  try {
    const context = Module.getUnoComponentContext();
    const desktop = Module.uno_Function_com$sun$star$frame$Desktop$$create(context);
    const document = desktop.getComponents().createEnumeration().nextElement().get();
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
  } catch (error) {
    Module.printErr(`${error}`);
  }
}

/**
 * Has LibreOffice calculate what nobody did, and shows what was saved where it can't have the same.
 * @param {any} document
 * @param {any[]} sheets
 */
function calculate(document, sheets) {
  const { FilterName, URL } = toObject(as("frame$XModel", document).getArgs());
  const isOld = FilterName === "MS Excel 97";
  const isNew = FilterName === "Calc MS Excel 2007 XML";
  const isUncalculated =
    isNew && /fullCalcOnLoad="(1|true)"/.test(readPart(URL, "xl/workbook.xml"));
  if (!isOld && !isUncalculated) return;

  const calculation = as("sheet$XCalculatable", document);
  calculation.enableAutomaticCalculation(false);
  // Long lists often have no formulas, and what they have takes long to be read.
  const calculated = sheets.filter(
    (sheet) => count(as("sheet$XCellRangesQuery", sheet).queryFormulaCells(anyResult)) > 0,
  );
  const saved = calculated.map((sheet) => {
    const cells = as("sheet$XSpreadsheet", sheet).createCursor();
    as("sheet$XUsedAreaCursor", cells).gotoEndOfUsedArea(true);
    return as("sheet$XCellRangeData", cells).getDataArray();
  });
  calculation.enableAutomaticCalculation(true);
  if (isUncalculated) calculation.calculateAll();
  for (const [index, sheet] of calculated.entries()) {
    const errors = as("sheet$XCellRangesQuery", sheet).queryFormulaCells(errorResult);
    for (const cell of listCells(errors)) {
      const formula = as("table$XCell", cell).getFormula();
      if (!addInFunction.test(formula)) continue;
      const { Column, Row } = as("sheet$XCellAddressable", cell).getCellAddress();
      const value = saved[index].get(Row).get(Column).get();
      // In old files a text is 0 here, and in new ones what nobody has calculated.
      const isKnown = value || (value === 0 && isOld && !addInText.test(formula));
      if (typeof value === "string") as("text$XText", cell).setString(value);
      else if (isKnown) as("table$XCell", cell).setValue(value);
    }
    saved[index].delete();
  }
}

/**
 * @param {string} url
 * @param {string} name
 */
function readPart(url, name) {
  const open = Module.uno_Function_com$sun$star$packages$zip$ZipFileAccess$$createWithURL;
  const parts = as("container$XNameAccess", open(Module.getUnoComponentContext(), url));
  if (!parts.hasByName(name)) return "";
  const bytes = new Module.uno_InOutParam_sequence_byte();
  const length = as("io$XInputStream", parts.getByName(name).get()).readBytes(bytes, 1_000_000);
  return Array.from({ length }, (_, at) => String.fromCharCode(bytes.val.get(at))).join("");
}

/**
 * @param {any} document
 * @param {any[]} sheets
 */
function layOut(document, sheets) {
  const styles = sheets.map((sheet, index) => addPageStyle(document, sheet, `Screen ${index}`));
  for (const sheet of sheets) {
    try {
      as("util$XProtectable", sheet).unprotect("");
    } catch {
      // It has a password, and its texts stay in one line.
    }
    setPrintAreas(sheet, []);
  }
  // Columns would get wider for the buttons of filters, which are on no page.
  const filters = as("sheet$XUnnamedDatabaseRanges", get(document, "UnnamedDatabaseRanges"));
  const lists = toArray(get(document, "DatabaseRanges"));
  for (const index of sheets.keys()) {
    if (filters.hasByTable(index)) lists.push(filters.getByTable(index).get());
  }
  for (const list of lists) set(list, { AutoFilter: false });
  const State = Module.uno_Type_com$sun$star$beans$PropertyState.DIRECT_VALUE;
  const single = { Name: "SinglePageSheets", Value: toAny(true), Handle: 0, State };
  for (const { cells } of measure(document, single)) {
    const sheet = sheets[cells.Sheet];
    as("sheet$XSheetPageBreak", sheet).removeAllManualPageBreaks();
    hideMargins(sheet, cells);
    shrinkNumbers(sheet);
    wrapTexts(sheet, cells, widenColumns(document, sheet, cells));
  }

  // These pages reach as far as the texts that run past the last column, if they run to the right.
  const mirrored = sheets.filter((sheet) => get(sheet, "TableLayout") === 1);
  for (const sheet of mirrored) set(sheet, { TableLayout: toShort(0) });
  const pages = measure(document);
  for (const sheet of mirrored) set(sheet, { TableLayout: toShort(1) });

  for (const [index, sheet] of sheets.entries()) {
    const own = pages.filter(({ cells }) => cells.Sheet === index);
    if (own.length === 0) continue;
    const { StartColumn } = own[0].cells;
    const { EndColumn, EndRow } = own[own.length - 1].cells;
    setPrintAreas(sheet, [{ ...own[0].cells, EndColumn, EndRow }]);
    const width = Math.max(...own.map(({ size }) => size.Width));
    // Texts are a little longer than LibreOffice expects.
    const room = Math.ceil(width / 50);
    const last = getColumn(sheet, EndColumn);
    set(last, { Width: get(last, "Width") + room });
    const below = own.filter(({ cells }) => cells.StartColumn === StartColumn);
    const height = below.reduce((sum, { size }) => sum + size.Height, 0);
    // Pages of the same height, and a little more, as they end between rows.
    const share = below.length > 1 ? Math.ceil((height / below.length) * 1.01) : height;
    set(styles[index], {
      Width: Math.max(width + room, leastWidth),
      Height: Math.max(share, leastHeight),
    });
  }
}

/**
 * @param {any} sheet
 * @param {any[]} ranges
 */
function setPrintAreas(sheet, ranges) {
  as("sheet$XPrintAreas", sheet).setPrintAreas(sequence("table$CellRangeAddress", ranges));
}

/**
 * Free columns and rows before the first cells would only make the rest small.
 * @param {any} sheet
 * @param {any} used
 */
function hideMargins(sheet, { StartColumn, StartRow, EndRow }) {
  const cells = as("table$XCellRange", sheet);
  const first = cells.getCellRangeByPosition(StartColumn, StartRow, StartColumn, EndRow);
  const { DEFAULT_VALUE } = Module.uno_Type_com$sun$star$beans$PropertyState;
  const alignment = as("beans$XPropertyState", first).getPropertyState("HoriJustify");
  // Texts that are centred run to both sides.
  if (StartColumn > 0 && alignment === DEFAULT_VALUE) {
    const columns = cells.getCellRangeByPosition(0, 0, StartColumn - 1, 0);
    set(as("table$XColumnRowRange", columns).getColumns(), { IsVisible: false });
  }
  if (StartRow > 0) {
    const rows = cells.getCellRangeByPosition(0, 0, 0, StartRow - 1);
    set(as("table$XColumnRowRange", rows).getRows(), { IsVisible: false });
  }
}

/**
 * Dates and amounts that are too wide for their column would be "###".
 * @param {any} sheet
 */
function shrinkNumbers(sheet) {
  const groups = as("sheet$XUniqueCellFormatRangesSupplier", sheet).getUniqueCellFormatRanges();
  for (const group of toArray(groups)) {
    // Those without a format have as many digits as there is room for.
    if (count(group) > mostSteps || get(group, "NumberFormat") % 5000 === 0) continue;
    const query = as("sheet$XCellRangesQuery", group);
    const found = [query.queryContentCells(numbers), query.queryFormulaCells(numberResult)];
    for (const cells of found) {
      if (count(cells) > 0) set(cells, { ShrinkToFit: true });
    }
  }
}

/**
 * A text that the next filled cell cuts off could be read nowhere, so its column gets wider. Gives the
 * columns whose texts need more than a phone's width.
 * @param {any} document
 * @param {any} sheet
 * @param {any} used
 */
function widenColumns(document, sheet, used) {
  if (used.EndColumn > mostSteps) return [];
  const columns = Array.from({ length: used.EndColumn }, (_, index) => getColumn(sheet, index));
  const widths = columns.map((column) => get(column, "Width"));
  const long = new Set();
  for (const { cells, places, span } of findCutTexts(document, sheet, used)) {
    fitColumns(document, cells);
    // The others may still have the width that earlier texts needed.
    for (const [index, column] of columns.entries()) {
      if (!places.some((place) => place.StartColumn <= index && index <= place.EndColumn)) continue;
      const room = widths.slice(index, index + span).reduce((sum, width) => sum + width);
      const missing = get(column, "Width") - room;
      // LibreOffice leaves 2 mm free.
      if (missing <= 200) continue;
      const most = Math.max(widths[index], leastWidth);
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
 * @param {any} used
 */
function* findCutTexts(document, sheet, { EndColumn, EndRow }) {
  // The first rows show how wide the columns of a longer list have to be.
  const lastRow = Math.min(EndRow, Math.ceil(mostCells / EndColumn));
  const whole = as("table$XCellRange", sheet).getCellRangeByPosition(0, 0, EndColumn, lastRow);
  const visible = toArray(as("sheet$XCellRangesQuery", whole).queryVisibleCells());
  const ranges = visible.length > mostSteps ? [whole] : visible;
  const groups = ranges.flatMap((range) =>
    toArray(as("sheet$XUniqueCellFormatRangesSupplier", range).getUniqueCellFormatRanges()),
  );
  const beside = groups.flatMap((group) => {
    if (["IsTextWrapped", "ShrinkToFit", "RotateAngle"].some((name) => get(group, name))) return [];
    // LibreOffice takes the width of a new column for what merged cells need.
    const first = as("container$XIndexAccess", group).getByIndex(0).get();
    if (as("util$XMergeable", first).getIsMerged()) return [];
    const query = as("sheet$XCellRangesQuery", group);
    const found = [query.queryContentCells(texts), query.queryFormulaCells(textResult)];
    return found.flatMap((cells) => getAddresses(cells, 1));
  });
  while (beside.length > 0) {
    // LibreOffice takes long for more ranges at once.
    let next = beside.splice(0, 2000);
    for (let span = 1; span <= EndColumn && next.length > 0; span++) {
      const cells = collect(document, next);
      const cut = getAddresses(cells.queryContentCells(anyContent), -span);
      if (cut.length > 0) yield { span, places: cut, cells: collect(document, cut) };
      next = getAddresses(cells.queryEmptyCells(), 1);
    }
  }
}

/**
 * Gives columns the width that these cells need. Only a view can leave out the others.
 * @param {any} document
 * @param {any} cells
 */
function fitColumns(document, cells) {
  const view = as("frame$XModel", document).getCurrentController();
  as("view$XSelectionSupplier", view).select(toAny(cells));
  const frame = as("frame$XDispatchProvider", view.getFrame());
  const context = Module.getUnoComponentContext();
  const dispatcher = Module.uno_Function_com$sun$star$frame$DispatchHelper$$create(context);
  const command = ".uno:SetOptimalColumnWidthDirect";
  dispatcher.executeDispatch(frame, command, "", 0, sequence("beans$PropertyValue", []));
}

/**
 * A long text makes the rest small. It is wrapped where it has room: in the last column, in those that
 * would get too wide, and over free cells, such as those beside a note below a table.
 * @param {any} sheet
 * @param {any} used
 * @param {any[]} wideColumns
 */
function wrapTexts(sheet, { EndColumn, EndRow }, wideColumns) {
  const rows = as("table$XCellRange", sheet).getCellRangeByPosition(0, 0, 0, EndRow);
  const visible = as("sheet$XCellRangesQuery", rows).queryVisibleCells();
  if (EndRow > mostRows || count(visible) > mostSteps) return;
  const column = getColumn(sheet, EndColumn);
  const width = get(column, "Width");
  set(column, { OptimalWidth: true });
  const isLong = get(column, "Width") > Math.max(width, leastWidth);
  set(column, { Width: width });
  const long = isLong ? [...wideColumns, column] : wideColumns;
  const notes = findNotes(sheet, EndColumn);
  if (long.length === 0 && notes.length === 0) return;

  const shapes = toArray(as("drawing$XDrawPageSupplier", sheet).getDrawPage());
  const pictureRows = shapes.flatMap((shape) => {
    const cell = as("sheet$XCellAddressable", get(shape, "Anchor"));
    return cell ? [getRow(sheet, cell.getCellAddress().Row)] : [];
  });
  const heights = pictureRows.map((row) => get(row, "Height"));

  // Rows of a fixed height would show one line. Hidden ones would appear.
  for (const range of toArray(visible)) {
    set(as("table$XColumnRowRange", range).getRows(), { OptimalHeight: true });
  }
  for (const column of long) {
    // The highest row has room for some 250 lines.
    const isVeryLong = find(column, ".{5000}", 1).length > 0;
    set(column, { Width: isVeryLong ? 4 * leastWidth : leastWidth, IsTextWrapped: true });
  }
  for (const note of notes) set(note, { IsTextWrapped: true });
  for (const [index, row] of pictureRows.entries()) {
    if (get(row, "Height") < heights[index]) set(row, { Height: heights[index] });
  }
}

/**
 * Long texts beside free cells, which they get.
 * @param {any} sheet
 * @param {number} lastColumn
 */
function findNotes(sheet, lastColumn) {
  const { TEXT } = Module.uno_Type_com$sun$star$table$CellContentType;
  const cells = as("table$XCellRange", sheet);
  return find(sheet, ".{100}", mostSteps).filter((cell) => {
    if (as("table$XCell", cell).getType() !== TEXT || get(cell, "IsTextWrapped")) return false;
    if (as("util$XMergeable", cell).getIsMerged()) return true;
    const { Column, Row } = as("sheet$XCellAddressable", cell).getCellAddress();
    if (Column === lastColumn) return false;
    const end = Math.max(lastColumn, Column + 5);
    const rest = cells.getCellRangeByPosition(Column + 1, Row, end, Row);
    const others = as("sheet$XCellRangesQuery", rest).queryContentCells(anyContent);
    const isFree = count(others) === 0;
    const whole = cells.getCellRangeByPosition(Column, Row, end, Row);
    if (isFree) as("util$XMergeable", whole).merge(true);
    return isFree;
  });
}

/**
 * The first cells whose text or formula matches.
 * @param {any} sheet
 * @param {string} pattern
 * @param {number} most
 */
function find(sheet, pattern, most) {
  const search = as("util$XSearchable", sheet);
  const wanted = search.createSearchDescriptor();
  wanted.setSearchString(pattern);
  set(wanted, { SearchRegularExpression: true });
  const found = search.findAll(wanted);
  return found ? listCells(found, most) : [];
}

/**
 * @param {any} ranges
 * @param {number} most
 * @returns {any[]}
 */
function listCells(ranges, most = Infinity) {
  const cells = as("sheet$XSheetCellRanges", ranges).getCells().createEnumeration();
  const list = [];
  while (list.length < most && cells.hasMoreElements()) list.push(cells.nextElement().get());
  return list;
}

/**
 * Where these cells lie, or those some columns after them.
 * @param {any} cells
 * @param {number} distance
 */
function getAddresses(cells, distance) {
  const addresses = as("sheet$XSheetCellRanges", cells).getRangeAddresses();
  return Array.from({ length: addresses.size() }, (_, index) => {
    const { StartColumn, EndColumn, ...rest } = addresses.get(index);
    return { ...rest, StartColumn: StartColumn + distance, EndColumn: EndColumn + distance };
  });
}

/**
 * @param {any} document
 * @param {any[]} addresses
 */
function collect(document, addresses) {
  const factory = as("lang$XMultiServiceFactory", document);
  const cells = factory.createInstance("com.sun.star.sheet.SheetCellRanges");
  const list = sequence("table$CellRangeAddress", addresses);
  as("sheet$XSheetCellRangeContainer", cells).addRangeAddresses(list, false);
  return as("sheet$XCellRangesQuery", cells);
}

/**
 * @param {any} sheet
 * @param {number} index
 */
function getColumn(sheet, index) {
  return as("table$XColumnRowRange", sheet).getColumns().getByIndex(index).get();
}

/**
 * @param {any} sheet
 * @param {number} index
 */
function getRow(sheet, index) {
  return as("table$XColumnRowRange", sheet).getRows().getByIndex(index).get();
}

/**
 * @param {any} document
 * @param {any} sheet
 * @param {string} name
 */
function addPageStyle(document, sheet, name) {
  const families = as("style$XStyleFamiliesSupplier", document).getStyleFamilies();
  const styles = as("container$XNameContainer", families.getByName("PageStyles").get());
  const factory = as("lang$XMultiServiceFactory", document);
  const style = factory.createInstance("com.sun.star.style.PageStyle");
  styles.insertByName(name, toAny(style));
  set(style, { Width: mostWidth, Height: mostHeight, HeaderIsOn: false, FooterIsOn: false });
  set(style, { LeftMargin: 0, RightMargin: 0, TopMargin: 0, BottomMargin: 0 });
  // Where a sheet is wider than a page, its rows go on with the next one.
  set(style, { PrintDownFirst: false });
  set(sheet, { PageStyle: name });
  return style;
}

/**
 * The pages that LibreOffice would write.
 * @param {any} document
 * @param {any[]} options
 */
function measure(document, ...options) {
  const pages = as("view$XRenderable", document);
  const settings = [toAny(document), sequence("beans$PropertyValue", options)];
  const list = Array.from({ length: pages.getRendererCount(...settings) }, (_, index) => {
    const page = toObject(pages.getRenderer(index, ...settings));
    return { cells: page.SourceRange, size: page.CalcPageContentSize };
  });
  // An empty document has a page without cells, and an empty sheet one that ends before it starts.
  return list.filter(({ cells }) => cells && cells.StartRow <= cells.EndRow);
}

// LibreOffice's objects as its bindings for JavaScript have them.

/**
 * An object by one of its interfaces, if it has that.
 * @param {string} name
 * @param {any} object
 */
function as(name, object) {
  return Module[`uno_Type_com$sun$star$${name}`].query(object);
}

/**
 * @param {string} type
 * @param {any[]} items
 */
function sequence(type, items) {
  return new Module[`uno_Sequence_com$sun$star$${type}`](items);
}

/**
 * @param {any} container
 * @returns {number}
 */
function count(container) {
  return as("container$XIndexAccess", container).getCount();
}

/**
 * @param {any} container
 * @returns {any[]}
 */
function toArray(container) {
  const items = as("container$XIndexAccess", container);
  return Array.from({ length: items.getCount() }, (_, index) => items.getByIndex(index).get());
}

/** @param {any} properties */
function toObject(properties) {
  const items = Array.from({ length: properties.size() }, (_, index) => properties.get(index));
  return Object.fromEntries(items.map(({ Name, Value }) => [Name, Value.get()]));
}

/** @param {any} value */
function toAny(value) {
  const { uno_Any: Any, uno_Type: Type } = Module;
  if (value instanceof Any) return value;
  if (typeof value === "boolean") return new Any(Type.Boolean(), value);
  if (typeof value === "number") return new Any(Type.Long(), value);
  if (typeof value === "string") return new Any(Type.String(), value);
  return new Any(Type.Interface("com.sun.star.uno.XInterface"), value);
}

/** @param {number} value */
function toShort(value) {
  return new Module.uno_Any(Module.uno_Type.Short(), value);
}

/**
 * @param {any} object
 * @param {string} name
 */
function get(object, name) {
  return as("beans$XPropertySet", object).getPropertyValue(name).get();
}

/**
 * @param {any} object
 * @param {Record<string, any>} values
 */
function set(object, values) {
  const properties = as("beans$XPropertySet", object);
  for (const [name, value] of Object.entries(values)) {
    properties.setPropertyValue(name, toAny(value));
  }
}
