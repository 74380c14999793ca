/** Whether a name holds a character that file systems refuse. */
export function hasSpecialCharacter(text: string): boolean {
  return /[\\/:*?"<>|]/.test(text.trim());
}

/** The last part of a path. */
export function baseName(path: string): string {
  return path.slice(path.lastIndexOf("/") + 1);
}
