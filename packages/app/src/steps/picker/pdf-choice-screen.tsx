import { useEffect } from "react";
import type { AppEvent } from "../../analytics/app-event.ts";
import { ChoiceRow } from "../../documents/rows/selectable-row.tsx";
import type { FileModel } from "../../documents/store/file-model.ts";
import { CustomAppBar } from "../../elements/custom-app-bar.tsx";
import { usePageHolder } from "../../navigation/route-context.ts";
import { useToolBack } from "../use-tool-back.ts";
import { PdfItem } from "./pdf-item.tsx";
import { type PdfChoice, PdfListCubit } from "./pdf-list-cubit.ts";
import styles from "./pdf-picker.module.css";
import { PdfPicker, type PdfPickerProps } from "./pdf-picker.tsx";

interface PdfChoiceScreenProps extends Pick<PdfPickerProps, "adPlace"> {
  title: string;
  /** Which PDFs are offered, if not all. */
  choice?: PdfChoice;
  /** What leaving the screen is counted as. */
  backEvent?: AppEvent;
  /** Goes on with the PDF that was tapped. */
  onTap: (pdf: FileModel) => void;
}

/** Where a tool begins that works with one PDF: the user picks it. */
export function PdfChoiceScreen(props: PdfChoiceScreenProps) {
  const { title, choice, backEvent, onTap, ...picker } = props;
  const list = usePageHolder(PdfListCubit);
  useEffect(() => {
    list.fetchPdf(choice);
  }, [list, choice]);
  useToolBack(backEvent);
  return (
    <main className={styles.screen}>
      <CustomAppBar title={title} />
      <PdfPicker {...picker}>
        {(pdf) => (
          <ChoiceRow onTap={() => onTap(pdf)}>
            <PdfItem file={pdf.file} isLocked={pdf.isLock} />
          </ChoiceRow>
        )}
      </PdfPicker>
    </main>
  );
}
