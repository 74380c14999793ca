/*
 * Turns the text of a submitted form into a page number within the document and hands it to the
 * caller, or keeps the number from going out and shows an error at the field.
 */
import { type FormEvent, useState } from "react";
import { DialogField, takeText } from "../dialog-field.tsx";
import { ViewerDialog } from "../viewer-dialog.tsx";
import { useTexts } from "../viewer-texts.ts";
import { readPageNumber } from "./read-page-number.ts";

interface GoToPageDialogProps {
  readonly pageCount: number;
  readonly onPage: (pageNumber: number) => void;
  readonly onClose: () => void;
}

/** Asks for a page's number and shows that page. */
export function GoToPageDialog({ pageCount, onPage, onClose }: GoToPageDialogProps) {
  const [isWrong, setWrong] = useState(false);
  const texts = useTexts();
  const go = (event: FormEvent<HTMLFormElement>) => {
    const pageNumber = readPageNumber(takeText(event), pageCount);
    // A page read is at least 1, so only undefined is falsy: of 12 pages, "12" passes, while "0"
    // and "13" don't. The submit's default action stays in force here, unlike below.
    if (pageNumber) return onPage(pageNumber);
    event.preventDefault();
    setWrong(true);
  };
  return (
    <ViewerDialog label={texts.goToPage} hasTitle action={texts.ok} onSubmit={go} onClose={onClose}>
      <DialogField
        hint={`1 - ${pageCount}`}
        label={texts.pageNumber}
        inputMode="numeric"
        autoComplete="off"
        error={isWrong && texts.wrongPageNumber}
      />
    </ViewerDialog>
  );
}
