import { PdfPoint } from "@paperlon/engine";
import type { PdfScrollable } from "./pdf-scrollable.ts";

type KeyMove = (view: PdfScrollable, hasShift: boolean) => void;

const arrowDistance = 40;

/** How much of the viewport Space and the page keys scroll: some of it stays for the eye to hold on to. */
const pageShare = 0.9;

const zoomStep = 1.25;

const scrolls = new Map<string, KeyMove>([
  ["ArrowUp", (view) => view.moveBy(0, arrowDistance)],
  ["ArrowDown", (view) => view.moveBy(0, -arrowDistance)],
  ["ArrowLeft", (view) => goSideways(view, -1)],
  ["ArrowRight", (view) => goSideways(view, 1)],
  [" ", (view, hasShift) => goOn(view, hasShift ? -1 : 1)],
  ["PageUp", (view) => goOn(view, -1)],
  ["PageDown", (view) => goOn(view, 1)],
  ["Home", (view) => view.jumpTo(0)],
  ["End", (view) => view.jumpTo(Number.POSITIVE_INFINITY)],
]);

const zooms = new Map<string, KeyMove>([
  ["+", (view) => zoomTo(view, view.scale * zoomStep)],
  ["=", (view) => zoomTo(view, view.scale * zoomStep)],
  ["-", (view) => zoomTo(view, view.scale / zoomStep)],
  ["0", (view) => zoomTo(view, 1)],
]);

/** What a key does to the view, if it does something here. */
export function findKeyMove(key: string, hasControl: boolean): KeyMove | undefined {
  return (hasControl ? zooms : scrolls).get(key);
}

function goOn(view: PdfScrollable, direction: 1 | -1): void {
  view.moveBy(0, -direction * view.viewportSize.height * pageShare);
}

/** Turns the page where nothing can scroll sideways. */
function goSideways(view: PdfScrollable, direction: 1 | -1): void {
  const { scale, currentPage, layout } = view;
  const page = currentPage + direction;
  if (scale > 1) view.moveBy(-direction * arrowDistance, 0);
  else if (page >= 1 && page <= layout.pageCount) view.jumpTo(layout.startOf(page));
}

function zoomTo(view: PdfScrollable, scale: number): void {
  const { width, height } = view.viewportSize;
  view.zoomAt(scale, new PdfPoint(width / 2, height / 2));
}
