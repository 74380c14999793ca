/*
 * Pairs the names of the editing routes with the screens that show them.
 */
import { EditPdfScreen } from "./editor/edit-pdf-screen.tsx";
import { SignaturePadScreen } from "./signatures/signature-pad-screen.tsx";
import { SignatureScreen } from "./signatures/signature-screen.tsx";

export const editingScreens = {
  EditPdfRoute: EditPdfScreen,
  SignatureRoute: SignatureScreen,
  SignaturePadRoute: SignaturePadScreen,
};
