import { whenHeld } from "@paperlon/platform";
import { isForBrowser } from "./browser-keys.ts";
import { countColumns } from "./row-keys.ts";

type Reorder = (oldIndex: number, newIndex: number) => void;

/** So long an item is held until it moves with the finger, in milliseconds. */
const holdTime = 400;
/** Whoever moves farther before that scrolls, in pixels. */
const slack = 8;
/** This close to its edge, in pixels, a dragged item scrolls the list. */
const edge = 56;
const settleTime = 200;

/** Has hands and the arrow keys move the items of a list; returns how to stop that. */
export function followDrags(list: HTMLElement, reorder: Reorder): () => void {
  const listening = new AbortController();
  const { signal } = listening;
  let release: (() => void) | undefined;

  list.addEventListener(
    "pointerdown",
    (event) => {
      const target = event.target as Element;
      const item = target.closest("li");
      const isHandle = target.closest("[data-handle]") !== null;
      // A check box may fill its item, which would leave nothing to hold.
      const isOther = !isHandle && target.closest("button:not([role=checkbox])");
      if (!item || isOther || event.button !== 0 || !event.isPrimary) return;
      release?.();
      release = hold(item, event, isHandle ? 0 : holdTime, reorder);
    },
    { signal },
  );
  list.addEventListener(
    "keydown",
    (event) => {
      const target = event.target as Element;
      const step = stepOf(event.key, list);
      const item = (event.shiftKey ? target : target.closest("[data-handle]"))?.closest("li");
      if (!step || !item || isForBrowser(event)) return;
      event.preventDefault();
      const index = [...list.children].indexOf(item);
      if (!list.children[index + step]) return;
      reorder(index, index + step);
      item.scrollIntoView({ block: "nearest" });
    },
    { signal },
  );
  return () => {
    release?.();
    listening.abort();
  };
}

/** By how many places an arrow key moves an item. */
function stepOf(key: string, list: HTMLElement): number | undefined {
  const columns = countColumns([...list.children]);
  const forward = getComputedStyle(list).direction === "rtl" ? -1 : 1;
  const sideways = columns > 1 && { ArrowLeft: -forward, ArrowRight: forward };
  return { ArrowUp: -columns, ArrowDown: columns, ...sideways }[key];
}

/** Waits until the item is held long enough, then moves it with the finger until it is let go. */
function hold(item: HTMLElement, start: PointerEvent, time: number, reorder: Reorder): () => void {
  const list = item.parentElement!;
  const listening = new AbortController();
  const { signal } = listening;
  let pointer = start;
  let drag: Drag | undefined;

  const lift = () => {
    list.setPointerCapture(start.pointerId);
    drag = new Drag(item, start);
  };
  // Even a timer without a delay can come too late for a quick finger.
  let stopWaiting: (() => void) | undefined;
  if (time === 0) lift();
  else stopWaiting = whenHeld(time, lift);
  const end = () => {
    stopWaiting?.();
    listening.abort();
  };
  const cancel = () => {
    end();
    drag?.drop(() => undefined);
    drag = undefined;
  };

  addEventListener(
    "pointermove",
    (event) => {
      if (event.pointerId !== start.pointerId) return;
      pointer = event;
      if (!drag && Math.hypot(event.x - start.x, event.y - start.y) > slack) {
        // A mouse has a wheel to scroll with.
        if (start.pointerType !== "mouse") return end();
        stopWaiting?.();
        lift();
      }
      drag?.move(pointer);
    },
    { signal },
  );
  addEventListener(
    "pointerup",
    ({ pointerId }) => {
      if (pointerId !== start.pointerId) return;
      end();
      if (!drag) return;
      drag.drop(reorder);
      drag = undefined;
      // Safari takes it for a click as well.
      const ignore = (event: Event) => event.stopPropagation();
      list.addEventListener("click", ignore, true);
      setTimeout(() => list.removeEventListener("click", ignore, true));
    },
    { signal },
  );
  addEventListener("pointercancel", cancel, { signal });
  // The browser would scroll, or open its menu for what is held.
  const keep = (event: Event) => drag && event.preventDefault();
  list.addEventListener("touchmove", keep, { signal, passive: false });
  list.addEventListener("contextmenu", (event) => event.preventDefault(), { signal });
  return cancel;
}

/** An item on its way, while the others make room for it. */
class Drag {
  readonly #item: HTMLElement;
  readonly #items: readonly HTMLElement[];
  readonly #scroller: HTMLElement;
  /** Where the items were at the start, which are the places to choose from. */
  readonly #places: readonly { left: number; top: number }[];
  readonly #oldIndex: number;
  readonly #start: { x: number; y: number };
  readonly #startScroll: number;
  #pointer: { x: number; y: number };
  #newIndex: number;
  #frame: number;

  constructor(item: HTMLElement, start: PointerEvent) {
    const list = item.parentElement!;
    this.#item = item;
    this.#items = [...list.children] as HTMLElement[];
    this.#scroller = list.parentElement!;
    this.#places = this.#items.map(({ offsetLeft, offsetTop }) => ({
      left: offsetLeft,
      top: offsetTop,
    }));
    this.#oldIndex = this.#newIndex = this.#items.indexOf(item);
    this.#start = this.#pointer = start;
    this.#startScroll = this.#scroller.scrollTop;
    list.dataset.dragging = "";
    item.dataset.lifted = "";
    this.#frame = requestAnimationFrame(this.#scroll);
  }

  move(pointer: { x: number; y: number }): void {
    this.#pointer = pointer;
    const from = this.#places[this.#oldIndex];
    const scrolled = this.#scroller.scrollTop - this.#startScroll;
    // It stays inside the list, so that a row only moves up and down.
    const { offsetWidth, offsetHeight, parentElement } = this.#item;
    const most = {
      x: parentElement!.offsetWidth - offsetWidth - from.left,
      y: parentElement!.offsetHeight - offsetHeight - from.top,
    };
    const x = Math.min(Math.max(pointer.x - this.#start.x, -from.left), most.x);
    const y = Math.min(Math.max(pointer.y - this.#start.y + scrolled, -from.top), most.y);
    this.#item.style.translate = `${x}px ${y}px`;

    const distances = this.#places.map(({ left, top }) =>
      Math.hypot(left - from.left - x, top - from.top - y),
    );
    const newIndex = distances.indexOf(Math.min(...distances));
    if (newIndex === this.#newIndex) return;
    this.#newIndex = newIndex;
    for (const [index, item] of this.#items.entries()) {
      if (item === this.#item) continue;
      const place = this.#places[this.#placeOf(index)];
      const { left, top } = this.#places[index];
      item.style.translate = `${place.left - left}px ${place.top - top}px`;
    }
  }

  drop(reorder: Reorder): void {
    cancelAnimationFrame(this.#frame);
    const before = this.#item.getBoundingClientRect();
    delete this.#item.parentElement!.dataset.dragging;
    delete this.#item.dataset.lifted;
    for (const item of this.#items) item.style.translate = "";
    if (this.#newIndex !== this.#oldIndex) reorder(this.#oldIndex, this.#newIndex);
    const after = this.#item.getBoundingClientRect();
    const translate = `${before.x - after.x}px ${before.y - after.y}px`;
    this.#item.animate({ translate: [translate, "0 0"] }, { duration: settleTime, easing: "ease" });
  }

  /** The place that another item has while the dragged one is over its new one. */
  #placeOf(index: number): number {
    if (index > this.#oldIndex && index <= this.#newIndex) return index - 1;
    if (index < this.#oldIndex && index >= this.#newIndex) return index + 1;
    return index;
  }

  readonly #scroll = () => {
    const { top, bottom } = this.#scroller.getBoundingClientRect();
    const { y } = this.#pointer;
    const beyond = Math.max(0, y - (bottom - edge)) - Math.max(0, top + edge - y);
    if (beyond !== 0) {
      this.#scroller.scrollTop += beyond / 5;
      this.move(this.#pointer);
    }
    this.#frame = requestAnimationFrame(this.#scroll);
  };
}
