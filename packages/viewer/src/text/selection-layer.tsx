/*
 * Keeps a page's text in the DOM as plain lines and draws over the page what is selected on it.
 * Once the text has arrived, an effect has followSelecting listen on the enclosing page element.
 * That writes to the shared selection, whose changes come back here through the store subscription
 * as marks and, where the selection has handles, as one handle for each edge.
 */
import { useEffect, useRef, useSyncExternalStore } from "react";
import type { PageAnswers } from "../document/page-answers.ts";
import { type PageLayerProps, PointsBox, usePageAnswer } from "../document/page-layer.tsx";
import { markPath } from "./mark-path.ts";
import type { SelectableText } from "./selectable-text.ts";
import { followSelecting } from "./selecting.ts";
import { SelectionHandle } from "./selection-handle.tsx";
import styles from "./selection-layer.module.css";
import type { TextSelection } from "./text-selection.ts";

interface SelectionLayerProps extends PageLayerProps {
  readonly texts: PageAnswers<SelectableText>;
  readonly selection: TextSelection;
}

/** Has a page's text read to those who don't see it, selected and copied. */
export function SelectionLayer(props: SelectionLayerProps) {
  const { texts, selection, viewer, geometry, children } = props;
  const { pageNumber, size } = geometry;
  const text = usePageAnswer(texts, pageNumber);
  const spoken = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const page = spoken.current!.closest<HTMLElement>("[data-page]")!;
    // Without text there is nothing to follow and nothing to clean up. Otherwise the function
    // returned is the effect's cleanup, so the old listeners go before a new text or geometry is
    // followed.
    return text && followSelecting(page, selection, viewer, geometry, text);
  }, [selection, viewer, geometry, text]);
  // On the other pages this stays undefined while the selection changes, so a drag on one page
  // doesn't render them again.
  const selected = useSyncExternalStore(selection.subscribe, () =>
    selection.current?.pageNumber === pageNumber ? selection.current : undefined,
  );
  return (
    <>
      {children}
      <PointsBox geometry={geometry}>
        <div ref={spoken} className={styles.spoken}>
          {text?.lines.map((line) => text.textOf(line)).join("\n")}
        </div>
        {selected && (
          <svg {...size} aria-hidden="true" className={styles.marks}>
            <path d={selected.text.marksOf(selected).map(markPath).join("")} />
          </svg>
        )}
      </PointsBox>
      {selected?.hasHandles &&
        (["start", "end"] as const).map((edge) => (
          <SelectionHandle key={edge} {...{ edge, selected, selection, viewer, geometry }} />
        ))}
    </>
  );
}
