/** What decides where the letters of a field stand. */
const layout = [
  "position",
  "left",
  "top",
  "width",
  "height",
  "transform",
  "box-sizing",
  "padding",
  "border-style",
  "border-width",
  "font-family",
  "font-size",
  "font-style",
  "font-weight",
  "letter-spacing",
  "line-height",
  "text-align",
  "direction",
  "unicode-bidi",
];

/** Where in the window the caret of a text field is: browsers don't tell, so a copy of the text is laid out. */
export function findCaret(field: HTMLInputElement | HTMLTextAreaElement): DOMRect {
  const { value, selectionStart, selectionEnd, selectionDirection } = field;
  const place = (selectionDirection === "backward" ? selectionStart : selectionEnd) ?? value.length;
  const text = field.type === "password" ? "•".repeat(value.length) : value;
  const copy = document.createElement("div");
  const style = getComputedStyle(field);
  for (const name of layout) copy.style.setProperty(name, style.getPropertyValue(name));
  copy.style.visibility = "hidden";
  copy.style.overflow = "hidden";
  copy.style.overflowWrap = "break-word";
  copy.style.whiteSpace = field instanceof HTMLTextAreaElement ? "pre-wrap" : "pre";
  const caret = document.createElement("span");
  // Has no width and ends no word, but a line of its own behind the last break.
  caret.textContent = "\u2060";
  copy.append(text.slice(0, place), caret, text.slice(place));
  field.after(copy);
  copy.scrollTo(field.scrollLeft, field.scrollTop);
  const bounds = caret.getBoundingClientRect();
  copy.remove();
  return bounds;
}
