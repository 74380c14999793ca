/*
 * Lays a page's drawings as one SVG over the page's other layers and redraws when the list for
 * that page changes. Strokes are paths in page points already, while texts and pictures are drawn
 * from their own top left corner and moved into place by a transform. Text lines come from the
 * same layout that the saved file uses, so both break alike.
 */
import { type PdfPageRotateAngle, toDegrees } from "@paperlon/engine";
import { memo, useSyncExternalStore } from "react";
import { type PageLayerProps, PointsBox } from "../document/page-layer.tsx";
import type { DocumentDrawings } from "./document-drawings.ts";
import type { DrawingLook, DrawnStroke, DrawnText } from "./drawing.ts";
import styles from "./drawing-layer.module.css";
import { layOutText, measureDrawing, measuredSize } from "./text-layout.ts";

interface DrawingLayerProps extends PageLayerProps {
  readonly drawings: DocumentDrawings;
}

/** Shows what was drawn on a page as its file will have it. */
export function DrawingLayer({ drawings, geometry, children }: DrawingLayerProps) {
  const { pageNumber, rotation, size } = geometry;
  // React compares the returned lists by identity, so `on` has to give the same list until
  // something changes, or rendering would not come to an end.
  const shown = useSyncExternalStore(drawings.subscribe, () => drawings.on(pageNumber));
  return (
    <>
      {children}
      {shown.length > 0 && (
        <PointsBox geometry={geometry}>
          <svg {...size} aria-hidden="true" className={styles.drawings}>
            {shown.map(({ id, look }) => (
              <DrawingView key={id} look={look} rotation={rotation} drawings={drawings} />
            ))}
          </svg>
        </PointsBox>
      )}
    </>
  );
}

interface DrawingViewProps {
  /**
   * A change has to bring another object: `memo` compares by identity, and a look altered in place
   * would stay as it was on the screen.
   */
  readonly look: DrawingLook;
  readonly rotation: PdfPageRotateAngle;
  readonly drawings: DocumentDrawings;
}

/** A page may have thousands, of which one changes at a time. */
const DrawingView = memo(({ look, rotation, drawings }: DrawingViewProps) => {
  if (look.type === "stroke") return <Stroke look={look} />;
  const { x, y } = look.position;
  const { width, height } = measureDrawing(look);
  // SVG applies the rightmost step first: the turn about the middle, then the page's rotation
  // undone about the corner, then the move to the position. `findPlace` keeps the same order for
  // files.
  const turn = `rotate(${look.angle} ${width / 2} ${height / 2})`;
  return (
    <g transform={`translate(${x} ${y}) rotate(${-toDegrees(rotation)}) ${turn}`}>
      {look.type === "text" ? (
        <Text look={look} />
      ) : (
        <image
          href={drawings.addressOf(look.file)}
          width={width}
          height={height}
          preserveAspectRatio="none"
          opacity={look.opacity}
        />
      )}
    </g>
  );
});

function Stroke({ look: { path, lineWidth, color, opacity } }: { look: DrawnStroke }) {
  return (
    <path
      d={path}
      fill="none"
      stroke={color}
      strokeWidth={lineWidth}
      strokeOpacity={opacity}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  );
}

function Text({ look }: { look: DrawnText }) {
  const { fontSize, color, opacity } = look;
  const { lines } = layOutText(look);
  // At a font size of 12 this is 0.12. Places are in points already, so the scale follows the
  // translation and leaves them alone.
  const scale = fontSize / measuredSize;
  return (
    <g fontSize={measuredSize} fill={color} fillOpacity={opacity}>
      {lines.map(({ parts, x, y, width }, index) => (
        // Its middle is the same whichever way it runs.
        <text
          key={index}
          transform={`translate(${x + width / 2} ${y}) scale(${scale})`}
          textAnchor="middle"
        >
          {parts.map(({ text, fontFamily }, at) => (
            <tspan key={at} fontFamily={fontFamily}>
              {text}
            </tspan>
          ))}
        </text>
      ))}
    </g>
  );
}
