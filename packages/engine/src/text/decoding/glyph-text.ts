// ISO 32000-2, 9.10.2: mapping character codes to Unicode values.

import { maxGlyphName } from "../../limits.ts";
import { glyphNames } from "./glyph-list.ts";

/** Names that the Adobe Glyph List lacks, most of them from symbol fonts, each after the code of its character. */
const otherNames = [
  "0020 space6 0026 ampersandbld ampersandit ampersanditaldm ampersanditlc ampersandsandm ",
  "ampersandsans 002D hyphen5 negationslash 00A4 currency1 00AB guillemotleft4 00B7 circle2 00BB ",
  "guillemotright4 0950 om 2022 bullet3 circle4 203D interrobang interrobangdm interrobangsans ",
  "interrobngsandm 21E6 bleft 21E7 bup 21E8 bright 21E9 bdown 21F3 bupdown 2311 cuspopen1 2314 ",
  "circlex circlexbld 2316 registercircle 2318 command 231B hourglass 2328 keyboard 2353 escape ",
  "2460 onesans 2461 twosans 2462 threesans 2463 foursans 2464 fivesans 2465 sixsans 2466 ",
  "sevensans 2467 eightsans 2468 ninesans 2469 tensans 24EA zerosans 24FF zerosansinv 25A0 ",
  "square6 25A1 box3 25AA square2 square4 25AB bdash2 25AD bdash1 25C6 rhombus6 25C9 ringbutton2 ",
  "25CB ring2 25CE target 25CF circle6 25FB box2 2605 circlestar pentastar2 260E telephonesolid ",
  "260F telephone 2611 boxcheck boxcheckbld 2612 boxx boxxbld boxxmarkbld 261A handptlftsld1 ",
  "261B handptrtsld1 261C handptleft handptlft1 261D handptup handptup1 261E handptright ",
  "handptrt1 261F handptdown handptdwn1 2620 skullcrossbones 262A crescentstar 2638 wheel 2639 ",
  "frownface 263C sunshine 2648 aries 2649 taurus 264A gemini 264B cancer 264C leo 264D virgo ",
  "264E libra 264F scorpio 2650 saggitarius 2651 capricorn 2652 aquarius 2653 pisces 2690 flag ",
  "2701 scissorscutting 2702 scissors 2704 scissorsoutline 2706 telhandsetcirc 2707 tapereel ",
  "2708 airplane 270C handv 270D handwrite 270F pencil 2713 check checkbld 2717 xmark xmarkbld ",
  "271E crossshadow 2720 crossmaltese 2721 starofdavid 2726 crosstar2 2730 starshadow 2734 ",
  "octastar2 2735 octastar4 2736 hexstar2 2739 dodecastar3 273F rosettesolid 2740 rosette 2744 ",
  "snowflake 274D circleshadowdwn 2751 boxshadowdwn 2752 boxshadowup 2756 xrhombus 275D ",
  "quotedbllftbld 275E quotedblrtbld 2776 onesansinv 2777 twosansinv 2778 threesansinv 2779 ",
  "foursansinv 2794 barb4right 27A2 head2right 27B2 circleright 27E1 cuspopen 29B8 prohibit ",
  "prohibitbld 29EB lozenge6 2B00 bnw 2B01 bne 2B02 bse 2B03 bsw 2B04 bleftright 2B25 rhombus4 ",
  "2B27 lozenge4 3008 angbracketleft 3009 angbracketright 1F453 readingglasses 1F4A7 droplet ",
  "1F4D6 book 1F4DE telhandset 1F514 bell 1F582 envelopeback 1F6A9 pennant ",
].join("");

/**
 * Stays undefined until the first call of glyphText, which fills it once; later calls share the
 * same map.
 */
let characters: Map<string, string> | undefined;

/** The text that a glyph's name stands for; undefined when the name says nothing. */
export function glyphText(name: string): string | undefined {
  characters ??= readNames();
  const known = characters.get(name);
  // A listed name wins over the patterns below, whatever its length.
  if (known !== undefined) return known;
  // Comes before the patterns and the splitting, so the limit also bounds how many parts a name
  // can be split into.
  if (name.length > maxGlyphName) return undefined;
  // Two or more groups of four digits, each a UTF-16 unit: "uni00660069" gives "fi", and a
  // surrogate pair in two groups joins into one character. A single group is left to the next
  // pattern.
  if (/^uni(?:[0-9A-F]{4}){2,}$/i.test(name)) {
    return name.slice(3).replace(/.{4}/g, (unit) => String.fromCharCode(Number.parseInt(unit, 16)));
  }
  const digits = /^(?:uni([0-9A-F]{4})|u([0-9A-F]{4,6}))$/i.exec(name);
  if (digits) {
    const code = Number.parseInt(digits[1] ?? digits[2], 16);
    // Six digits can reach 0xffffff, but String.fromCodePoint throws above 0x10ffff. Zero counts
    // as no text.
    return code > 0 && code <= 0x10ffff ? String.fromCodePoint(code) : undefined;
  }
  // "a_b.alt" is one glyph for a and b, in another form.
  const parts = name.replace(/(.)\..*$/, "$1").split("_");
  // Nothing was split or cut off, so the name is unknown. Without this check the function would
  // call itself with the same name forever. ".notdef" ends here too, because a suffix is cut only
  // after at least one character.
  if (parts.length === 1 && parts[0] === name) return undefined;
  const texts = parts.map(glyphText);
  // One unknown part makes the whole name unknown, so no text comes out with a letter missing.
  return texts.includes(undefined) ? undefined : texts.join("");
}

/**
 * Reads two lists of different form into one map. The second is read last, so its character
 * replaces the first list's for a name in both.
 */
function readNames(): Map<string, string> {
  const names = new Map<string, string>();
  let next = 0;
  for (const word of glyphNames.trim().split(" ")) {
    // Names after a code count up from it: "0041 A B" would give A 0x41 and B 0x42.
    if (/^[0-9A-F]{4}$/.test(word)) next = Number.parseInt(word, 16);
    else names.set(word, String.fromCharCode(next++));
  }
  let character = "";
  // Here names after a code share it: "bullet3" and "circle4" both become U+2022. The list ends in
  // a blank, which without trim would add an empty name.
  for (const word of otherNames.trim().split(" ")) {
    if (/^[0-9A-F]{4,5}$/.test(word)) character = String.fromCodePoint(Number.parseInt(word, 16));
    else names.set(word, character);
  }
  return names;
}
