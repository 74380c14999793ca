// Has LibreOffice calculate what nobody did.
import { as, count, create, Module, toObject } from "../uno.mjs";
import { listCells, query, results } from "./cells.mjs";

/** Functions that this LibreOffice can't call, unless they give whole numbers. */
const addInFunction = /\.ADDIN\./;
/** Those that give texts. */
const addInText = /\.GET(\w+2(BIN|HEX|OCT)|COMPLEX|IM\w+)\(/;

/**
 * Shows what was saved where LibreOffice can't have the same.
 * @param {any} document
 * @param {any[]} sheets
 */
export function calculate(document, sheets) {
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
    (sheet) => count(query(sheet).queryFormulaCells(results.any)) > 0,
  );
  const saved = calculated.map((sheet) => {
    const cells = as("sheet$XSpreadsheet", sheet).createCursor();
    as("sheet$XUsedAreaCursor", cells).gotoEndOfUsedArea(true);
    return as("sheet$XCellRangeData", cells).getDataArray();
  });
  calculation.enableAutomaticCalculation(true);
  if (isUncalculated) calculation.calculateAll();
  for (const [index, sheet] of calculated.entries()) {
    for (const cell of listCells(query(sheet).queryFormulaCells(results.errors))) {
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
  const file = create("packages$zip$ZipFileAccess$$createWithURL", url);
  const parts = as("container$XNameAccess", file);
  if (!parts.hasByName(name)) return "";
  const bytes = new Module.uno_InOutParam_sequence_byte();
  const length = as("io$XInputStream", parts.getByName(name).get()).readBytes(bytes, 1_000_000);
  return Array.from({ length }, (_, at) => String.fromCharCode(bytes.val.get(at))).join("");
}
