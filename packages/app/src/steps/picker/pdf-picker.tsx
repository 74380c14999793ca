import type { ReactNode } from "react";
import { EmptyData } from "../../documents/rows/empty-data.tsx";
import { FileList } from "../../documents/rows/file-list.tsx";
import type { FileModel } from "../../documents/store/file-model.ts";
import { usePageHolder } from "../../navigation/route-context.ts";
import { Advertisement } from "../../placements/advertisement.tsx";
import { useStateOf } from "../../state/use-state-of.ts";
import { PdfListCubit } from "./pdf-list-cubit.ts";
import styles from "./pdf-picker.module.css";
import { SearchPdfFile } from "./search-pdf-file.tsx";

export interface PdfPickerProps {
  /** What to do, said above the list. */
  guide?: string;
  /** What stands below. A native advertisement does so only where the list is long enough. */
  adPlace?: "bannerAll" | "nativePdfToolList";
  /** Makes the row of a PDF. */
  children: (pdf: FileModel) => ReactNode;
}

/** The PDFs that the page's `PdfListCubit` offers, with a field to search them. */
export function PdfPicker({ guide, adPlace = "nativePdfToolList", children }: PdfPickerProps) {
  const list = usePageHolder(PdfListCubit);
  const state = useStateOf(list);
  const files = state.name === "loaded" ? state.data : [];
  return (
    <div className={styles.picker}>
      <SearchPdfFile
        onChange={(text) => list.searchPdf(text)}
        onSubmit={(text) => list.searchPdf(text, { isDone: true })}
      />
      {files.length === 0 ? (
        <EmptyData isLoading={state.name !== "loaded"} />
      ) : (
        <>
          {guide && <p className={styles.guide}>{guide}</p>}
          <div className={styles.list}>
            <FileList files={files}>{children}</FileList>
          </div>
        </>
      )}
      {(files.length >= 3 || adPlace === "bannerAll") && <Advertisement place={adPlace} />}
    </div>
  );
}
