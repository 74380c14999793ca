/*
 * Draws a page's annotations over its content and turns clicks into a selection. The list and the
 * selected annotation live in the shared `annotations`, whose notifications render this again;
 * showing a page also asks for what the file has on it. The kind of an annotation's entries
 * supplies its view, and a selected one that is no control gets a frame.
 */
import { type MouseEvent, useEffect, useSyncExternalStore } from "react";
import type { PageLayerProps } from "../document/page-layer.tsx";
import { takers } from "../hands.ts";
import { styleBox } from "../layout/box.ts";
import styles from "./annotation-layer.module.css";
import type { DocumentAnnotations } from "./document-annotations.ts";
import { pageKindOf } from "./page-kinds.ts";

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
  // React compares snapshots by identity, so `on` has to give the same list until something
  // changes.
  const all = useSyncExternalStore(annotations.subscribe, () => annotations.on(pageNumber));
  const selected = useSyncExternalStore(annotations.subscribe, () => annotations.selected);
  useEffect(() => void annotations.read(pageNumber), [annotations, pageNumber]);

  const select = ({ nativeEvent, target, currentTarget }: MouseEvent) => {
    const found = annotations.find(pageNumber, viewer.locate(nativeEvent, geometry));
    // `closest` gives null where nothing takes the click, and `contains(null)` is false. A taken
    // click selects nothing, but clears the selection if it hits the selected annotation.
    const isTaken = currentTarget.contains((target as Element).closest(takers));
    if (!isTaken) annotations.select(found);
    else if (found === selected) annotations.select(undefined);
  };
  const drawn = all.filter(({ record, state }) => {
    // One from the file waits until the bitmap leaves it out, or it would show twice; a new one
    // has no record and is drawn at once.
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
        const { View } = pageKindOf(entries);
        return (
          <View
            key={annotation.id}
            annotation={annotation}
            entries={entries}
            isSelected={annotation === selected}
            annotations={annotations}
            viewer={viewer}
            geometry={geometry}
          />
        );
      })}
      {selected?.pageNumber === pageNumber && !pageKindOf(selected.state.entries).isControl && (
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
