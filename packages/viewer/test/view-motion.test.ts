/*
 * Feeds pointers, keys and the wheel to a `ViewMotion` and looks at what becomes of the
 * `scrollable` it moves. Both are made anew for each test, with a clock that stands still until a
 * test advances it, so flicks, double taps and running zooms can be stopped at an exact moment.
 * `swipe` plays a whole gesture of one pointer; tests with several fingers send their pointers
 * themselves. Offsets count in units of the page at scale 1, so a finger's way on the screen is
 * divided by the scale.
 */
import { PdfPoint, PdfSize } from "@paperlon/engine";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { PageLayout } from "../src/layout/page-layout.ts";
import { PdfScrollable } from "../src/scrolling/pdf-scrollable.ts";
import { ViewMotion } from "../src/scrolling/view-motion.ts";
import { stubFrames } from "./frames.ts";

let scrollable: PdfScrollable;
let motion: ViewMotion;
let events: string[];

beforeEach(() => {
  vi.useFakeTimers();
  stubFrames();
  scrollable = new PdfScrollable();
  // At a width of 400 a page becomes 384 high, and with a gap of 4 the next begins 388 further
  // down. The greatest offset is therefore 100 * 388 - 4 - 800 = 37,996.
  const layout = new PageLayout(Array(100).fill(new PdfSize(100, 96)), 400);
  scrollable.setArea(layout, new PdfSize(400, 800));
  // Far from both ends, so that no movement in these tests is cut short unless it is meant to
  // reach one.
  scrollable.jumpTo(10_000);
  events = [];
  motion = new ViewMotion(scrollable, {
    onMove: () => undefined,
    onRest: () => events.push("rest"),
    onTap: () => events.push("tap"),
  });
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Moves one pointer from a place to another while time goes by, and lifts it there. */
function swipe(from: [number, number], to: [number, number], duration: number, type = "touch") {
  const point = (share: number) => ({
    id: 1,
    type,
    x: from[0] + share * (to[0] - from[0]),
    y: from[1] + share * (to[1] - from[1]),
    time: performance.now(),
  });
  // About one move every 10 milliseconds: a swipe of 499 has 50 moves, 9.98 apart.
  const steps = Math.ceil(duration / 10);
  motion.pointerDown(point(0));
  for (let step = 1; step <= steps; step++) {
    vi.advanceTimersByTime(duration / steps);
    motion.pointerMove(point(step / steps));
  }
  motion.pointerUp(point(1));
}

// The limits hold for each axis by itself: a touch may stray by 17 both across and down, about 24
// in a straight line, while 18 across alone is a drag. For a mouse 4 is still a click and 5 a
// drag.
test.each([
  { what: "a touch that strays a little", type: "touch", to: [117, 117], time: 499, taps: 1 },
  { what: "a touch that drags", type: "touch", to: [118, 100], time: 100, taps: 0 },
  { what: "a long press", type: "touch", to: [100, 100], time: 500, taps: 0 },
  { what: "a click that strays a little", type: "mouse", to: [104, 104], time: 100, taps: 1 },
  { what: "a mouse that drags", type: "mouse", to: [105, 100], time: 100, taps: 0 },
])("counts $what as $taps taps", ({ type, to, time, taps }) => {
  swipe([100, 100], to as [number, number], time, type);
  // A tap is told 300 milliseconds after the finger lifts, as until then a second one could make
  // it a double tap.
  vi.advanceTimersByTime(299);
  expect(events.filter((event) => event === "tap")).toEqual([]);
  vi.advanceTimersByTime(1);
  expect(events.filter((event) => event === "tap").length).toBe(taps);
});

test("zooms in and out on double taps, and counts them as no taps", () => {
  const doubleTap = () => {
    swipe([200, 300], [200, 300], 50);
    vi.advanceTimersByTime(100);
    swipe([220, 300], [220, 300], 50);
  };
  const before = scrollable.currentOffset;
  doubleTap();
  vi.advanceTimersByTime(125);
  // The zoom from 1 to 2 is still running. The square root of 2 is the middle by ratio, and the
  // precision of 0 allows for nearly half a unit around it.
  expect(scrollable.scale).toBeCloseTo(Math.SQRT2, 0);
  // What lies under the finger at 300 stays there: the offset grows by as much as the part above
  // the finger shrinks.
  expect(scrollable.currentOffset.y).toBeCloseTo(before.y + 300 - 300 / scrollable.scale);
  // A third tap right after them is the first of a new pair, and finds the zoom done.
  swipe([220, 300], [220, 300], 50);
  expect(scrollable.scale).toBe(2);
  // At scale 2 half of the finger's distance from the corner is added: 220 / 2 = 110 across and
  // 300 / 2 = 150 down.
  expect(scrollable.currentOffset).toEqual(new PdfPoint(110, before.y + 150));
  vi.advanceTimersByTime(1000);
  doubleTap();
  vi.advanceTimersByTime(1000);
  expect(scrollable.scale).toBe(1);
  expect(events).not.toContain("tap");
  // Far apart they are two taps.
  swipe([100, 100], [100, 100], 50);
  vi.advanceTimersByTime(100);
  swipe([250, 100], [250, 100], 50);
  vi.advanceTimersByTime(1000);
  expect(events.filter((event) => event === "tap").length).toBe(2);
});

test("runs on after a flick, ever more slowly, until a touch stops it without being a tap", () => {
  swipe([200, 700], [200, 300], 100);
  // Four looks give three distances over equal times, so they compare as speeds.
  const offsets = [0, 1, 2, 3].map(() => {
    vi.advanceTimersByTime(160);
    return scrollable.currentOffset.y;
  });
  const steps = offsets.slice(1).map((offset, index) => offset - offsets[index]);
  expect(steps[0]).toBeGreaterThan(steps[1]);
  expect(steps[1]).toBeGreaterThan(steps[2]);
  expect(steps[2]).toBeGreaterThan(50);
  swipe([200, 300], [200, 300], 50);
  const stopped = scrollable.currentOffset.y;
  vi.advanceTimersByTime(1000);
  expect(scrollable.currentOffset.y).toBe(stopped);
  expect(events).not.toContain("tap");
});

test("counts a tap after the time of a flick also where a busy page has moved nothing since", () => {
  swipe([200, 700], [200, 300], 100);
  // The event's time is ten seconds ahead while the clock hasn't moved, so no frame has run since
  // the flick. The time of the event alone has to tell that the flick is over.
  const finger = { id: 1, type: "touch", x: 200, y: 300, time: performance.now() + 10_000 };
  motion.pointerDown(finger);
  motion.pointerUp(finger);
  vi.advanceTimersByTime(300);
  expect(events).toContain("tap");
});

test("zooms with two fingers, goes on with one, and forgets a pointer that is taken away", () => {
  const finger = (id: number, x: number, y: number) => {
    return { id, type: "touch", x, y, time: performance.now() };
  };
  motion.pointerDown(finger(1, 150, 400));
  motion.pointerDown(finger(2, 250, 400));
  // The place in the document midway between the fingers, at 400 on the screen. At scale 2 it is
  // 200 below the top, hence `middle - 200`.
  const middle = scrollable.currentOffset.y + 400;
  motion.pointerMove(finger(1, 100, 400));
  motion.pointerMove(finger(2, 300, 400));
  expect(scrollable.scale).toBe(2);
  expect(scrollable.currentOffset.y).toBeCloseTo(middle - 200);
  motion.pointerCancel(finger(2, 300, 400));
  motion.pointerMove(finger(1, 100, 300));
  // The remaining finger went up by 100 pixels, which are 50 units at scale 2.
  expect(scrollable.currentOffset.y).toBeCloseTo(middle - 150);
  expect(events).toEqual([]);
  motion.pointerCancel(finger(1, 100, 300));
  motion.pointerMove(finger(1, 100, 100));
  vi.advanceTimersByTime(1000);
  expect(scrollable.currentOffset.y).toBeCloseTo(middle - 150);
  // One rest, after the last finger has gone. The move that follows comes from a pointer that is
  // no longer known and changes nothing.
  expect(events).toEqual(["rest"]);
});

test("scrolls with two unsteady fingers without a zoom, and runs on when they leave one after the other", () => {
  const move = (id: number, y: number) => {
    // The fingers begin 60 apart and waver by 4. With one ahead by 50, their distance grows to
    // about 81 for a moment, which must not count as a zoom.
    const x = 150 + 60 * id + (y % 100 === 0 ? 4 : 0);
    return { id, type: "touch", x, y, time: performance.now() };
  };
  motion.pointerDown(move(1, 700));
  motion.pointerDown(move(2, 700));
  // Each reports for itself, and is far ahead of the other then.
  for (let y = 650; y >= 300; y -= 50) {
    vi.advanceTimersByTime(16);
    motion.pointerMove(move(1, y));
    motion.pointerMove(move(2, y));
  }
  motion.pointerUp(move(2, 300));
  vi.advanceTimersByTime(30);
  // The second finger leaves 30 milliseconds later without having moved again, and the speed from
  // before must outlast that pause.
  motion.pointerUp(move(1, 300));
  const { y } = scrollable.currentOffset;
  expect(y).toBeCloseTo(10_400);
  vi.advanceTimersByTime(300);
  expect(scrollable.currentOffset.y).toBeGreaterThan(y + 100);
  expect(scrollable.scale).toBe(1);
});

test("follows a pinch also back to where it began, and stands still after one that can't zoom", () => {
  const finger = (id: number, y: number) => {
    return { id, type: "touch", x: 200, y, time: performance.now() };
  };
  motion.pointerDown(finger(1, 600));
  motion.pointerDown(finger(2, 400));
  const scales = [390, 340, 390].map((y) => {
    vi.advanceTimersByTime(10);
    motion.pointerMove(finger(2, y));
    return scrollable.scale;
  });
  // From 200 apart the fingers go to 210, 260 and 210. The first change is too small to begin a
  // zoom; once one has begun, the same 210 counts as 1.05.
  expect(scales).toEqual([1, expect.closeTo(1.3), expect.closeTo(1.05)]);
  for (let y = 380; y <= 560; y += 20) {
    vi.advanceTimersByTime(10);
    motion.pointerMove(finger(2, y));
  }
  // The fingers end 40 apart, a fifth of where they began, but the scale goes no lower than 1.
  expect(scrollable.scale).toBe(1);
  motion.pointerUp(finger(2, 560));
  const before = scrollable.currentOffset;
  vi.advanceTimersByTime(10);
  motion.pointerUp(finger(1, 600));
  vi.advanceTimersByTime(500);
  expect(scrollable.currentOffset).toEqual(before);
});

test("keeps a zoom made while a pointer drags", () => {
  const mouse = (y: number) => ({ id: 1, type: "mouse", x: 200, y, time: performance.now() });
  motion.pointerDown(mouse(400));
  motion.pointerMove(mouse(410));
  motion.key("+", true, false);
  // The drag goes on from a place noted before the zoom, and must not bring back the scale of that
  // time.
  motion.pointerMove(mouse(420));
  expect(scrollable.scale).toBe(1.25);
});

test("scrolls by what the wheel says on the screen, at any zoom", () => {
  scrollable.scaleTo(2);
  motion.wheel(0, 100);
  // 100 pixels of the wheel are 50 units at scale 2.
  expect(scrollable.currentOffset.y).toBe(10_050);
});

test.each([
  { key: "ArrowDown", moves: 40 },
  { key: "PageUp", moves: -720 },
  { key: " ", moves: 720 },
  { key: "Home", moves: -10_000 },
  { key: "End", moves: 100 * 388 - 4 - 800 - 10_000 },
  { key: "x", moves: undefined },
])("scrolls with the key $key", ({ key, moves }) => {
  // The result says whether the key was used. For "x" it is false, and the offset stays.
  expect(motion.key(key, false, false)).toBe(moves !== undefined);
  expect(scrollable.currentOffset.y).toBeCloseTo(10_000 + (moves ?? 0));
});

test("turns pages with the keys for left and right, unless a page is wider than the viewer", () => {
  const press = (key: string) => {
    motion.key(key, false, false);
    const { currentPage, currentOffset } = scrollable;
    return [currentPage, currentOffset.x];
  };
  // Offset 500 is on page 2, which reaches from 388 to 772. The last press finds no page before
  // the first and stays there.
  scrollable.jumpTo(500);
  expect(["ArrowRight", "ArrowLeft", "ArrowLeft", "ArrowLeft"].map(press)).toEqual([
    [3, 0],
    [2, 0],
    [1, 0],
    [1, 0],
  ]);
  scrollable.scaleTo(2);
  // At scale 2 a page is 800 wide in a window of 400, so the key scrolls sideways instead, by 40
  // pixels or 20 units.
  expect(press("ArrowRight")).toEqual([1, 20]);
});

test("zooms with keys around the middle", () => {
  expect(["+", "+", "-", "c"].map((key) => motion.key(key, true, false))).toEqual([
    true,
    true,
    true,
    false,
  ]);
  expect(scrollable.scale).toBe(1.25);
  // The middle of the window at 400 stays in place: 10,000 + 400 - 400 / 1.25 = 10,080.
  expect(scrollable.currentOffset.y).toBeCloseTo(10_400 - 320);
  motion.key("0", true, false);
  expect(scrollable.scale).toBe(1);
});
