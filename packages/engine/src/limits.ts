/** How far the engine follows what a file claims. Each limit stands here with its reason. */

/** Parents, kids and nested containers: sound files stay below 100; recursion is safe well above this. */
export const maxNesting = 500;

/** Bytes that decoding one stream may take: room for a poster-sized colour scan, none for a decompression bomb. */
export const maxDecodedBytes = 2 ** 28;

/** Object numbers: the largest that the PDF standard lets a reader expect. */
export const maxObjectNumber = 8_388_607;

/** Bytes that all object streams of a file may decode to together; they stay in memory while the file is open. */
export const maxObjectStreamBytes = 2 ** 29;

/** Bytes of metadata or form data in XML: a thumbnail fits in; once parsed they take many times as much memory. */
export const maxXmlBytes = 2 ** 22;

/** Characters, or options, of one form field or annotation that are drawn: more than a page has room for. */
export const maxFieldLength = 10_000;
