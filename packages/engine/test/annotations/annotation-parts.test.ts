/*
 * Checks how single entries of an annotation dictionary are read and written: flags, colours,
 * borders and appearances. Each test parses a short piece of PDF syntax into a dictionary, with no
 * page or document around it, and hands it to the reader or wrapper in question. Tests that write
 * then look into the same dictionary, since changes go straight to it.
 */
import { expect, test } from "vitest";
import { readColor } from "../../src/annotations/annotation-entries.ts";
import { readFlags, writeFlags } from "../../src/annotations/annotation-flags.ts";
import { PdfAnnotationBorder } from "../../src/annotations/pdf-annotation-border.ts";
import { PdfAppearance } from "../../src/annotations/pdf-appearance.ts";
import { PdfTemplate } from "../../src/graphics/pdf-template.ts";
import { parseDictionary, plain } from "../io/loaded-file.ts";

const annotation = (entries: string) => parseDictionary(`<<${entries}>>`);

// Flags are bits: 6 is 2 + 4, hidden and print. In 516, which is 512 + 4, the 512 has no name here
// and is passed over.
test.each([
  ["", []],
  ["/F 0", ["defaultFlag"]],
  ["/F 6", ["hidden", "print"]],
  ["/F 516", ["print"]],
  ["/F /Print", []],
])("the flags in '%s' are %j", (entries, flags) => {
  expect(readFlags(annotation(entries))).toEqual(flags);
});

test("new flags leave unknown ones alone", () => {
  // 514 is 512 + 2. The 2 for hidden goes because it isn't in the new list, while the 512 has no
  // name and must survive.
  const changed = annotation("/F 514");
  writeFlags(changed, ["locked", "print"]);
  expect(changed.getInt("F")).toBe(512 + 128 + 4);
});

// The count of numbers decides the colour space: one is grey, three are RGB, four are CMYK. Shares
// are held between 0 and 1, so 7 gives 255 and -1 gives 0, and .5 is rounded up from 127.5.
test.each([
  ["/C[1 0 0]", [255, 0, 0]],
  ["/C[.5]", [128, 128, 128]],
  ["/C[0 0 0 1]", [0, 0, 0]],
  ["/C[]", undefined],
  ["/C[1 0]", undefined],
  ["/C[/Red 0 0]", undefined],
  ["/C[7 -1 0]", [255, 0, 0]],
])("the colour in '%s' is %j", (entries, channels) => {
  const color = readColor(annotation(entries), "C");
  expect(color && [color.r, color.g, color.b]).toEqual(channels);
});

// Where BS is a dictionary, Border has no say: the fourth case is 1 wide, not 2, since its BS
// names no width. A BS of another type is passed over.
test.each([
  ["", 1, "solid", []],
  ["/Border[0 0 2]", 2, "solid", []],
  ["/Border[0 0 2[3 1]]", 2, "dashed", [3, 1]],
  ["/Border[0 0 2]/BS<</S/D/D[4]>>", 1, "dashed", [4]],
  ["/BS<</W 3/S/B>>", 3, "beveled", []],
  ["/BS<</W -3/S/Other/D[0 0]>>", 0, "solid", []],
  ["/BS[1]/Border<<>>", 1, "solid", []],
])("the border in '%s' is %d wide, %s, with the dashes %j", (entries, width, style, dashes) => {
  const source = annotation(entries);
  const border = new PdfAnnotationBorder(source);
  expect([border.width, border.borderStyle, border.dashArray]).toEqual([width, style, dashes]);
  expect(source.changed).toBe(false);
});

test("a changed border keeps what else is said of it", () => {
  const changed = annotation("/Border[1 2 3[4 5]]");
  const border = new PdfAnnotationBorder(changed);
  border.width = 2.5;
  // The width goes into both entries, so that readers of either one agree. The corner radii 1 and
  // 2 and the dashes are carried along.
  expect(plain(changed)).toEqual({
    Border: [1, 2, 2.5, [4, 5]],
    BS: { W: 2.5, S: "/D", D: [4, 5] },
  });
  expect([border.width, border.borderStyle, border.horizontalRadius]).toEqual([2.5, "dashed", 1]);
});

test("a new look replaces all others, and the look in the present state is read", () => {
  const box = annotation("/AS/On/AP<</N<</On null>>/R null>>");
  const appearance = new PdfAppearance(box);
  expect(appearance.normal).toBeUndefined();
  appearance.normal = new Map([
    ["Off", new PdfTemplate(1, 1)],
    ["On", new PdfTemplate(2, 2)],
  ]);
  appearance.pressed = new PdfTemplate(3, 3);
  expect(appearance.normal?.size.width).toBe(2);
  expect(appearance.pressed?.size.width).toBe(3);
  // R is gone although nobody set it: a rollover look from before would not match the new ones.
  expect([...box.getDictionary("AP")!.entries()].map(([key]) => key)).toEqual(["N", "D"]);
});
