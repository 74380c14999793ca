/** Languages whose fonts are too large to be in every file: simplified and traditional Chinese, … */
export type FontLanguage = "sc" | "tc" | "jp" | "kr";

/** "common" has the letters of most languages that need no font of their own. */
export type FontName = FontLanguage | "common";

/** Where the host serves a font. */
export const fontAddress = (name: FontName) => `/fonts/${name}`;
