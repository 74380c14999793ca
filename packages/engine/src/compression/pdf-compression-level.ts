/**
 * Names the six compression settings, from none to the strongest, as strings.
 */
export type PdfCompressionLevel =
  "none" | "bestSpeed" | "belowNormal" | "normal" | "aboveNormal" | "best";
