/** What stays free between a text and the sheet in which it is written, in pixels. */
const margin = 20;

/**
 * Lifts the pages of the editor as far as a sheet and the keyboard below it cover the frame in which a
 * text is written, whenever that changes. Returns how to let go of them.
 */
export function liftPages(frame: HTMLElement, dialog: HTMLElement): () => void {
  const pages = frame.closest<HTMLElement>("[data-pages]")!;
  const sheet = dialog.parentElement!;
  const overlay = sheet.parentElement!;
  const lift = () => {
    const { top } = pages.getBoundingClientRect();
    const text = frame.getBoundingClientRect();
    // Where they are without what moves them.
    const start = pages.offsetParent!.getBoundingClientRect().top + pages.offsetTop;
    const keyboard = Number.parseFloat(getComputedStyle(overlay).paddingBottom);
    const end = overlay.getBoundingClientRect().bottom - keyboard - sheet.offsetHeight;
    const covered = start + text.bottom - top + margin - end;
    // What lies further down than they reach, as after turning the phone, can't be lifted into sight.
    const room = text.top < top + pages.offsetHeight ? text.top - top - margin : 0;
    pages.style.translate = `0 ${-Math.max(0, Math.min(covered, room))}px`;
  };
  const observer = new ResizeObserver(lift);
  for (const element of [overlay, sheet, frame]) observer.observe(element);
  return () => {
    observer.disconnect();
    pages.style.translate = "";
  };
}
