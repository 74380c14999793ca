// ISO 32000-2, 12.7: field flags.

/** Bits of a field's /Ff. Some mean different things for different kinds of field. */
export const FieldFlags = {
  readOnly: 1 << 0,
  required: 1 << 1,
  noExport: 1 << 2,
  multiline: 1 << 12,
  password: 1 << 13,
  noToggleToOff: 1 << 14,
  radio: 1 << 15,
  pushButton: 1 << 16,
  combo: 1 << 17,
  edit: 1 << 18,
  fileSelect: 1 << 20,
  multiSelect: 1 << 21,
  comb: 1 << 24,
  radiosInUnison: 1 << 25,
} as const;

/** Whether a text field is parted into cells: of the looks that its flags may ask for, that one comes last. */
export function isComb(flags: number): boolean {
  const { comb, multiline, password, fileSelect } = FieldFlags;
  return (flags & (comb | multiline | password | fileSelect)) === comb;
}
