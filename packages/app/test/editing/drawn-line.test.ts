/*
 * Feeds simulated pointer positions into DrawnLine and checks the path data that comes out. hand()
 * gives the ideal movement, flatten() turns path data back into points, and distanceToHand()
 * measures how far such a point is from the movement. The tests cover smoothness, few points, an
 * end that keeps up with the pointer, and cutting without a trace.
 */
import { PdfPath, PdfPoint } from "@paperlon/engine";
import { expect, test } from "vitest";
import { DrawnLine } from "../../src/editing/strokes/drawn-line.ts";

/** A hand that writes five loops in a second, each 100 wide and high. */
const hand = (time: number) =>
  new PdfPoint(50 * Math.cos(time / 32) + time / 4, 50 * Math.sin(time / 32));

/** What the line is made of, as short straight pieces. */
function flatten(data: string): PdfPoint[] {
  const { points, pointTypes } = PdfPath.fromData(data);
  const pieces = [points[0]];
  for (let i = 1; i < points.length; i++) {
    if (pointTypes[i] === "line") {
      pieces.push(points[i]);
      continue;
    }
    // A curve takes three entries after the point where the last piece ended: two controls and its
    // end. The loop's own step and the 2 added below pass over them together.
    const [a, b, c, d] = points.slice(i - 1, i + 3);
    // Repeated adding of 0.1 doesn't hit 1 exactly. The limit of 1.05 lets the tenth step in and
    // keeps the eleventh out.
    for (let t = 0.1; t < 1.05; t += 0.1) {
      const weights = [(1 - t) ** 3, 3 * t * (1 - t) ** 2, 3 * t * t * (1 - t), t ** 3];
      const at = (axis: "x" | "y") =>
        [a, b, c, d].reduce((sum, point, index) => sum + point[axis] * weights[index], 0);
      pieces.push(new PdfPoint(at("x"), at("y")));
    }
    i += 2;
  }
  return pieces;
}

function distanceToHand({ x, y }: PdfPoint): number {
  // Half a millisecond apart, neighbouring places differ by at most about 0.9, so a distance comes
  // out at most about 0.45 too large.
  const places = Array.from({ length: 2000 }, (_, index) => hand(index / 2));
  return Math.min(...places.map((place) => Math.hypot(place.x - x, place.y - y)));
}

// The rates of touch screens, pens and mice, whose reports come a little early or late.
test.each([60, 75, 90, 100, 120, 144, 240, 1000])(
  "%i positions a second give a line without dents, and few points",
  (rate) => {
    const line = new DrawnLine({ point: hand(0), time: 0 });
    for (let i = 1; i <= rate; i++) {
      // A report is off by up to 0.12 of an interval, about 2 ms at 60 a second, so times still
      // rise. The point is where the hand is at that very time: only the rhythm is uneven, not the
      // path.
      const time = ((i + 0.12 * Math.sin(i * 7)) * 1000) / rate;
      line.add({ point: hand(time), time });
    }
    const distances = flatten(line.toData()).map(distanceToHand);
    expect(Math.max(...distances)).toBeLessThan(3.2);
    // The same limit holds for 1000 reports, so the line can't keep a point for each.
    expect(line.points.length).toBeLessThan(80);
  },
);

test("the line always ends where the pointer is", () => {
  const line = new DrawnLine({ point: new PdfPoint(0, 0), time: 0 });
  // The gaps are uneven on purpose, from 15 ms down to 1, so that a position which follows closely
  // on another is covered too.
  for (const time of [4, 16, 20, 35, 36]) {
    const point = new PdfPoint(time, 10);
    line.add({ point, time });
    expect(flatten(line.toData()).at(-1)).toEqual(point);
    expect(line.points.at(-1)).toEqual(point);
  }
});

test("a slow mouse, which goes from pixel to pixel, draws no stairs", () => {
  const line = new DrawnLine({ point: new PdfPoint(0, 0), time: 0 }, 3);
  for (let x = 1; x <= 100; x++) {
    // Rounded, the heights run 0, 1, 1, 2, 2 and so on. Joined directly, these points would have
    // slopes of 0 and 1 instead of 0.4.
    line.add({ point: new PdfPoint(x, Math.round(x * 0.4)), time: x * 25 });
  }
  const pieces = flatten(line.toData());
  const slopes = pieces.slice(1).map(({ x, y }, i) => (y - pieces[i].y) / (x - pieces[i].x));
  // A stair has one of 1.
  expect(Math.max(...slopes)).toBeLessThan(0.8);
});

test("a line that is cut again and again runs on without a gap", () => {
  const [whole, cut] = [0, 1].map(() => new DrawnLine({ point: hand(0), time: 0 }));
  let data = "";
  for (let time = 10; time <= 1000; time += 10) {
    for (const line of [whole, cut]) line.add({ point: hand(time), time });
    if (time % 70 === 0) data += cut.cut();
  }
  data += cut.toData();
  // Each piece begins with its own move. All but the first are removed, up to the next curve, so
  // "M0 0C…M5 5C…" becomes "M0 0C…C…", and the rest must equal the uncut line character by
  // character.
  expect(data.replace(/(?!^)M[^C]+/g, "")).toBe(whole.toData());
});
