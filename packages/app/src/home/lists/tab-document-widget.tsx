/*
 * Lists the documents of one kind for the document page or the bookmark page. The files of the
 * store pass through listedFiles, which keeps only the marked ones for bookmarks, then through
 * useSorted, and end as rows that carry the actions of their page. A sample row takes their place
 * when none are left.
 */
import { useMemo } from "react";
import { BookmarkEvent, DocumentEvent } from "../../analytics/app-event.ts";
import { FileList } from "../../documents/rows/file-list.tsx";
import { ItemFolderWidget, SampleRow } from "../../documents/rows/item-folder-widget.tsx";
import { Scroller } from "../../documents/rows/scroller.tsx";
import { useSorted } from "../../documents/rows/use-sorted.ts";
import { rowActions } from "../../documents/sheets/row-actions.ts";
import { valueCubit } from "../../documents/store/all-file-cubit.ts";
import { HasScannedCubit, reloadDocuments } from "../../documents/store/scans.ts";
import type { TabBarType } from "../../documents/store/tab-bar-type.ts";
import { registry } from "../../state/holders.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { listedFiles } from "./listed-files.ts";

/** The pages that share these lists. */
export type DocumentType = "document" | "bookmark";

/**
 * Built once for the module, so a new render hands the rows the same actions again.
 */
const actions = {
  document: rowActions({
    open: DocumentEvent.user_click_open_file_document,
    more: DocumentEvent.user_click_icon_expand_document,
    bookmark: DocumentEvent.user_click_icon_bookmark_document,
  }),
  bookmark: rowActions({
    open: BookmarkEvent.user_click_open_file_bookmark,
    more: BookmarkEvent.user_click_icon_expand_bookmark,
    bookmark: BookmarkEvent.user_click_icon_bookmark_bookmark,
  }),
};

interface TabDocumentWidgetProps {
  tabBarType: TabBarType;
  documentType: DocumentType;
}

/** All documents of a kind, or the bookmarked ones, in the order that the user chose. */
export function TabDocumentWidget({ tabBarType, documentType }: TabDocumentWidgetProps) {
  const all = useStateOf(valueCubit(tabBarType));
  const hasScanned = useStateOf(registry.get(HasScannedCubit));
  const isBookmarkPage = documentType === "bookmark";
  // The bookmark filter makes a new array at each call. The memo keeps the old one until the store
  // or the page changes, so useSorted is not given new input by every render.
  const listed = useMemo(() => listedFiles(documentType, all), [documentType, all]);
  const files = useSorted(listed);

  // Judged after the filter: twelve documents with no bookmark among them count as empty on the
  // bookmark page. Until hasScanned is true nothing is drawn, so the sample does not flash up
  // before the documents arrive.
  if (files.length === 0) {
    return (
      hasScanned && (
        <Scroller onRefresh={reloadDocuments}>
          <SampleRow type={tabBarType} isBookmark={isBookmarkPage} />
        </Scroller>
      )
    );
  }
  return (
    <FileList files={files} onRefresh={reloadDocuments}>
      {(file) => <ItemFolderWidget fileModel={file} {...actions[documentType]} />}
    </FileList>
  );
}
