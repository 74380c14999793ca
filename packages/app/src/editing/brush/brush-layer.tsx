import { PdfPoint } from "@paperlon/engine";
import { movementsOf } from "@paperlon/platform";
import {
  Drawing,
  type DrawnStroke,
  type PageGeometry,
  PointsBox,
  useLocate,
  usePointerClaim,
} from "@paperlon/viewer";
import { type PointerEvent, useEffect, useRef } from "react";
import { useOwnTouches } from "../../elements/use-own-touches.ts";
import { usePageHolder } from "../../navigation/route-context.ts";
import { hexOf, opacityOf } from "../colors/color.ts";
import type { PageLayerProps } from "../editor/editor-tool.ts";
import { tapSlop } from "../editor/placing.ts";
import { LiveStroke } from "../strokes/live-stroke.ts";
import { SmoothLine } from "../strokes/smooth-line.ts";
import { lineWidth, type Stroke } from "../strokes/stroke.ts";
import { StrokesView } from "../strokes/strokes-view.tsx";
import styles from "./brush-layer.module.css";
import { BrushPdfCubit } from "./brush-pdf-cubit.ts";

/** How long after the first finger of two has begun to move the other one may follow, in milliseconds. */
const pinchTime = 200;

/** Takes what draws on a page, and shows the stroke until it is one of the document's drawings. */
export function BrushLayer({ editor, geometry }: PageLayerProps) {
  const brush = usePageHolder(BrushPdfCubit);
  const surface = useRef<HTMLDivElement>(null);
  const layer = useRef<SVGGElement>(null);
  const claim = usePointerClaim();
  const locate = useLocate();
  useOwnTouches(surface);
  /** Ends the stroke under the pointer, and keeps it. */
  const finish = useRef<(end?: globalThis.PointerEvent) => void>(undefined);
  // Who leaves the brush meanwhile has drawn as far as that.
  useEffect(() => () => finish.current?.(), []);

  const draw = (down: PointerEvent) => {
    const { color, strokeWidth } = brush.state;
    const pen = { color, width: strokeWidth / geometry.scale };
    const stroke = new LiveStroke(down.nativeEvent, pen, layer.current!, (event) =>
      keepOnPage(locate(event, geometry), geometry),
    );
    // Such a tap only stops pages that were still moving.
    const isStop = down.defaultPrevented;
    /** When it became more than a dot. */
    let lineTime = Number.POSITIVE_INFINITY;
    const isLine = ({ clientX, clientY }: globalThis.PointerEvent) =>
      Math.hypot(clientX - down.clientX, clientY - down.clientY) > tapSlop;
    const isMine = claim(down, {
      move(event) {
        stroke.move(event);
        lineTime = Math.min(lineTime, movementsOf(event).find(isLine)?.timeStamp ?? lineTime);
      },
      // A busy page hears of it late.
      isSure: ({ timeStamp }) => down.pointerType === "pen" || timeStamp - lineTime > pinchTime,
      up: (event) => finish.current?.(event),
      cancel() {
        finish.current = undefined;
        stroke.cancel();
      },
    });
    if (!isMine) {
      stroke.cancel();
      return;
    }
    finish.current = (end) => {
      finish.current = undefined;
      const look = toDrawing(stroke.finish(end));
      if (isStop && lineTime === Number.POSITIVE_INFINITY) return;
      editor.controller.addDrawing(new Drawing(geometry.pageNumber, look));
    };
  };
  return (
    <div ref={surface} className={styles.surface} data-surface onPointerDown={draw}>
      <PointsBox geometry={geometry}>
        <svg {...geometry.size} aria-hidden="true" className={styles.stroke}>
          <StrokesView strokes={[]} live={layer} />
        </svg>
      </PointsBox>
    </div>
  );
}

function keepOnPage({ x, y }: PdfPoint, { size }: PageGeometry): PdfPoint {
  return new PdfPoint(Math.min(Math.max(x, 0), size.width), Math.min(Math.max(y, 0), size.height));
}

function toDrawing(stroke: Stroke): DrawnStroke {
  return {
    type: "stroke",
    path: new SmoothLine(stroke.points).toData(),
    lineWidth: lineWidth(stroke),
    color: `#${hexOf(stroke.color)}`,
    opacity: opacityOf(stroke.color),
  };
}
