import { PdfPoint } from "@paperlon/engine";
import type { ViewMotion } from "./scrolling/view-motion.ts";

/** How far a wheel scrolls when it counts in lines. */
const lineHeight = 40;

/** Hands the element's touches, clicks, wheel and keys to the motion; returns how to stop that. */
export function followHands(element: HTMLElement, motion: ViewMotion): () => void {
  const listeners = new AbortController();
  const { signal } = listeners;

  const locate = ({ clientX, clientY }: MouseEvent) => {
    const { left, top } = element.getBoundingClientRect();
    return new PdfPoint(clientX - left, clientY - top);
  };
  const read = (event: PointerEvent) => {
    const { x, y } = locate(event);
    return { id: event.pointerId, type: event.pointerType, x, y, time: event.timeStamp };
  };

  element.addEventListener(
    "pointerdown",
    (event) => {
      if (event.button !== 0) return;
      element.focus({ preventScroll: true });
      motion.pointerDown(read(event));
    },
    { signal },
  );
  element.addEventListener(
    "pointermove",
    (event) => {
      motion.pointerMove(read(event));
      // Only from here on: a captured pointer would take the clicks from what lies on the pages.
      if (motion.isDragging && event.buttons) element.setPointerCapture(event.pointerId);
    },
    { signal },
  );
  // Until it drags, a pointer may leave the element and end elsewhere.
  const everywhere = { signal, capture: true };
  addEventListener("pointerup", (event) => motion.pointerUp(read(event)), everywhere);
  addEventListener("pointercancel", (event) => motion.pointerCancel(read(event)), everywhere);
  element.addEventListener(
    "wheel",
    (event) => {
      event.preventDefault();
      const unit = [1, lineHeight, element.clientHeight][event.deltaMode];
      if (event.ctrlKey) motion.wheelZoom(event.deltaY * unit, locate(event));
      else motion.wheel(event.deltaX * unit, event.deltaY * unit);
    },
    { signal, passive: false },
  );
  element.addEventListener(
    "keydown",
    (event) => {
      if (event.target !== element || event.altKey) return;
      if (motion.key(event.key, event.ctrlKey || event.metaKey, event.shiftKey)) {
        event.preventDefault();
      }
    },
    { signal },
  );
  return () => listeners.abort();
}
