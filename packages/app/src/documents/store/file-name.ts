/** Whether a name holds a character that file systems refuse. */
export function hasSpecialCharacter(text: string): boolean {
  return /[\\/:*?"<>|]/.test(text.trim());
}

/** The last part of a path. */
export function baseName(path: string): string {
  return path.slice(path.lastIndexOf("/") + 1);
}

/** A text as it is compared with others, in whatever case and however its accents are stored. */
export function fold(text: string): string {
  return text.normalize().toLowerCase();
}
