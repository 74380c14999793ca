import { PdfPoint, type PdfTransformationMatrix } from "@paperlon/engine";
import type { PointerEvent } from "react";
import type { PageGeometry } from "../layout/page-geometry.ts";
import type { Viewer } from "../viewer.ts";
import styles from "./selection-handle.module.css";
import type { SelectedText, TextSelection } from "./text-selection.ts";

/** As in the style sheet. */
const handleWidth = 32;

interface SelectionHandleProps {
  readonly edge: "start" | "end";
  readonly selected: SelectedText;
  readonly selection: TextSelection;
  readonly viewer: Viewer;
  readonly geometry: PageGeometry;
}

/** Hangs below one end of the selected text. A finger drags that end with it, but never past the other. */
export function SelectionHandle(props: SelectionHandleProps) {
  const { edge, selected, selection, viewer, geometry } = props;
  const { toPixels, toPoints } = geometry;
  const { text, start, end } = selected;
  const glyph = edge === "start" ? start : end - 1;
  const { x, y, right, bottom, height } = toPixels.transformBounds(text.boundsOf(glyph));
  const isLeft = leadsRight(text.directionAt(glyph), toPixels) === (edge === "start");
  const left = isLeft ? x : right;
  // Beyond the page's edge no finger reaches it.
  const hangsLeft = isLeft ? left >= handleWidth : left + handleWidth > geometry.view.width;

  const startDrag = (event: PointerEvent) => {
    const from = viewer.locate(event.nativeEvent, geometry);
    const tip = toPoints.transform(new PdfPoint(left, y + height / 2));
    const owner = selection.hold((next) => {
      const to = viewer.locate(next, geometry);
      const place = new PdfPoint(tip.x + to.x - from.x, tip.y + to.y - from.y);
      const cursor = text.cursorAt(place);
      selection.current =
        edge === "start"
          ? { ...selected, start: Math.min(cursor, end - 1) }
          : { ...selected, end: Math.max(cursor, start + 1) };
    });
    viewer.hands.claim(event.nativeEvent, owner);
  };
  return (
    <div
      className={hangsLeft ? styles.left : styles.right}
      style={{ left, top: bottom }}
      onPointerDown={startDrag}
    />
  );
}

/** Whether text goes on to the right on the screen; from top to bottom counts as that. */
function leadsRight({ x, y }: PdfPoint, { a, b, c, d }: PdfTransformationMatrix): boolean {
  return a * x + c * y >= -Math.abs(b * x + d * y);
}
