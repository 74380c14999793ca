// Gives each sheet pages as large as what is on it.
import { as, get, Module, set, toAny, toObject, toSequence, toShort } from "../uno.mjs";
import { getColumns } from "./cells.mjs";

// All sizes are in hundredths of a millimetre.

/** A phone shows a page of this width in its real size. */
export const phoneWidth = 10_600;
const leastHeight = 700;

/** On wider pages, texts would be too small at any zoom. */
const mostWidth = 170_000;

/** Not even the lowest rows become more than LibreOffice paints on one page. */
const mostHeight = 200_000;

/**
 * Has each sheet on the largest pages for now. Gives their styles.
 * @param {any} document
 * @param {any[]} sheets
 */
export function enlargePages(document, sheets) {
  const families = as("style$XStyleFamiliesSupplier", document).getStyleFamilies();
  const styles = as("container$XNameContainer", families.getByName("PageStyles").get());
  const factory = as("lang$XMultiServiceFactory", document);
  return sheets.map((sheet, index) => {
    const PageStyle = `Screen ${index}`;
    const style = factory.createInstance("com.sun.star.style.PageStyle");
    styles.insertByName(PageStyle, toAny(style));
    set(style, { Width: mostWidth, Height: mostHeight, HeaderIsOn: false, FooterIsOn: false });
    set(style, { LeftMargin: 0, RightMargin: 0, TopMargin: 0, BottomMargin: 0 });
    // Where a sheet is wider than a page, its rows go on with the next one.
    set(style, { PrintDownFirst: false });
    set(sheet, { PageStyle });
    setPrintAreas(sheet, []);
    return style;
  });
}

/**
 * The cells with anything on them, for each sheet that has some.
 * @param {any} document
 */
export function findUsedCells(document) {
  const State = Module.uno_Type_com$sun$star$beans$PropertyState.DIRECT_VALUE;
  const single = { Name: "SinglePageSheets", Value: toAny(true), Handle: 0, State };
  return measure(document, single).map(({ cells }) => cells);
}

/**
 * Makes the pages no larger than they have to be.
 * @param {any} document
 * @param {any[]} sheets
 * @param {any[]} styles
 */
export function fitPages(document, sheets, styles) {
  // Pages reach as far as the texts that run past the last column, if they run to the right.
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
    const last = getColumns(sheet).getByIndex(EndColumn).get();
    set(last, { Width: get(last, "Width") + room });
    const below = own.filter(({ cells }) => cells.StartColumn === StartColumn);
    const height = below.reduce((sum, { size }) => sum + size.Height, 0);
    // Pages of the same height, and a little more, as they end between rows.
    const share = below.length > 1 ? Math.ceil((height / below.length) * 1.01) : height;
    set(styles[index], {
      Width: Math.max(width + room, phoneWidth),
      Height: Math.max(share, leastHeight),
    });
  }
}

/**
 * The pages that LibreOffice would write.
 * @param {any} document
 * @param {any[]} options
 * @returns {{ cells: import("./cells.mjs").Area, size: { Width: number, Height: number } }[]}
 */
function measure(document, ...options) {
  const pages = as("view$XRenderable", document);
  const settings = [toAny(document), toSequence("beans$PropertyValue", options)];
  const list = Array.from({ length: pages.getRendererCount(...settings) }, (_, index) => {
    const page = toObject(pages.getRenderer(index, ...settings));
    return { cells: page.SourceRange, size: page.CalcPageContentSize };
  });
  // An empty document has a page without cells, and an empty sheet one that ends before it starts.
  return list.filter(({ cells }) => cells && cells.StartRow <= cells.EndRow);
}

/**
 * @param {any} sheet
 * @param {import("./cells.mjs").Area[]} areas
 */
function setPrintAreas(sheet, areas) {
  as("sheet$XPrintAreas", sheet).setPrintAreas(toSequence("table$CellRangeAddress", areas));
}
