import type { PdfRectangle } from "@paperlon/engine";
import { PointsBox } from "../../src/document/page-layer.tsx";
import { pageLayers } from "../../src/page-layers.tsx";

/** Covers a place on every page with half a blue, and says where on the page it is clicked. */
export function addMarker({ x, y, width, height }: PdfRectangle, events: string[]): void {
  pageLayers.push(({ viewer, geometry, children }) => (
    <>
      {children}
      <PointsBox geometry={geometry}>
        <button
          type="button"
          style={{
            position: "absolute",
            left: x,
            top: y,
            width,
            height,
            border: 0,
            background: "#00f8",
            pointerEvents: "auto",
          }}
          onClick={({ nativeEvent }) => {
            const point = viewer.locate(nativeEvent, geometry);
            events.push(`click ${Math.round(point.x)},${Math.round(point.y)}`);
          }}
        />
      </PointsBox>
    </>
  ));
}
