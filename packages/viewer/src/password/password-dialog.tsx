/*
 * Shows a dialog for as long as the prompt's state isn't closed, and hands it each password that
 * is submitted. Submitting and closing only call the prompt; its new state comes back through the
 * subscription and decides what is rendered.
 */
import { useState, useSyncExternalStore } from "react";
import { DialogField, takeText } from "../dialog-field.tsx";
import { ViewerDialog } from "../viewer-dialog.tsx";
import { useTexts } from "../viewer-texts.ts";
import type { PasswordPrompt } from "./password-prompt.ts";

/** Asks for the password of a document that doesn't open without. */
export function PasswordDialog({ prompt }: { readonly prompt: PasswordPrompt }) {
  const state = useSyncExternalStore(prompt.subscribe, prompt.getState);
  // Closing unmounts the form, so the next prompt starts with the password masked again. From open
  // to refused it stays mounted and keeps that choice.
  return state !== "closed" && <OpenPrompt prompt={prompt} isRefused={state === "refused"} />;
}

function OpenPrompt(props: { readonly prompt: PasswordPrompt; readonly isRefused: boolean }) {
  const { prompt, isRefused } = props;
  const [isReadable, setReadable] = useState(false);
  const texts = useTexts();
  return (
    <ViewerDialog
      label={texts.passwordProtected}
      hasTitle
      action={texts.open}
      onSubmit={(event) => {
        // It stays open until the password has opened the document.
        event.preventDefault();
        // This first sets the state back to open, which removes the last try's error; a refusal
        // brings it back unless the prompt was closed meanwhile.
        prompt.answer(takeText(event));
      }}
      onClose={prompt.close}
    >
      <DialogField
        hint={texts.passwordHint}
        label={texts.password}
        type={isReadable ? "text" : "password"}
        autoComplete="off"
        error={isRefused && texts.wrongPassword}
      >
        <button
          type="button"
          aria-label={texts.showPassword}
          aria-pressed={isReadable}
          onClick={() => setReadable(!isReadable)}
        >
          <svg viewBox="0 0 24 24" aria-hidden="true">
            <path d="M2 12Q12 -1 22 12Q12 25 2 12Z" />
            <circle cx="12" cy="12" r="3" />
            {isReadable && <path d="M4 4L20 20" />}
          </svg>
        </button>
      </DialogField>
    </ViewerDialog>
  );
}
