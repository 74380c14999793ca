/*
 * Offers the tool that has a signature chosen and places it as a picture, or does nothing without
 * one.
 */
import type { EditorTool } from "../editor/editor-tool.ts";
import { placePicture } from "../pictures/place-picture.ts";
import { chooseSignature } from "./choose-signature.ts";

export const addSignature: EditorTool = {
  label: (tr) => tr.sign,
  icon: "sign",
  async start(editor) {
    const signature = await chooseSignature();
    if (signature) await placePicture(editor, addSignature.label, signature);
  },
};
