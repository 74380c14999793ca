import type { PdfPoint } from "@paperlon/engine";
import { toCss } from "../colors/color.ts";
import { DrawnLine } from "./drawn-line.ts";
import { lineWidth, type Pen, type Stroke } from "./stroke.ts";

type Locate = (event: PointerEvent) => PdfPoint;

/** So many pixels lie between two points of a line at least. */
const step = 3;

/**
 * The stroke under a pointer that has gone down. It paints itself as the pointer moves: no view is
 * drawn again before it is finished.
 */
export class LiveStroke {
  readonly #pen: Pen;
  readonly #locate: Locate;
  readonly #path = document.createElementNS("http://www.w3.org/2000/svg", "path");
  readonly #line: DrawnLine;

  /**
   * @param layer a group that `StrokesView` has drawn for this
   * @param locate where an event happened, in the units of that group
   */
  constructor(start: PointerEvent, pen: Pen, layer: SVGGElement, locate: Locate) {
    this.#pen = pen;
    this.#locate = locate;
    this.#line = new DrawnLine(this.#read(start), measure(step, start, locate));
    this.#path.setAttribute("stroke", toCss(pen.color));
    this.#path.setAttribute("stroke-width", `${lineWidth(pen)}`);
    this.#paint();
    layer.append(this.#path);
  }

  readonly move = (event: PointerEvent): void => {
    // A browser tells of several movements at once.
    const events = event.getCoalescedEvents?.() ?? [];
    for (const each of events.length > 0 ? events : [event]) this.#line.add(this.#read(each));
    this.#paint();
  };

  /** Ends the stroke where the pointer went up, or else where it was last. */
  finish(end?: PointerEvent): Stroke {
    if (end) this.#line.add(this.#read(end));
    this.cancel();
    const { color, width } = this.#pen;
    return { points: this.#line.points, color, width };
  }

  readonly cancel = (): void => this.#path.remove();

  #read(event: PointerEvent) {
    return { point: this.#locate(event), time: event.timeStamp };
  }

  #paint(): void {
    this.#path.setAttribute("d", this.#line.toData());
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
