/*
 * Shows a menu beside the selected text once no pointer holds it and the pages rest. The
 * selection's placed value drives this: when it appears, an effect waits for the page's geometry
 * and computes a place, and when it changes or vanishes, the cleanup takes the menu away. The
 * buttons copy the text or hand a markup type to the caller.
 */
import type { PdfPoint, PdfTextMarkupAnnotationType } from "@paperlon/engine";
import { useEffect, useState, useSyncExternalStore } from "react";
import type { ViewPosition } from "../scrolling/view-position.ts";
import type { Viewer } from "../viewer.ts";
import { useTexts } from "../viewer-texts.ts";
import { menuHeight, menuWidth, placeMenu } from "./place-menu.ts";
import styles from "./selection-menu.module.css";
import type { TextSelection } from "./text-selection.ts";

/**
 * In the order of the buttons. Each type is also the key of its label in the viewer's texts, so a
 * new one needs a text of the same name.
 */
const marks: readonly [type: PdfTextMarkupAnnotationType, icon: string][] = [
  ["highlight", "M3 21h18M6 16l9-12 4 3-9 12H6z"],
  ["underline", "M6 3v8a6 6 0 0 0 12 0V3M5 21h14"],
  ["strikethrough", "M17 7c0-5-10-5-10 0 0 3 3 4 5 5M3 12h18M7 17c0 5 10 5 10 0"],
  ["squiggly", "M6 2v7a6 6 0 0 0 12 0V2M3 20q3-4 6 0t6 0 6 0"],
];

interface SelectionMenuProps {
  readonly selection: TextSelection;
  readonly viewer: Viewer;
  readonly position: ViewPosition;
  /**
   * Unlike copying, this leaves the selection as it is; clearing it is up to the caller.
   */
  readonly onMark: (type: PdfTextMarkupAnnotationType) => void;
}

/** Says what can be done with the selected text, beside it. */
export function SelectionMenu({ selection, viewer, position, onMark }: SelectionMenuProps) {
  const selected = useSyncExternalStore(selection.subscribe, () => selection.placed);
  const [place, setPlace] = useState<PdfPoint>();
  const texts = useTexts();
  useEffect(() => {
    if (!selected) return;
    const show = async () => {
      const geometry = await viewer.getPageGeometry(selected.pageNumber);
      // While the geometry was awaited, the selection may have changed or the pages begun to move.
      // Then placed is another object or undefined, and a place computed now would belong to
      // something else.
      if (selection.placed !== selected) return;
      const region = viewer.find(selection.bounds!, geometry);
      setPlace(placeMenu(region, viewer.viewportSize, position.zoomLevel));
    };
    void show();
    // Runs as soon as the pages move, since placed is undefined from then on.
    return () => setPlace(undefined);
  }, [selection, viewer, position, selected]);
  if (!place) return null;

  const copy = async () => {
    // If the browser refuses the write, this throws, and the selection stays.
    await navigator.clipboard.writeText(selection.copiedText);
    selection.clear();
  };
  return (
    <menu
      dir="auto"
      className={styles.menu}
      style={{ left: place.x, top: place.y, width: menuWidth, height: menuHeight }}
      aria-label={texts.selectedText}
    >
      <Item label={texts.copy} icon="M8 8h12v13H8zM16 4V3H4v13h1" onClick={copy} />
      {marks.map(([type, icon]) => (
        <Item key={type} label={texts[type]} icon={icon} onClick={() => onMark(type)} />
      ))}
    </menu>
  );
}

interface ItemProps {
  readonly label: string;
  /** What is drawn with a pen in a square of 24. */
  readonly icon: string;
  readonly onClick: () => void;
}

function Item({ label, icon, onClick }: ItemProps) {
  return (
    <li>
      {/* The pages keep the focus, and with it the keys. */}
      <button type="button" onMouseDown={(event) => event.preventDefault()} onClick={onClick}>
        <svg viewBox="0 0 24 24" aria-hidden="true">
          <path d={icon} />
        </svg>
        {label}
      </button>
    </li>
  );
}
