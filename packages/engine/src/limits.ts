/** How far the engine follows what a file claims. Each limit stands here with its reason. */

/** Parents, kids and nested containers: sound files stay below 100; recursion is safe well above this. */
export const maxNesting = 500;

/** Bytes that decoding one stream may take: room for a poster-sized colour scan, none for a decompression bomb. */
export const maxDecodedBytes = 2 ** 28;

/** Object numbers: the largest that the PDF standard lets a reader expect. */
export const maxObjectNumber = 8_388_607;

/**
 * A string without its end runs to the end of the file. Once a file had one, others are cut here, so that reading
 * many such objects does not take the file's length each time.
 */
export const maxDoubtfulString = 2 ** 16;

/** Bytes that all object streams of a file may decode to together; they stay in memory while the file is open. */
export const maxObjectStreamBytes = 2 ** 29;
