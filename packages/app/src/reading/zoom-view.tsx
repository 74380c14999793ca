import { keepTouches, trackpad } from "@paperlon/platform";
import { type ReactNode, useEffect, useRef } from "react";
import styles from "./zoom-view.module.css";

const smallest = 0.5;
const largest = 2;
const keyStep = 1.25;
/** A notch of a mouse wheel would zoom too far, a trackpad's steps stay below this. */
const longestWheelStep = 30;

/** What it shows can be zoomed with two fingers, the wheel or keys, but not moved. */
export function ZoomView({ label, children }: { label: string; children: ReactNode }) {
  const view = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  useEffect(() => followHands(view.current!, content.current!), []);
  useEffect(() => keepTouches(view.current), []);
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: keys zoom.
    <section ref={view} className={styles.view} tabIndex={0} aria-label={label}>
      <div ref={content} className={styles.content}>
        {children}
      </div>
    </section>
  );
}

/** Zooms an element as hands on the view around it ask for, until the returned function is called. */
function followHands(view: HTMLElement, content: HTMLElement): () => void {
  const fingers = new Map<number, PointerEvent>();
  let scale = 1;
  /** Where the content's middle lies, from that of the view. */
  let [x, y] = [0, 0];

  /** The point of the content under a place on the screen stays there, as far as the edges allow. */
  const zoom = (factor: number, clientX: number, clientY: number) => {
    const { left, top, width, height } = view.getBoundingClientRect();
    const next = Math.min(Math.max(scale * factor, smallest), largest);
    const keep = (offset: number, place: number, size: number) => {
      const room = Math.max(0, (size * next - size) / 2);
      const moved = place - (place - offset) * (next / scale);
      return Math.min(Math.max(moved, -room), room);
    };
    x = keep(x, clientX - left - width / 2, width);
    y = keep(y, clientY - top - height / 2, height);
    scale = next;
    content.style.transform = `translate(${x}px, ${y}px) scale(${scale})`;
  };
  const zoomByKey = (factor: number) => {
    const { left, top, width, height } = view.getBoundingClientRect();
    zoom(factor, left + width / 2, top + height / 2);
  };

  const listeners = new AbortController();
  const { signal } = listeners;
  const release = ({ pointerId }: PointerEvent) => fingers.delete(pointerId);
  view.addEventListener("pointerdown", (event) => fingers.set(event.pointerId, event), { signal });
  view.addEventListener("pointerup", release, { signal });
  view.addEventListener("pointercancel", release, { signal });
  view.addEventListener(
    "pointermove",
    (event) => {
      const before = fingers.get(event.pointerId);
      if (!before) return;
      fingers.set(event.pointerId, event);
      const other = [...fingers.values()].find(({ pointerId }) => pointerId !== event.pointerId);
      if (!other) return;
      const factor = distance(event, other) / Math.max(1, distance(before, other));
      zoom(factor, (event.clientX + other.clientX) / 2, (event.clientY + other.clientY) / 2);
    },
    { signal },
  );
  view.addEventListener(
    "wheel",
    (event) => {
      if (trackpad.isForWindow(event)) return;
      event.preventDefault();
      const step = Math.min(Math.max(event.deltaY, -longestWheelStep), longestWheelStep);
      zoom(Math.exp(-step / 100), event.clientX, event.clientY);
    },
    { signal, passive: false },
  );
  view.addEventListener(
    "keydown",
    ({ key, ctrlKey, metaKey }) => {
      // With these the browser zooms everything.
      if (ctrlKey || metaKey) return;
      if (key === "+") zoomByKey(keyStep);
      else if (key === "-") zoomByKey(1 / keyStep);
    },
    { signal },
  );
  return () => listeners.abort();
}

function distance(one: PointerEvent, other: PointerEvent): number {
  return Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY);
}
