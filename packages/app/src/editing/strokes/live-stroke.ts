import type { PdfPoint } from "@paperlon/engine";
import { movementsOf } from "@paperlon/platform";
import { hexOf, opacityOf } from "../colors/color.ts";
import { DrawnLine } from "./drawn-line.ts";
import { lineWidth, type Pen, type Stroke } from "./stroke.ts";

const svg = "http://www.w3.org/2000/svg";

type Locate = (event: PointerEvent) => PdfPoint;

/** So many pixels lie between two points of a line at least. */
const step = 3;

/** How many characters of path data are painted anew with each movement at most. */
const longest = 2000;

/**
 * The stroke under a pointer that has gone down. It paints itself as the pointer moves: no view is
 * drawn again before it is finished.
 */
export class LiveStroke {
  readonly #pen: Pen;
  readonly #locate: Locate;
  /** Its paths overlap where they meet, and are seen as one. */
  readonly #group = document.createElementNS(svg, "g");
  #path = document.createElementNS(svg, "path");
  readonly #line: DrawnLine;

  /**
   * @param layer a group that `StrokesView` has drawn for this
   * @param locate where an event happened, in the units of that group
   */
  constructor(start: PointerEvent, pen: Pen, layer: SVGGElement, locate: Locate) {
    this.#pen = pen;
    this.#locate = locate;
    this.#line = new DrawnLine(this.#read(start), measure(step, start, locate));
    this.#group.setAttribute("opacity", `${opacityOf(pen.color)}`);
    this.#group.setAttribute("stroke", `#${hexOf(pen.color)}`);
    this.#group.setAttribute("stroke-width", `${lineWidth(pen)}`);
    this.#group.append(this.#path);
    this.#paint();
    layer.append(this.#group);
  }

  readonly move = (event: PointerEvent): void => {
    for (const each of movementsOf(event)) this.#line.add(this.#read(each));
    this.#paint();
  };

  /** Ends the stroke where the pointer went up, or else where it was last. */
  finish(end?: PointerEvent): Stroke {
    if (end) this.#line.add(this.#read(end));
    this.cancel();
    const { color, width } = this.#pen;
    return { points: this.#line.points, color, width };
  }

  readonly cancel = (): void => this.#group.remove();

  #read(event: PointerEvent) {
    return { point: this.#locate(event), time: event.timeStamp };
  }

  #paint(): void {
    let data = this.#line.toData();
    if (data.length > longest) {
      this.#path.setAttribute("d", this.#line.cut());
      this.#path = document.createElementNS(svg, "path");
      this.#group.append(this.#path);
      data = this.#line.toData();
    }
    this.#path.setAttribute("d", data);
  }
}

/** How long so many pixels are in the units of the points. */
function measure(pixels: number, event: PointerEvent, locate: Locate): number {
  const { clientX, clientY } = event;
  const [from, to] = [event, new PointerEvent("", { clientX: clientX + pixels, clientY })].map(
    locate,
  );
  return Math.hypot(to.x - from.x, to.y - from.y);
}
