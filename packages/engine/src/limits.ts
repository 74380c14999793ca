/** How far the engine follows what a file claims: each limit with its reason, in the order of the engine's rooms. */

/** Parents, kids and nested containers: sound files stay below 100; recursion is safe well above this. */
export const maxNesting = 500;

/** Bytes of a file that is written: more than a typed array may hold everywhere. */
export const maxFileBytes = 2 ** 31 - 1;

/** Object numbers: the largest that the PDF standard lets a reader expect. */
export const maxObjectNumber = 8_388_607;

/** Bytes of all cross-reference streams but the newest: enough to name every possible object some times over. */
export const maxOlderSectionBytes = 2 ** 25;

/**
 * Bytes that all object streams of a file may decode to together; they stay in memory while the file is open. Sound ones
 * decode to ten times their length, and short ones to more.
 */
export const maxObjectStreamBytes = (fileLength: number) =>
  Math.min(2 ** 29, 2 ** 25 + 32 * fileLength);

/** How often all bytes of an object stream are read: once as a rule, but its objects may all begin at the same place. */
export const maxPackedReadings = 4;

/**
 * Entries of arrays and dictionaries that a file may multiply, by packing them or by sharing them: so many in any file,
 * and more for each of its bytes. Sound files have less than two a byte, and in memory one takes up to 400 bytes.
 */
export const entryAllowance = (fileLength: number) => 2 ** 22 + 4 * fileLength;

/** Bytes that decoding one stream may take: room for a poster-sized colour scan, none for a decompression bomb. */
export const maxDecodedBytes = 2 ** 28;

/** The same for a stream of a given length. One filter alone does no more, but several in a row would multiply. */
export const maxUnpackedBytes = (length: number) =>
  Math.min(maxDecodedBytes, 2 ** 20 + 2048 * length);

/** Bytes of metadata or form data in XML: a thumbnail fits in; once parsed they take many times as much memory. */
export const maxXmlBytes = 2 ** 22;

/** Tags in such data: 100,000 fields have 400,000. */
export const maxXmlTags = 2 ** 19;

/** Declarations of namespaces there: metadata with a long history have some hundreds. */
export const maxXmlNamespaces = 2 ** 12;

/** Entries of the page tree, its nodes included: nodes may share their list of kids, and then multiply. */
export const maxPageTreeEntries = 2 ** 20;

/** Places where pages come again that a file has already: each costs it a few bytes, and a copy as much as any page. */
export const maxRepeatedPages = 50_000;

/** Content streams of one page: usual ones have up to 10, and a drawing made in steps some hundreds. */
export const maxContentStreams = 2 ** 14;

/** Layers that a page is loaded with: detailed drawings have some hundreds, and all pages may share them. */
export const maxPageLayers = 1000;

/** Names of fonts, pictures and the like that the pages of a document get copies of when they are drawn on. */
export const maxCopiedResources = 2 ** 23;

/** Operands of one operator that are kept: the longest ones, of a colour with many parts, have 33. */
export const maxOperands = 1000;

/** Bytes of content that are read for the text of one page, each form counted as often as it is drawn. */
export const maxPageContentBytes = 2 ** 26;

/** Operators that are read for the text of one page: a detailed map has a million. */
export const maxPageOperators = 2 ** 23;

/** Character maps of one TrueType font, of which usual ones have up to 10. */
export const maxFontMaps = 100;

/** Pictures of letters that no font has, which a document gets: a novel has 20,000 different words. */
export const maxLetterPictures = 2 ** 15;

/** Characters, or options, of one form field or annotation that are drawn: a page has room for as many at 4 points. */
export const maxFieldLength = 50_000;

/** Fields of one name that are asked for what they share; as a rule the first one knows. */
export const maxNamesakes = 100;

/** Cells that a form field is parted into: more of them are too narrow to be seen, and any number of fields may ask. */
export const maxCells = 500;

/** Bytes of what is drawn for the annotations of one page: waves and clouds take thousands of times what names them. */
export const maxDrawnBytes = 2 ** 25;

/** Glyphs on one page: a sheet of newspaper has 50,000. */
export const maxPageGlyphs = 2 ** 18;

/** Forms drawn inside each other: sound files stay below 10. */
export const maxFormDepth = 30;

/** Fonts of one page: a catalogue of fonts shows 100. */
export const maxPageFonts = 1000;

/** Bytes of the character maps of all fonts on one page: a hundred fonts have 5 MB as a rule. */
export const maxPageMapBytes = 2 ** 25;

/** Bytes of a font's character map: one for all of Unicode's first plane takes 1 MB. */
export const maxCharacterMapBytes = 2 ** 22;

/** Ranges that say how long a font's codes are: usual maps have up to 8, and each code that is shown is tried on all. */
export const maxCodeSpaces = 100;

/** Ranges of codes in one character map; each code that a page shows is looked up in all of them. */
export const maxCodeRanges = 10_000;

/** Widths, or names, that are read of one font: it has 65,536 glyphs at most. */
export const maxFontEntries = 2 ** 17;

/** Characters in the name of a glyph, as the PDF standard has it. */
export const maxGlyphName = 127;

/** Characters that one glyph stands for: the longest joined form of Arabic has 18. */
export const maxGlyphCharacters = 32;
