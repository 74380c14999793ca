import { shapeMark } from "@paperlon/engine";
import { type MouseEvent, useEffect, useSyncExternalStore } from "react";
import type { PageLayerProps } from "../document/page-layer.tsx";
import { takers } from "../hands.ts";
import { toRectangle } from "../layout/box.ts";
import type { PageGeometry } from "../layout/page-geometry.ts";
import type { MarkEntries } from "./annotation-entries.ts";
import styles from "./annotation-layer.module.css";
import type { DocumentAnnotations } from "./document-annotations.ts";
import { StickyNote, styleBox } from "./sticky-note.tsx";

interface AnnotationLayerProps extends PageLayerProps {
  readonly annotations: DocumentAnnotations;
}

/**
 * Draws what the page's bitmap leaves out, and what is new. Marks leave all pointers to what lies
 * below them: a tap that nothing there takes selects them.
 */
export function AnnotationLayer(props: AnnotationLayerProps) {
  const { annotations, viewer, geometry, hidden, children } = props;
  const { pageNumber } = geometry;
  const all = useSyncExternalStore(annotations.subscribe, () => annotations.on(pageNumber));
  const selected = useSyncExternalStore(annotations.subscribe, () => annotations.selected);
  useEffect(() => void annotations.read(pageNumber), [annotations, pageNumber]);

  const select = ({ nativeEvent, target, currentTarget }: MouseEvent) => {
    const mark = annotations.findMark(pageNumber, viewer.locate(nativeEvent, geometry));
    const isTaken = currentTarget.contains((target as Element).closest(takers));
    if (!isTaken) annotations.select(mark);
    else if (mark === selected) annotations.select(undefined);
  };
  const drawn = all.filter(({ record, state }) => {
    return state.isShown && (!record || hidden.includes(record.place));
  });
  return (
    <>
      {/* biome-ignore lint/a11y: nothing can be done to a selected mark that keys could be for. */}
      <div className={styles.below} onClick={select}>
        {children}
      </div>
      {drawn.map((annotation) => {
        const { entries } = annotation.state;
        if (entries.type !== "stickyNote") {
          return <Mark key={annotation.id} entries={entries} geometry={geometry} />;
        }
        return (
          <StickyNote
            key={annotation.id}
            note={annotation}
            entries={entries}
            isSelected={annotation === selected}
            annotations={annotations}
            viewer={viewer}
            geometry={geometry}
          />
        );
      })}
      {selected?.pageNumber === pageNumber && selected.type !== "stickyNote" && (
        <div
          className={styles.frame}
          style={{
            ...styleBox(geometry.toPixels.transformBounds(selected.bounds)),
            outlineColor: annotations.settings.frameColorOf(selected),
          }}
        />
      )}
    </>
  );
}

/** A mark as its appearance in the file shows it. */
function Mark({ entries, geometry }: { entries: MarkEntries; geometry: PageGeometry }) {
  const { type, color, opacity } = entries;
  const { toPixels, rotation } = geometry;
  const lines = entries.boxes.map(toRectangle);
  const bounds = toPixels.transformBounds(lines.reduce((all, line) => all.union(line)));
  return (
    <svg
      className={styles.mark}
      style={styleBox(bounds)}
      viewBox={`${bounds.x} ${bounds.y} ${bounds.width} ${bounds.height}`}
      aria-hidden="true"
    >
      <g transform={`matrix(${toPixels.elements})`} fillOpacity={opacity} strokeOpacity={opacity}>
        {shapeMark(type, lines, rotation).map(({ path, lineWidth }) => {
          const look = lineWidth ? { fill: "none", stroke: color } : { fill: color };
          return <path key={path} d={path} strokeWidth={lineWidth} {...look} />;
        })}
      </g>
    </svg>
  );
}
