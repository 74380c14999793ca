import { useEffect, useRef, useState, useSyncExternalStore } from "react";
import { type PageLayerProps, PointsBox } from "../pages/page-layer.tsx";
import { markPath } from "./mark-path.ts";
import type { SelectableText } from "./selectable-text.ts";
import { followSelecting } from "./selecting.ts";
import { SelectionHandle } from "./selection-handle.tsx";
import styles from "./selection-layer.module.css";

/** Has a page's text read to those who don't see it, selected and copied. */
export function SelectionLayer({ viewer, geometry, children }: PageLayerProps) {
  const { texts, selection } = viewer.document!;
  const { pageNumber, size } = geometry;
  const [text, setText] = useState<SelectableText>();
  const spoken = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // A page that can't be read is seen all the same.
    texts.get(pageNumber).then(setText, () => undefined);
  }, [texts, pageNumber]);
  useEffect(() => {
    const page = spoken.current!.closest<HTMLElement>("[data-page]")!;
    return text && followSelecting(page, viewer, geometry, text);
  }, [viewer, geometry, text]);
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
          <SelectionHandle key={edge} {...{ edge, selected, viewer, geometry }} />
        ))}
    </>
  );
}
