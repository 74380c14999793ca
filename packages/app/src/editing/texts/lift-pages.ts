/** What stays free between a text and the sheet in which it is written, in pixels. */
const margin = 20;

/**
 * Lifts the pages of the editor as far as a sheet and the keyboard below it cover what is written on
 * them, whenever that changes. Returns how to let go of them.
 */
export function liftPages(dialog: HTMLElement): () => void {
  const sheet = dialog.parentElement!;
  const overlay = sheet.parentElement!;
  let letGo = () => {};
  const start = () => {
    const frame = document.querySelector("[data-frame]");
    const pages = frame?.closest<HTMLElement>("[data-pages]");
    if (!frame || !pages) return;
    // Its page may come after the sheet.
    arrival.disconnect();
    letGo = follow(frame, pages, sheet, overlay);
  };
  const arrival = new MutationObserver(start);
  arrival.observe(document.body, { childList: true, subtree: true });
  start();
  return () => {
    arrival.disconnect();
    letGo();
  };
}

function follow(frame: Element, pages: HTMLElement, sheet: HTMLElement, overlay: HTMLElement) {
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
