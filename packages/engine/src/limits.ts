/** How far the engine follows what a file claims. Each limit stands here with its reason. */

/** Parents, kids and nested containers: sound files stay below 100; recursion is safe well above this. */
export const maxNesting = 500;

/** Bytes that decoding one stream may take: room for a poster-sized colour scan, none for a decompression bomb. */
export const maxDecodedBytes = 2 ** 28;
