import { PdfPoint } from "@paperlon/engine";
import { orientation } from "@paperlon/platform";
import { useLayoutEffect } from "react";
import { useRoute } from "../navigation/route-context.ts";

/**
 * Has a phone's screen lie on its side for as long as the page is open. Where the browser can't turn
 * the screen, the page is turned in it, as `screen.css` says.
 */
export function useLandscape(): void {
  const { isLeaving } = useRoute();
  useLayoutEffect(() => {
    if (isLeaving) return;
    const turnBack = orientation.turnToLandscape();
    document.body.dataset.landscape = "";
    return () => {
      delete document.body.dataset.landscape;
      turnBack();
    };
  }, [isLeaving]);
}

/** Tells where in an element events happen from now on, also when the page is turned in the window. */
export function locator(element: Element): (event: MouseEvent) => PdfPoint {
  const { left, top, right } = element.getBoundingClientRect();
  const isTurned = getComputedStyle(document.body).rotate !== "none";
  return ({ clientX, clientY }) =>
    isTurned
      ? new PdfPoint(clientY - top, right - clientX)
      : new PdfPoint(clientX - left, clientY - top);
}
