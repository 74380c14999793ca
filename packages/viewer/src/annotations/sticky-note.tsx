import { noteIcons, noteLineWidth, PdfPoint, PdfRectangle } from "@paperlon/engine";
import { type MouseEvent, type PointerEvent, useState } from "react";
import { styleBox, toRectangle } from "../layout/box.ts";
import type { PageGeometry } from "../layout/page-geometry.ts";
import { useTexts } from "../viewer-texts.ts";
import type { NoteEntries } from "./annotation-entries.ts";
import styles from "./annotation-layer.module.css";
import type { AnnotationViewProps, PageKind } from "./page-kinds.ts";

/** Notes are buttons: they take taps and drags themselves. */
export const pageNote: PageKind<NoteEntries> = {
  View: StickyNote,
  isControl: true,
  isHit: () => false,
  move: (entries, { x, y }) => ({ ...entries, boxes: [{ ...entries.boxes[0], x, y }] }),
};

const still = new PdfPoint(0, 0);

/** A note's icon, upright and of the same size at every zoom. Once it is selected, it can be dragged. */
function StickyNote(props: AnnotationViewProps<NoteEntries>) {
  const { annotation: note, entries, isSelected, annotations, viewer, geometry } = props;
  const [shift, setShift] = useState(still);
  const { note: name } = useTexts();
  const { icon, color, opacity, text } = entries;
  const { box, outline, marks } = noteIcons[icon];
  const place = findPlace(entries, geometry);

  const drag = ({ nativeEvent: down }: PointerEvent) => {
    if (!isSelected || note.isLocked) return;
    const locate = (event: globalThis.PointerEvent) =>
      geometry.toPixels.transform(viewer.locate(event, geometry));
    const start = locate(down);
    let dragged = still;
    viewer.hands.claim(down, {
      isTapped: true,
      move(event) {
        const { x, y } = locate(event);
        dragged = keepOnPage(place, new PdfPoint(x - start.x, y - start.y), geometry);
        setShift(dragged);
      },
      up() {
        setShift(still);
        if (dragged !== still) note.position = move(note.position, dragged, geometry);
      },
      cancel: () => setShift(still),
    });
  };
  const open = ({ detail }: MouseEvent) => {
    annotations.select(note);
    // Keys click without a count.
    if (detail !== 1) annotations.open(note);
  };
  const { x, y, width, height } = place;
  return (
    <button
      type="button"
      className={styles.note}
      style={{
        ...styleBox(new PdfRectangle(x + shift.x, y + shift.y, width, height)),
        outlineColor: annotations.settings.frameColorOf(note),
      }}
      aria-label={text ? `${name}: ${text}` : name}
      aria-pressed={isSelected}
      onPointerDown={drag}
      onClick={open}
    >
      <svg
        viewBox={`${box.x} ${box.y} ${box.width} ${box.height}`}
        preserveAspectRatio="none"
        aria-hidden="true"
        fillOpacity={opacity}
        strokeOpacity={opacity}
        stroke="#000"
        strokeWidth={noteLineWidth}
      >
        <path d={outline} fill={color} />
        <path d={marks} fill="none" />
      </svg>
    </button>
  );
}

/** Where a note is seen in its page's view, in pixels at zoom 1. */
function findPlace({ boxes, isHanging }: NoteEntries, geometry: PageGeometry): PdfRectangle {
  const box = toRectangle(boxes[0]);
  if (!isHanging) return geometry.toPixels.transformBounds(box);
  return geometry.findUpright(box);
}

/** The part of a movement that leaves a note on its page. */
function keepOnPage(place: PdfRectangle, shift: PdfPoint, { view }: PageGeometry) {
  const x = Math.max(0, Math.min(place.x + shift.x, view.width - place.width));
  const y = Math.max(0, Math.min(place.y + shift.y, view.height - place.height));
  return new PdfPoint(x - place.x, y - place.y);
}

/** Moves a point of the page as far as something on its view was moved. */
function move(point: PdfPoint, shift: PdfPoint, { toPixels, toPoints }: PageGeometry): PdfPoint {
  const { x, y } = toPixels.transform(point);
  return toPoints.transform(new PdfPoint(x + shift.x, y + shift.y));
}
