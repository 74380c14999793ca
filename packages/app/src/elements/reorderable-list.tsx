import { type ReactNode, useEffect, useEffectEvent, useRef } from "react";
import { flushSync } from "react-dom";
import { useL10n } from "../l10n/l10n.ts";
import { followDrags } from "./follow-drags.ts";
import { IconButton } from "./icon-button.tsx";
import styles from "./reorderable-list.module.css";
import { followRowKeys } from "./row-keys.ts";

interface ReorderableListProps<Item> {
  items: readonly Item[];
  keyOf: (item: Item) => string;
  /** Hears of a move, with the index that the item has afterwards. */
  onReorder: (oldIndex: number, newIndex: number) => void;
  /**
   * The class that lays the items out as a grid. It is one stop for Tab: the arrow keys move among
   * the items, which are marked as rows, and with Shift they move the item itself.
   */
  grid?: string;
  children: (item: Item) => ReactNode;
}

/** A scrolling list whose items are held and dragged to another place. */
export function ReorderableList<Item>(props: ReorderableListProps<Item>) {
  const { items, keyOf, onReorder, grid, children } = props;
  const list = useRef<HTMLOListElement>(null);
  const reorder = useEffectEvent(onReorder);
  useEffect(() => followDrags(list.current!, (from, to) => flushSync(() => reorder(from, to))), []);
  const isGrid = grid !== undefined;
  useEffect(() => {
    const scroller = list.current!.parentElement!;
    if (isGrid) return followRowKeys(scroller, (top) => scroller.scrollTo({ top }));
  }, [isGrid]);
  return (
    <div className={styles.scroller}>
      <ol ref={list} className={`${styles.list} ${grid ?? ""}`}>
        {items.map((item) => (
          <li key={keyOf(item)}>{children(item)}</li>
        ))}
      </ol>
    </div>
  );
}

/** Marks an item as movable. Dragging begins here at once, and the arrow keys move the item. */
export function DragHandle({ name }: { name: string }) {
  const label = `${useL10n().move}: ${name}`;
  return <IconButton icon="menu" label={label} className={styles.handle} data-handle />;
}
