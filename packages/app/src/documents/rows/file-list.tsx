import {
  type CSSProperties,
  type ReactNode,
  useDeferredValue,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from "react";
import type { FileModel } from "../store/file-model.ts";
import styles from "./file-list.module.css";
import { Scroller } from "./scroller.tsx";

/** More rows than the highest screen shows. */
const screenful = 18;
/** The rows that are ready on either side of those, for when the list moves fast. */
const reserve = 12;
/** Rows are built by so many at a time. */
const step = 6;

interface FileListProps {
  files: readonly FileModel[];
  /** Makes the row of a file. */
  children: (file: FileModel) => ReactNode;
  /** What pulling the list down does. */
  onRefresh?: () => Promise<void>;
}

/** A scrolling list of any length. Only the rows in sight and those around them exist. */
export function FileList({ files, children, onRefresh }: FileListProps) {
  const list = useRef<HTMLUListElement>(null);
  const [top, setTop] = useState(0);

  const follow = () => {
    // Out of sight there is no list, or it has no height.
    if (!list.current?.offsetHeight) return;
    const { offsetHeight, offsetTop, parentElement } = list.current;
    const rowHeight = offsetHeight / files.length;
    const row = Math.floor((parentElement!.scrollTop - offsetTop) / rowHeight);
    setTop(Math.max(0, row - (row % step)));
  };
  const onResize = useEffectEvent(follow);
  useEffect(() => {
    const observer = new ResizeObserver(() => onResize());
    observer.observe(list.current!);
    return () => observer.disconnect();
  }, []);

  // The rows in sight come first, the others a moment later.
  const ready = useDeferredValue(files.length > 0 ? reserve : 0, 0);
  const first = Math.max(0, top - ready);
  return (
    <Scroller onScroll={follow} onRefresh={onRefresh}>
      <ul
        ref={list}
        className={styles.list}
        style={{ "--count": files.length, "--first": first } as CSSProperties}
      >
        {files.slice(first, top + screenful + ready).map((file, index) => (
          <li key={file.id} aria-setsize={files.length} aria-posinset={first + index + 1}>
            {children(file)}
          </li>
        ))}
      </ul>
    </Scroller>
  );
}
