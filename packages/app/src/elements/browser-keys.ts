type HeldKey = Pick<KeyboardEvent, "key" | "altKey" | "ctrlKey" | "metaKey">;

/** Whether a key is the browser's by what it is held with: Alt and an arrow lead back, Ctrl and Page Up to a tab. */
export function isForBrowser({ key, altKey, ctrlKey, metaKey }: HeldKey): boolean {
  return altKey || metaKey || (ctrlKey && key.startsWith("Page"));
}
