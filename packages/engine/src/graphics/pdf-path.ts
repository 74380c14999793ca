// ISO 32000-2, 8.5: path construction and painting.

import type { PdfStreamWriter } from "../content/pdf-stream-writer.ts";
import { PdfArgumentError } from "../errors.ts";
import { PdfPoint, PdfRectangle } from "../geometry.ts";
import { getBezierArcPoints } from "./bezier-arc.ts";

/** Which parts of overlapping figures are inside: by the nonzero rule, or by the even-odd rule. */
export type PdfFillMode = "winding" | "alternate";

export type PathPointType = "start" | "line" | "bezier3" | "closeSubpath";

/** Figures made of lines and curves, drawn in one call. */
export class PdfPath {
  readonly fillMode: PdfFillMode = "winding";
  /** @internal A figure's closing stands among the points as (0, 0). */
  readonly points: PdfPoint[] = [];
  /** @internal One for each point. A curve has three points of the type "bezier3". */
  readonly pointTypes: PathPointType[] = [];
  #isFigureBegun = true;

  /** Takes path data as SVG has them: the commands M, L, C and Z with absolute coordinates. */
  static fromData(data: string): PdfPath {
    const path = new PdfPath();
    let end: number[] = [];
    for (const [, command, operands] of data.matchAll(/([MLCZ])([^MLCZ]*)/g)) {
      const numbers = operands.split(" ").map(Number);
      if (command === "Z") path.closeFigure();
      else if (command === "M") path.startFigure();
      else path.addPoints([...end, ...numbers], command === "L" ? "line" : "bezier3");
      end = numbers.slice(-2);
    }
    return path;
  }

  addLine(from: PdfPoint, to: PdfPoint): void {
    this.addPoints([from.x, from.y, to.x, to.y], "line");
  }

  addRectangle(bounds: PdfRectangle): void {
    const { x, y, right, bottom } = bounds;
    this.startFigure();
    this.addPoints([x, y, right, y, right, bottom, x, bottom], "line");
    this.closeFigure();
  }

  addPolygon(points: readonly PdfPoint[]): void {
    this.startFigure();
    this.addPoints(
      points.flatMap(({ x, y }) => [x, y]),
      "line",
    );
    this.closeFigure();
  }

  addEllipse(bounds: PdfRectangle): void {
    this.startFigure();
    this.addArc(bounds, 0, 360);
    this.closeFigure();
  }

  /** The arc of the ellipse inside the bounds; angles are in degrees and grow clockwise from the right. */
  addArc(bounds: PdfRectangle, startAngle: number, sweepAngle: number): void {
    for (const segment of getBezierArcPoints(bounds, startAngle, sweepAngle)) {
      this.addPoints(segment, "bezier3");
    }
  }

  /** The next point begins a new figure. */
  startFigure(): void {
    this.#isFigureBegun = true;
  }

  closeFigure(): void {
    if (this.points.length > 0) this.#addPoint(new PdfPoint(0, 0), "closeSubpath");
    this.startFigure();
  }

  /** @internal An open line through the points. */
  addLines(points: readonly PdfPoint[]): void {
    if (points.length === 1) this.addPoints([points[0].x, points[0].y], "line");
    for (let i = 1; i < points.length; i++) this.addLine(points[i - 1], points[i]);
  }

  /** @internal Adds x, y pairs. The first joins the figure: it begins one, or a line leads to it from the last point. */
  addPoints(numbers: readonly number[], type: PathPointType): void {
    for (let i = 0; i + 1 < numbers.length; i += 2) {
      const point = new PdfPoint(numbers[i], numbers[i + 1]);
      if (i > 0) {
        this.#addPoint(point, type);
      } else if (this.#isFigureBegun) {
        this.#addPoint(point, "start");
        this.#isFigureBegun = false;
      } else if (!point.equals(this.points[this.points.length - 1])) {
        this.#addPoint(point, "line");
      }
    }
  }

  /** The smallest rectangle around all points, control points included. */
  getBounds(): PdfRectangle {
    let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity];
    this.points.forEach(({ x, y }, index) => {
      if (this.pointTypes[index] === "closeSubpath") return;
      left = Math.min(left, x);
      top = Math.min(top, y);
      right = Math.max(right, x);
      bottom = Math.max(bottom, y);
    });
    return left > right
      ? new PdfRectangle(0, 0, 0, 0)
      : new PdfRectangle(left, top, right - left, bottom - top);
  }

  /** @internal Writes the figures as the current path. */
  buildUpPath(writer: PdfStreamWriter): void {
    const { points, pointTypes } = this;
    for (let i = 0; i < points.length; i++) {
      const { x, y } = points[i];
      switch (pointTypes[i]) {
        case "start":
          writer.beginPath(x, y);
          break;
        case "line":
          writer.appendLineSegment(x, y);
          break;
        case "bezier3": {
          if (pointTypes[i + 1] !== "bezier3" || pointTypes[i + 2] !== "bezier3") {
            throw new PdfArgumentError("Malforming path.");
          }
          const [control, end] = [points[++i], points[++i]];
          writer.appendBezierSegment(x, y, control.x, control.y, end.x, end.y);
          break;
        }
        case "closeSubpath":
          writer.closePath();
          break;
      }
    }
  }

  #addPoint(point: PdfPoint, type: PathPointType): void {
    this.points.push(point);
    this.pointTypes.push(type);
  }
}
