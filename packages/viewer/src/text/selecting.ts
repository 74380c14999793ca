import { whenHeld } from "@paperlon/platform";
import type { PageGeometry } from "../layout/page-geometry.ts";
import type { Viewer } from "../viewer.ts";
import type { SelectableText } from "./selectable-text.ts";
import type { TextSelection } from "./text-selection.ts";

/** How long a finger rests on a word to select it, in milliseconds. */
const longPressTime = 500;

/** How far a mouse moves before it selects, in pixels: a little less than to move the view. */
const dragDistance = 4;

/** What hands do in these is their own business. */
const fields = "button:not([role=link]), input, select, textarea";

/**
 * Selects on one page what hands ask for: the word below a long press and those that the finger then
 * moves on to, or what a mouse is dragged over. Returns how to stop that.
 */
export function followSelecting(
  page: HTMLElement,
  selection: TextSelection,
  viewer: Viewer,
  geometry: PageGeometry,
  text: SelectableText,
): () => void {
  const { hands } = viewer;
  const { pageNumber } = geometry;
  const listeners = new AbortController();
  const { signal } = listeners;
  let stopWaiting: (() => void) | undefined;
  let isLongPress = false;
  /** How a mouse went down on text. */
  let mouseDown: PointerEvent | undefined;

  const claim = (event: PointerEvent, change: (event: PointerEvent) => void) => {
    const owner = selection.hold(change);
    if (!hands.claim(event, owner)) return false;
    owner.move(event);
    return true;
  };

  const press = (event: PointerEvent) => {
    const word = text.wordAt(viewer.locate(event, geometry));
    if (!word) return;
    isLongPress = claim(event, (next) => {
      const place = viewer.locate(next, geometry);
      // A finger may have pressed just beside the word, and rest there.
      const isStill = text.wordAt(place)?.start === word.start;
      const { start, end } = isStill ? word : text.wordBeside(place, word);
      selection.current = {
        pageNumber,
        text,
        start: Math.min(word.start, start),
        end: Math.max(word.end, end),
        hasHandles: true,
      };
    });
  };

  const drag = (event: PointerEvent, down: PointerEvent) => {
    const from = text.cursorAt(viewer.locate(down, geometry));
    claim(event, (next) => {
      const to = text.cursorAt(viewer.locate(next, geometry));
      const [start, end] = from < to ? [from, to] : [to, from];
      selection.current =
        start < end ? { pageNumber, text, start, end, hasHandles: false } : undefined;
    });
  };

  page.addEventListener(
    "pointerdown",
    (event) => {
      stopWaiting?.();
      isLongPress = false;
      mouseDown = undefined;
      const isForText = viewer.canSelectText && !(event.target as Element).closest(fields);
      if (!isForText || event.button !== 0) return;
      if (event.pointerType !== "mouse") {
        stopWaiting = whenHeld(longPressTime, () => press(event));
        return;
      }
      if (text.isText(viewer.locate(event, geometry))) mouseDown = event;
    },
    { signal },
  );
  page.addEventListener(
    "pointermove",
    (event) => {
      if (event.pointerType !== "mouse") return;
      if (event.buttons === 0) {
        const isText = viewer.canSelectText && text.isText(viewer.locate(event, geometry));
        page.style.cursor = isText ? "text" : "";
      } else if (mouseDown && distance(mouseDown, event) >= dragDistance) {
        drag(event, mouseDown);
        mouseDown = undefined;
      }
    },
    { signal },
  );
  page.addEventListener(
    "click",
    // A link below follows taps alone.
    (event) => isLongPress && event.detail > 0 && event.stopPropagation(),
    { signal, capture: true },
  );
  return () => {
    stopWaiting?.();
    listeners.abort();
  };
}

function distance(from: PointerEvent, to: PointerEvent): number {
  return Math.hypot(to.clientX - from.clientX, to.clientY - from.clientY);
}
