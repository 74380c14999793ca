import type { Drawing, DrawnText } from "@paperlon/viewer";
import { flushSync } from "react-dom";
import { fromHex, hexOf } from "../colors/color.ts";
import type { Editor } from "../editor/editor.ts";
import { findPlace, keepOnPage, middleOf, placeAt } from "../editor/placing.ts";
import { showTextEditorBottomSheet } from "./text-editor-sheet.tsx";

interface WritingOptions {
  readonly title: string;
  readonly validate?: (text: string) => string | undefined;
}

/** Has the user write a placed text, which follows on its page. One without letters goes. */
export async function writeText(
  editor: Editor,
  drawing: Drawing<DrawnText>,
  options: WritingOptions,
): Promise<void> {
  const { controller } = editor;
  const { text, color } = drawing.look;
  const isNew = text === "";
  const geometry = await controller.getPageGeometry(drawing.pageNumber);
  const middle = middleOf(findPlace(drawing.look, geometry));
  const opener = document.activeElement as HTMLElement;
  // Its frame takes the focus, and gets it back after the sheet.
  if (isNew) flushSync(() => controller.previewDrawing(drawing, {}));
  const focusVisible = document.activeElement!.matches(":focus-visible");
  await showTextEditorBottomSheet({
    ...options,
    frame: editor.frame,
    text,
    color: fromHex(color.slice(1)),
    onChange(text, color) {
      const look = { ...drawing.look, text, color: `#${hexOf(color)}` };
      // What is new grows out of the middle, the rest where it begins.
      const kept = isNew ? placeAt(look, middle, geometry) : keepOnPage(look, geometry);
      controller.previewDrawing(drawing, kept);
    },
  });
  if (drawing.look.text.trim() !== "") {
    controller.changeDrawing(drawing, {});
    const body = editor.frame.state?.querySelector("button");
    // Who has typed with a finger is shown no more of the focus than before.
    (body ?? opener).focus({ preventScroll: true, focusVisible });
  } else {
    editor.update({ taken: undefined });
    controller.removeDrawing(drawing);
    opener.focus({ preventScroll: true });
  }
}
