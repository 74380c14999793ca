import { PdfPoint, PdfRectangle } from "@paperlon/engine";
import { type PointerEvent, type RefObject, useLayoutEffect, useRef, useState } from "react";
import { locator } from "../../elements/landscape.ts";
import { useOwnTouches } from "../../elements/use-own-touches.ts";
import { useL10n } from "../../l10n/l10n.ts";
import { LiveStroke } from "../strokes/live-stroke.ts";
import { lineWidth, type Pen, type Stroke } from "../strokes/stroke.ts";
import { StrokesView } from "../strokes/strokes-view.tsx";
import styles from "./signature-pad.module.css";

interface SignaturePadProps {
  strokes: readonly Stroke[];
  /** What the next stroke is drawn with. */
  pen: Pen;
  onStroke: (stroke: Stroke) => void;
}

/** The surface to write on, with a finger, a pen or a mouse. */
export function SignaturePad({ strokes, pen, onStroke }: SignaturePadProps) {
  const surface = useRef<HTMLDivElement>(null);
  const layer = useRef<SVGGElement>(null);
  useOwnTouches(surface);
  const size = useSize(surface);
  const unit = findUnit(strokes, size);

  const begin = ({ nativeEvent }: PointerEvent) => {
    const locate = locator(surface.current!);
    const edge = lineWidth(pen) / 2;
    /** What lies outside would be in the picture, but not in sight. */
    const keepInside = (position: number, length: number) =>
      Math.min(Math.max(position * unit, edge), length * unit - edge);
    return new LiveStroke(nativeEvent, pen, layer.current!, (event) => {
      const { x, y } = locate(event);
      return new PdfPoint(keepInside(x, size.width), keepInside(y, size.height));
    });
  };
  return (
    <div ref={surface} className={styles.surface} {...useStrokes(begin, onStroke)}>
      <Guide />
      <svg
        viewBox={`0 0 ${size.width * unit} ${size.height * unit}`}
        role="img"
        aria-label={useL10n().signature}
      >
        <StrokesView strokes={strokes} live={layer} />
      </svg>
    </div>
  );
}

/** The line to write on. */
function Guide() {
  return (
    <svg className={styles.guide} aria-hidden="true">
      <rect width="100%" height="100%" rx="12" />
      <line x2="100%" y1="75%" y2="75%" />
    </svg>
  );
}

/** Has one pointer at a time draw on an element, which takes what is returned. */
function useStrokes(
  begin: (event: PointerEvent) => LiveStroke,
  onStroke: (stroke: Stroke) => void,
) {
  const drawn = useRef<{ stroke: LiveStroke; pointer: PointerEvent }>(undefined);
  /** The stroke under this pointer, if it draws one. */
  const find = ({ pointerId }: PointerEvent) =>
    drawn.current?.pointer.pointerId === pointerId ? drawn.current.stroke : undefined;
  const end = (event: PointerEvent, last?: globalThis.PointerEvent) => {
    const stroke = find(event);
    if (!stroke) return;
    drawn.current = undefined;
    onStroke(stroke.finish(last));
  };
  return {
    onPointerDown(event: PointerEvent) {
      if (event.button !== 0) return;
      const { stroke, pointer } = drawn.current ?? {};
      // The hand may lie on the screen before the pen does.
      const isHand = event.pointerType === "pen" && pointer?.pointerType === "touch";
      if (stroke && !isHand) return;
      stroke?.cancel();
      event.currentTarget.setPointerCapture(event.pointerId);
      drawn.current = { stroke: begin(event), pointer: event };
    },
    onPointerMove: (event: PointerEvent) => find(event)?.move(event.nativeEvent),
    onPointerUp: (event: PointerEvent) => end(event, event.nativeEvent),
    // The system may take the pointer for itself. What was drawn until then stays.
    onPointerCancel: (event: PointerEvent) => end(event),
  };
}

interface Size {
  readonly width: number;
  readonly height: number;
}

/**
 * How much of the drawing one pixel shows: 1, unless the phone was turned and there is less room now
 * than the drawing takes.
 */
function findUnit(strokes: readonly Stroke[], { width, height }: Size): number {
  const units = strokes.map((stroke) => {
    const { right, bottom } = PdfRectangle.around(stroke.points);
    const edge = lineWidth(stroke) / 2;
    return Math.max((right + edge) / width, (bottom + edge) / height);
  });
  return Math.max(1, ...units);
}

function useSize(element: RefObject<HTMLElement | null>): Size {
  const [size, setSize] = useState<Size>({ width: 1, height: 1 });
  useLayoutEffect(() => {
    const observer = new ResizeObserver(() => {
      const { clientWidth: width, clientHeight: height } = element.current!;
      setSize({ width, height });
    });
    observer.observe(element.current!);
    return () => observer.disconnect();
  }, [element]);
  return size;
}
