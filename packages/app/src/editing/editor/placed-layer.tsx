/*
 * Lays controls over the drawings of one page that can be moved by hand: a bare button for each,
 * and a frame with grips for the one that the editor's state holds as `taken`. Pointers, arrow
 * keys and the wheel all work out a new look from an old one and show it through `previewDrawing`.
 * When the hand, key or wheel is done, `changeDrawing` with an empty change ends the series. Both
 * controls share `useHandOn` for pointers, which tells taps, drags and pinches apart.
 */
import { PdfPoint } from "@paperlon/engine";
import {
  type Drawing,
  type PageGeometry,
  type PointerOwner,
  useLocate,
  usePointerClaim,
} from "@paperlon/viewer";
import {
  type CSSProperties,
  type KeyboardEvent,
  type PointerEvent,
  useLayoutEffect,
  useRef,
  useSyncExternalStore,
} from "react";
import { isForBrowser } from "../../elements/browser-keys.ts";
import { Icon } from "../../elements/icons/icon.tsx";
import { useOwnTouches } from "../../elements/use-own-touches.ts";
import { useL10n } from "../../l10n/l10n.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import type { Editor, PlacedKind } from "./editor.ts";
import styles from "./placed-layer.module.css";
import { findPlace, keepOnPage, middleOf, type PlacedLook, placeAt, tapSlop } from "./placing.ts";
import { growTo, sizeOf, withSize } from "./sizes.ts";
import { useWheel } from "./use-wheel.ts";

/** How far each arrow key moves something, and with Shift its corner, in pixels. */
const arrows = new Map([
  ["ArrowLeft", new PdfPoint(-8, 0)],
  ["ArrowRight", new PdfPoint(8, 0)],
  ["ArrowUp", new PdfPoint(0, -8)],
  ["ArrowDown", new PdfPoint(0, 8)],
]);

interface PlacedLayerProps {
  readonly editor: Editor;
  readonly geometry: PageGeometry;
}

/** What takes up the things that were placed on a page, and the frame of the one that is. */
export function PlacedLayer({ editor, geometry }: PlacedLayerProps) {
  const { controller } = editor;
  // React compares what this returns by identity, so `drawingsOn` has to give the same array until
  // a drawing changes; a new array at each call would render without end.
  const drawings = useSyncExternalStore(controller.subscribe, () =>
    controller.drawingsOn(geometry.pageNumber),
  );
  const { tool, taken } = useStateOf(editor.state);
  // Text below them can be marked.
  if (tool) return null;
  // A drawing that the editor knows no kind for gets no control, and the cast to `PlacedLook`
  // rests on that choice.
  const placed = drawings.flatMap((drawing) => {
    const kind = editor.kindOf(drawing);
    return kind ? { editor, geometry, kind, drawing: drawing as Drawing<PlacedLook> } : [];
  });
  // Found by identity among this page's drawings, so a taken one on another page gets no frame
  // here.
  const framed = placed.find(({ drawing }) => drawing === taken);
  return (
    <>
      {placed.map((each) => each !== framed && <Handle key={each.drawing.id} {...each} />)}
      {framed && <Frame key={framed.drawing.id} {...framed} />}
    </>
  );
}

interface PlacedProps extends PlacedLayerProps {
  readonly kind: PlacedKind;
  readonly drawing: Drawing<PlacedLook>;
}

function Handle(props: PlacedProps) {
  const { editor, geometry, kind, drawing } = props;
  const tr = useL10n();
  const follow = useHandOn(props);
  const move = (event: PointerEvent) => {
    // A finger moves the pages from here, too.
    if (event.pointerType !== "mouse") return;
    const { look } = drawing;
    // There is no `tap` here: a press that does not move only takes the drawing up, which puts the
    // frame in this button's place.
    const isHeld = follow(event, { drag: (distance) => moveBy(look, distance, geometry) });
    if (isHeld) editor.update({ taken: drawing });
  };
  return (
    <button
      type="button"
      className={styles.handle}
      style={boxOf(drawing.look, geometry)}
      aria-label={nameOf(drawing.look) ?? kind.title(tr)}
      onPointerDown={move}
      onClick={() => editor.update({ taken: drawing })}
    />
  );
}

function Frame({ editor, geometry, kind, drawing }: PlacedProps) {
  const tr = useL10n();
  const { controller } = editor;
  const { look } = drawing;
  const follow = useHandOn({ editor, geometry, kind, drawing });
  // The previews have already set the look, so the change that ends them is empty.
  const finish = () => controller.changeDrawing(drawing, {});
  const wheel = useWheel(
    kind.canTurn
      ? (distance) => {
          // A wheel distance of 100 turns it by 5 degrees. The look is read from the drawing at
          // each event, not from the last render. A turned box can need more room, hence
          // `keepOnPage`.
          const turned = { ...drawing.look, angle: drawing.look.angle + distance / 20 };
          controller.previewDrawing(drawing, keepOnPage(turned, geometry));
        }
      : undefined,
    finish,
  );
  // A drag keeps the function of the render in which it began, so `look` stays that of the start
  // and fits the whole distance since then. Only the last size is read anew, for `growTo` to
  // search on from.
  const growBy = ({ x, y }: PdfPoint) =>
    resizeBy(look, x, y, kind, geometry, sizeOf(drawing.look, geometry));
  // A pointer's tap edits through `tap`. The button's own click handler answers only clicks whose
  // `detail` is 0, as the keyboard makes them, so one tap does not edit twice.
  const move = (event: PointerEvent) => {
    follow(event, {
      drag: (distance) => moveBy(look, distance, geometry),
      tap: () => kind.edit?.(editor, drawing),
    });
  };
  const resize = (event: PointerEvent) => {
    event.stopPropagation();
    follow(event, { drag: growBy });
  };
  // Each repeat of a held key previews another step of 8 pixels, and letting go of it makes the
  // change. With Shift, the down arrow asks for 0.8 * 8 = 6.4 pixels more of a text, while left
  // and right leave its size alone.
  const moveByKey = (event: KeyboardEvent) => {
    const distance = arrows.get(event.key);
    if (!distance || isForBrowser(event)) return;
    event.preventDefault();
    controller.previewDrawing(
      drawing,
      event.shiftKey ? growBy(distance) : moveBy(look, distance, geometry),
    );
  };
  const frame = useRef<HTMLDivElement>(null);
  // The element is published only while this frame is mounted. It has to be a layout effect, so
  // that others can find the frame before the browser paints.
  useLayoutEffect(() => {
    editor.frame.update(frame.current!);
    return () => editor.frame.update(undefined);
  }, [editor]);
  const grips = useRef<HTMLDivElement>(null);
  useOwnTouches(grips);
  useLayoutEffect(() => {
    // Keys go on with what was just placed or taken up, unless they only scroll back to it.
    const isScrolling = document.activeElement === grips.current!.closest("section");
    // The first button in the grips is the body, which listens for the arrow keys and the wheel.
    // This runs once for each drawing, since the key on `Frame` mounts a new one for another id.
    if (!isScrolling) grips.current!.querySelector("button")!.focus({ preventScroll: true });
  }, []);
  return (
    <div ref={frame} className={styles.frame} style={boxOf(look, geometry)} data-frame>
      <div ref={grips}>
        <button
          ref={wheel}
          type="button"
          className={styles.body}
          aria-label={nameOf(look) ?? kind.title(tr)}
          onPointerDown={move}
          onKeyDown={moveByKey}
          onKeyUp={({ key }) => arrows.has(key) && finish()}
          onClick={({ detail }) => detail === 0 && kind.edit?.(editor, drawing)}
        />
        <div className={`${styles.corner} ${styles.last}`} data-corner onPointerDown={resize}>
          <Icon name="resize" size={14} />
        </div>
      </div>
      <button
        type="button"
        className={`${styles.corner} ${styles.first}`}
        aria-label={tr.delete}
        // A cross that leans looks like a plus.
        style={{ rotate: `${-look.angle}deg` }}
        onClick={() => {
          // Let go of first, so that the state does not name a drawing that is already removed.
          editor.update({ taken: undefined });
          controller.removeDrawing(drawing);
        }}
      >
        <Icon name="close" size={14} />
      </button>
    </div>
  );
}

function moveBy(look: PlacedLook, { x, y }: PdfPoint, geometry: PageGeometry): PlacedLook {
  // Goes by the middle because `placeAt` keeps that far enough from the page's edges for the
  // turned frame.
  const middle = middleOf(findPlace(look, geometry));
  return placeAt(look, new PdfPoint(middle.x + x, middle.y + y), geometry);
}

/** A drag at the corner: a text grows with its height, a picture keeps its proportions. */
function resizeBy(
  look: PlacedLook,
  x: number,
  y: number,
  kind: PlacedKind,
  geometry: PageGeometry,
  last: number,
): PlacedLook {
  const [least, most] = kind.sizes;
  const { width, height } = findPlace(look, geometry);
  const size = sizeOf(look, geometry);
  // A picture grows by the part of the drag that runs along its diagonal. At 100 by 50 pixels, a
  // drag of (10, 5) gives 100 * 1250 / 12500 = 10 more, and one of (5, -10), straight across the
  // diagonal, gives nothing.
  const growth =
    look.type === "text" ? 0.8 * y : (size * (x * width + y * height)) / (width ** 2 + height ** 2);
  const wanted = Math.min(most, Math.max(least, size + growth));
  // Without `arrange` the position stays, so it grows away from its fixed corner.
  if (!kind.canTurn) return growTo(look, wanted, geometry, last);
  // What turns about its middle also grows about it.
  const middle = middleOf(findPlace(look, geometry));
  return growTo(look, wanted, geometry, last, (next) => placeAt(next, middle, geometry));
}

interface Hand {
  /** The look after the pointer has gone so many pixels. */
  readonly drag: (distance: PdfPoint) => PlacedLook;
  /**
   * Called on release when the pointer never left the slop and no second finger came.
   */
  readonly tap?: () => void;
}

/** The largest that two fingers make a text, unless it was larger before. */
const largestPinched = 32;

/** Returns what has a pointer change the drawing, in one step. */
function useHandOn({ editor: { controller }, geometry, kind, drawing }: PlacedProps) {
  const claim = usePointerClaim();
  const locate = useLocate();
  return (down: PointerEvent, { drag, tap }: Hand) => {
    // In the page's pixels, the same that `findPlace` and `placeAt` reckon in.
    const find = (event: MouseEvent) => geometry.toPixels.transform(locate(event, geometry));
    const start = find(down.nativeEvent);
    let isTap = true;
    let grip: Readonly<{ angle: number; length: number; look: PlacedLook }> | undefined;
    // Every step is reckoned from the first grip, so rounding does not add up. Fingers that go
    // from 100 to 150 pixels apart make a size of 20 into 30; at 200 apart it stops at 32.
    const pinch: PointerOwner["pinch"] = (first, second) => {
      const [x, y] = [second.clientX - first.clientX, second.clientY - first.clientY];
      const now = { angle: (Math.atan2(y, x) * 180) / Math.PI, length: Math.hypot(x, y) };
      // One finger may have moved it before the other came.
      grip ??= { ...now, look: drawing.look };
      isTap = false;
      const { look } = grip;
      const size = sizeOf(look, geometry);
      // What was at 40 before the pinch may shrink and come back to 40, but not pass it.
      const most = Math.max(largestPinched, size);
      const wanted = Math.min(most, Math.max(kind.sizes[0], (size * now.length) / grip.length));
      // When the fingers' angle jumps from 179 to -179, the difference of -358 degrees looks the
      // same as a turn by 2.
      const turned = { ...look, angle: look.angle + now.angle - grip.angle };
      const middle = middleOf(findPlace(look, geometry));
      const next = placeAt(withSize(turned, wanted, geometry), middle, geometry);
      controller.previewDrawing(drawing, next);
    };
    return claim(down, {
      move(event) {
        const { x, y } = find(event);
        const distance = new PdfPoint(x - start.x, y - start.y);
        // A stray of (3, 4) is exactly 5 pixels long and still a tap. Once farther, it remains a
        // drag even if the pointer returns to its start.
        if (isTap && Math.hypot(distance.x, distance.y) <= tapSlop) return;
        isTap = false;
        controller.previewDrawing(drawing, drag(distance));
      },
      ...(kind.canTurn && { pinch }),
      up() {
        // A tap has previewed nothing, so there is no change to make.
        if (isTap) tap?.();
        else controller.changeDrawing(drawing, {});
      },
      cancel: () => controller.previewDrawing(drawing),
    });
  };
}

function nameOf(look: PlacedLook): string | undefined {
  return look.type === "text" ? look.text : undefined;
}

function boxOf(look: PlacedLook, geometry: PageGeometry): CSSProperties {
  const { x, y, width, height } = findPlace(look, geometry);
  // CSS turns a box about its middle, which fits a place that is measured as it was before the
  // turn.
  return { left: x, top: y, width, height, rotate: `${look.angle}deg` };
}
