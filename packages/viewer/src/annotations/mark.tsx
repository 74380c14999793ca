/*
 * Shows a text mark as an SVG over the page and tells which points hit it. Shapes are made in
 * points of the unturned page; the group's matrix takes them to pixels, and the view box spans the
 * same pixel bounds as the element.
 */
import { shapeMark } from "@paperlon/engine";
import { isInside, styleBox, toRectangle } from "../layout/box.ts";
import type { MarkEntries } from "./annotation-entries.ts";
import styles from "./annotation-layer.module.css";
import type { AnnotationViewProps, PageKind } from "./page-kinds.ts";

/** Marks stay with their text. */
export const pageMark: PageKind<MarkEntries> = {
  View: Mark,
  isControl: false,
  // Each line is tested by itself, so a tap beside a short last line misses.
  isHit: ({ boxes }, point) => boxes.some((box) => isInside(box, point)),
  // Giving back the same object tells `position` that nothing moved.
  move: (entries) => entries,
};

/** A mark as its appearance in the file shows it. */
function Mark({ entries, geometry }: AnnotationViewProps<MarkEntries>) {
  const { type, color, opacity } = entries;
  const { toPixels, rotation } = geometry;
  const lines = entries.boxes.map(toRectangle);
  // Without a start value `reduce` needs at least one line.
  const bounds = toPixels.transformBounds(lines.reduce((all, line) => all.union(line)));
  return (
    <svg
      className={styles.mark}
      style={styleBox(bounds)}
      viewBox={`${bounds.x} ${bounds.y} ${bounds.width} ${bounds.height}`}
      aria-hidden="true"
    >
      <g transform={`matrix(${toPixels.elements})`} fillOpacity={opacity} strokeOpacity={opacity}>
        {shapeMark(type, lines, rotation).map(({ path, lineWidth }) => {
          // Shapes with a line width are stroked, the others filled.
          const look = lineWidth ? { fill: "none", stroke: color } : { fill: color };
          return <path key={path} d={path} strokeWidth={lineWidth} {...look} />;
        })}
      </g>
    </svg>
  );
}
