/*
 * Shows the open note in a modal dialog and keeps what is typed as a draft beside it.
 * `annotations.opened` decides which note is shown, and the dialog's close event asks for none to
 * be open. Only saving writes the draft to the note. While the two differ,
 * `annotations.confirmDiscard` is set, and calling it brings up a second dialog whose outcome
 * settles the promise.
 */
import { keyboard } from "@paperlon/platform";
import { useEffect, useLayoutEffect, useRef, useState, useSyncExternalStore } from "react";
import { CloseButton, useModal, ViewerDialog } from "../viewer-dialog.tsx";
import { useTexts } from "../viewer-texts.ts";
import type { Annotation } from "./annotation.ts";
import type { DocumentAnnotations } from "./document-annotations.ts";
import styles from "./sticky-note-dialog.module.css";

/** Shows the text of the note that is open. */
export function StickyNoteDialog({ annotations }: { annotations: DocumentAnnotations }) {
  const note = useSyncExternalStore(annotations.subscribe, () => annotations.opened);
  // The key gives another note a fresh component, so that its draft starts from its own text and
  // not from the one typed before.
  return note && <OpenNote key={note.id} note={note} annotations={annotations} />;
}

interface OpenNoteProps {
  readonly note: Annotation;
  readonly annotations: DocumentAnnotations;
}

function OpenNote({ note, annotations }: OpenNoteProps) {
  const [text, setText] = useState(note.text);
  const texts = useTexts();
  const keyboardHeight = useSyncExternalStore(keyboard.subscribe, keyboard.getHeight);
  const [dialog, close] = useModal();
  const field = useRef<HTMLTextAreaElement>(null);
  useLayoutEffect(() => {
    // The cursor goes behind the last letter, so that typing carries on the text.
    const { length } = note.text;
    field.current!.focus();
    field.current!.setSelectionRange(length, length);
  }, [note]);
  const isChanged = text !== note.text;
  const [answer, setAnswer] = useState<(isDiscarded: boolean) => void>();
  // Kept in a ref: `onClose` must read what `onSubmit` has set, even where no render came between.
  const isDiscarded = useRef(false);
  useEffect(() => {
    // Typing the old text again takes both questions away, as the effect follows `isChanged` and
    // not each letter.
    if (!isChanged) return;
    // Nothing has it yet, so the browser asks whether to leave, and so do we.
    const ask = (event: Event) => event.preventDefault();
    addEventListener("beforeunload", ask);
    // React calls a function given to a state setter, so `resolve` is wrapped in another one to be
    // stored rather than called.
    annotations.confirmDiscard = () => new Promise((resolve) => setAnswer(() => resolve));
    return () => {
      removeEventListener("beforeunload", ask);
      annotations.confirmDiscard = undefined;
    };
  }, [annotations, isChanged]);
  const save = () => {
    note.text = text;
    close();
  };
  return (
    <>
      <dialog
        ref={dialog}
        dir="auto"
        className={styles.dialog}
        style={{
          background: `color-mix(in srgb, #fff 85%, ${note.color})`,
          paddingBottom: keyboardHeight,
        }}
        aria-label={texts.note}
        data-unsaved={isChanged || undefined}
        closedby="any"
        onClose={() => annotations.open(undefined)}
      >
        <div className={styles.content}>
          <div className={styles.bar}>
            <CloseButton onClick={close} />
            {!note.isLocked && (
              <button type="button" onClick={save}>
                {texts.save}
              </button>
            )}
          </div>
          <textarea
            ref={field}
            value={text}
            readOnly={note.isLocked}
            placeholder={texts.noteHint}
            aria-label={texts.noteHint}
            onChange={({ target }) => setText(target.value)}
          />
        </div>
      </dialog>
      {answer && (
        <ViewerDialog
          label={texts.exitAndDiscard}
          hasTitle
          action={texts.discard}
          onSubmit={() => {
            isDiscarded.current = true;
          }}
          onClose={() => {
            // Who asked goes on only where no dialog is open any more.
            if (isDiscarded.current) close();
            answer(isDiscarded.current);
            setAnswer(undefined);
          }}
        />
      )}
    </>
  );
}
