/*
 * Shows a sheet with a text field and a choice of colours, and reports each change to whoever
 * opened it. The sheet keeps its own copy of text and colour, and `onChange` gets both together,
 * so there is no result to hand back on closing. While it is open it lifts the pages so that the
 * edited text stays in sight, and it holds the page as long as the text differs from the first
 * one.
 */
import { useEffect, useRef, useState } from "react";
import { Heading } from "react-aria-components";
import { BottomSheet } from "../../elements/bottom-sheet.tsx";
import { IconButton } from "../../elements/icon-button.tsx";
import { TextField } from "../../elements/text-field.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { holdPage } from "../../navigation/hold-page.ts";
import { useRoute } from "../../navigation/route-context.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import type { ValueCubit } from "../../state/value-cubit.ts";
import type { Color } from "../colors/color.ts";
import { ColorsTab } from "../colors/colors-tab.tsx";
import { liftPages } from "./lift-pages.ts";
import styles from "./text-editor-sheet.module.css";

interface TextEditorOptions {
  readonly title: string;
  /** What surrounds the text on its page, which may come after the sheet. */
  readonly frame: ValueCubit<HTMLElement | undefined>;
  readonly text: string;
  readonly color: Color;
  /** Hears of each change at once. */
  readonly onChange: (text: string, color: Color) => void;
  /** Says what is wrong with a text, if anything is. */
  readonly validate?: ((text: string) => string | undefined) | undefined;
}

/** Has a text typed, and its colour chosen. Whatever closes the sheet keeps both. */
export async function showTextEditorBottomSheet(options: TextEditorOptions): Promise<void> {
  // `close` is called without a value, and the promise only tells that the sheet is gone.
  await appRouter.show((close) => <TextEditorBottomSheet {...options} close={() => close()} />);
}

function TextEditorBottomSheet(props: TextEditorOptions & { readonly close: () => void }) {
  const { title, onChange, validate, close } = props;
  const tr = useL10n();
  // The props only give the first values; from then on the state here is what counts.
  const [text, setText] = useState(props.text);
  const [color, setColor] = useState(props.color);
  const [error, setError] = useState<string>();
  const form = useRef<HTMLFormElement>(null);
  const { isLeaving } = useRoute();
  const frame = useStateOf(props.frame);
  useEffect(() => {
    // The frame may be missing at first, and the effect runs again once it comes. When the sheet
    // starts to leave, the cleanup of the last run puts the pages back.
    if (!frame || isLeaving) return;
    // `liftPages` finds the sheet and its overlay as parent and grandparent of this dialog, so it
    // depends on how `BottomSheet` nests them.
    return liftPages(frame, form.current!.closest<HTMLElement>("[role=dialog]")!);
  }, [frame, isLeaving]);
  // Compared with the text at opening: typing a letter and deleting it again lets go of the page.
  const isChanged = text !== props.text;
  // The document has it only once the sheet is closed.
  useEffect(() => (isChanged ? holdPage() : undefined), [isChanged]);
  // A text with an error is reported all the same, so the preview on the page keeps up with the
  // field.
  const changeText = (next: string) => {
    setText(next);
    setError(validate?.(next));
    onChange(next, color);
  };
  return (
    <BottomSheet isClear>
      <form
        ref={form}
        className={styles.form}
        onSubmit={(event) => {
          // Without this the browser would send the form and load the page anew when Enter is
          // pressed.
          event.preventDefault();
          close();
        }}
      >
        <Heading slot="title" className={styles.title}>
          {title}
        </Heading>
        <TextField
          label={title}
          placeholder={tr.addText}
          value={text}
          onChange={changeText}
          error={error}
          autoFocus
          dir="auto"
          enterKeyHint="done"
          action={
            text && <IconButton icon="clean" label={tr.clear} onClick={() => changeText("")} />
          }
        />
      </form>
      <ColorsTab
        color={color}
        onChange={(next) => {
          setColor(next);
          // `color` still holds the old value until the next render, so the new one is passed on
          // directly.
          onChange(text, next);
        }}
      />
    </BottomSheet>
  );
}
