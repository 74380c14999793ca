import { type RefObject, useSyncExternalStore } from "react";
import type { MovingPosition } from "../scrolling/view-position.ts";
import type { Viewer } from "../viewer.ts";
import type { DocumentBookmarks } from "./document-bookmarks.ts";

export interface BookmarkPanelProps {
  readonly bookmarks: DocumentBookmarks;
  readonly viewer: Viewer;
  readonly position: MovingPosition;
  /** What takes no hands and keys while the panel is open, and the focus after it. */
  readonly area: RefObject<HTMLElement | null>;
}

/** Closed until somebody opens it: only then is there anything to load. */
export function BookmarkPanel(props: BookmarkPanelProps) {
  const { bookmarks } = props;
  const View = useSyncExternalStore(bookmarks.subscribe, () => bookmarks.view);
  return View && <View {...props} />;
}
