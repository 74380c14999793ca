import type { PdfBookmarkBase } from "@paperlon/engine";
import { heldDocument } from "../document/held-document.ts";
import { type PagePlace, readPlace } from "../links/read-links.ts";

/** An entry of the document's outline. */
export interface BookmarkItem {
  readonly title: string;
  /** From 0: how many entries it stands below. */
  readonly level: number;
  readonly target: PagePlace | undefined;
}

/** The whole outline, as it reads from top to bottom. */
export function readBookmarks(): BookmarkItem[] {
  const items: BookmarkItem[] = [];
  const addChildren = (parent: PdfBookmarkBase, level: number) => {
    for (let index = 0; index < parent.count; index++) {
      const bookmark = parent.at(index);
      items.push({ title: bookmark.title, level, target: readPlace(bookmark.destination) });
      addChildren(bookmark, level + 1);
    }
  };
  addChildren(heldDocument().bookmarks, 0);
  return items;
}
