// ISO 32000-2, 7.6: user access permissions.

import { PdfArgumentError } from "../errors.ts";

/** What a reader may do with a protected document, with the bit of /P that stands for it. */
const permissionBits = {
  none: 0,
  print: 4,
  editContent: 8,
  copyContent: 16,
  editAnnotations: 32,
  fillFields: 256,
  accessibilityCopyContent: 512,
  assembleDocument: 1024,
  fullQualityPrint: 2048,
} as const;

export type PdfPermissionsFlags = keyof typeof permissionBits;

const flags = Object.keys(permissionBits) as PdfPermissionsFlags[];

export function toPermissionBits(permissions: readonly PdfPermissionsFlags[]): number {
  return permissions.reduce((bits, flag) => bits | permissionBits[flag], 0);
}

export function fromPermissionBits(bits: number): PdfPermissionsFlags[] {
  const set = flags.filter((flag) => bits & permissionBits[flag]);
  return set.length > 0 ? set : ["none"];
}

export function isEverything(permissions: readonly PdfPermissionsFlags[]): boolean {
  return toPermissionBits(permissions) === toPermissionBits(flags);
}

/** The permissions of a document, to look at. */
export class PdfPermissions {
  readonly #flags: () => readonly PdfPermissionsFlags[];

  /** @internal */
  constructor(flags: () => readonly PdfPermissionsFlags[]) {
    this.#flags = flags;
  }

  get count(): number {
    return this.#flags().length;
  }

  at(index: number): PdfPermissionsFlags {
    const flag = this.#flags()[index];
    if (!flag) throw new PdfArgumentError("Index out of range", { name: "index", value: index });
    return flag;
  }
}
