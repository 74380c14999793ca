import { memo, type RefObject } from "react";
import { toCss } from "../colors/color.ts";
import { SmoothLine } from "./smooth-line.ts";
import { lineWidth, type Stroke } from "./stroke.ts";

interface StrokesViewProps {
  strokes: readonly Stroke[];
  /** Takes the group for a `LiveStroke`, above the others. */
  live?: RefObject<SVGGElement | null>;
}

/** Shows strokes inside an SVG, in its units. */
export function StrokesView({ strokes, live }: StrokesViewProps) {
  return (
    <g fill="none" strokeLinecap="round" strokeLinejoin="round">
      {strokes.map((stroke, index) => (
        <StrokeView key={index} stroke={stroke} />
      ))}
      <g ref={live} />
    </g>
  );
}

const StrokeView = memo(({ stroke }: { stroke: Stroke }) => (
  <path
    d={new SmoothLine(stroke.points).toData()}
    stroke={toCss(stroke.color)}
    strokeWidth={lineWidth(stroke)}
  />
));
