// ISO 32000-2, 12.5.3: annotation flags.

import type { PdfDictionary } from "../primitives/index.ts";

/** What each flag adds to an annotation's /F. */
const flagBits = {
  defaultFlag: 0,
  invisible: 1,
  hidden: 2,
  print: 4,
  noZoom: 8,
  noRotate: 16,
  noView: 32,
  readOnly: 64,
  locked: 128,
  toggleNoView: 256,
} as const;

/** How viewers treat an annotation; "defaultFlag" stands alone and says that nothing is special. */
export type PdfAnnotationFlags = keyof typeof flagBits;

const flagNames = Object.keys(flagBits) as PdfAnnotationFlags[];
const knownBits = flagNames.reduce((bits, flag) => bits | flagBits[flag], 0);

export function hasFlag(annotation: PdfDictionary, flag: PdfAnnotationFlags): boolean {
  return (annotation.getInt("F") & flagBits[flag]) !== 0;
}

/** Whether people are to see an annotation on the screen. */
export function isShown(annotation: PdfDictionary): boolean {
  return !hasFlag(annotation, "hidden") && !hasFlag(annotation, "noView");
}

/** Empty when the annotation has no /F. */
export function readFlags(annotation: PdfDictionary): PdfAnnotationFlags[] {
  if (annotation.getNumber("F") === 0) return ["defaultFlag"];
  return flagNames.filter((flag) => hasFlag(annotation, flag));
}

/** Leaves the bits alone that have no name here. */
export function writeFlags(annotation: PdfDictionary, flags: readonly PdfAnnotationFlags[]): void {
  const others = annotation.getInt("F") & ~knownBits;
  const bits = flags.reduce((sum, flag) => sum | flagBits[flag], others);
  if (bits !== annotation.getNumber("F")) annotation.setNumber("F", bits);
}
