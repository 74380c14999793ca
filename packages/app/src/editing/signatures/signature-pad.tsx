import { PdfPoint } from "@paperlon/engine";
import { type PointerEvent, type RefObject, useLayoutEffect, useRef, useState } from "react";
import { locator } from "../../elements/landscape.ts";
import { useOwnTouches } from "../../elements/use-own-touches.ts";
import { useL10n } from "../../l10n/l10n.ts";
import { LiveStroke } from "../strokes/live-stroke.ts";
import { lineWidth, type Pen, type Stroke } from "../strokes/stroke.ts";
import { StrokesView } from "../strokes/strokes-view.tsx";
import { boundsOf } from "./signature.ts";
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
  const drawn = useRef<{ stroke: LiveStroke; pointer: PointerEvent }>(undefined);
  useOwnTouches(surface);
  const { width, height } = useSize(surface);
  // After the phone was turned there may be less room than the drawing takes.
  const { right, bottom } = boundsOf(strokes);
  const unit = Math.max(1, right / width, bottom / height);

  const begin = (event: PointerEvent) => {
    if (event.button !== 0) return;
    // The hand may lie on the screen before the pen does.
    const isHand = event.pointerType === "pen" && drawn.current?.pointer.pointerType === "touch";
    if (isHand) drawn.current!.stroke.cancel();
    else if (drawn.current) return;
    surface.current!.setPointerCapture(event.pointerId);
    const locate = locator(surface.current!);
    const edge = lineWidth(pen) / 2;
    /** What lies outside would be in the picture, but not in sight. */
    const keepInside = (position: number, length: number) =>
      Math.min(Math.max(position * unit, edge), length * unit - edge);
    const stroke = new LiveStroke(event.nativeEvent, pen, layer.current!, (event) => {
      const { x, y } = locate(event);
      return new PdfPoint(keepInside(x, width), keepInside(y, height));
    });
    drawn.current = { stroke, pointer: event };
  };
  /** The stroke under this pointer, if it draws one. */
  const find = ({ pointerId }: PointerEvent) =>
    drawn.current?.pointer.pointerId === pointerId ? drawn.current.stroke : undefined;
  const end = (event: PointerEvent, last?: globalThis.PointerEvent) => {
    const stroke = find(event);
    if (!stroke) return;
    drawn.current = undefined;
    onStroke(stroke.finish(last));
  };
  return (
    <div
      ref={surface}
      className={styles.surface}
      onPointerDown={begin}
      onPointerMove={(event) => find(event)?.move(event.nativeEvent)}
      onPointerUp={(event) => end(event, event.nativeEvent)}
      onPointerCancel={(event) => end(event)}
    >
      <Guide />
      <svg
        viewBox={`0 0 ${width * unit} ${height * unit}`}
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

function useSize(element: RefObject<HTMLElement | null>): { width: number; height: number } {
  const [size, setSize] = useState({ width: 1, height: 1 });
  useLayoutEffect(() => {
    const measure = () => {
      const { clientWidth: width, clientHeight: height } = element.current!;
      setSize({ width, height });
    };
    const observer = new ResizeObserver(measure);
    observer.observe(element.current!);
    return () => observer.disconnect();
  }, [element]);
  return size;
}
