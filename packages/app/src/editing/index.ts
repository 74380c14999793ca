import { SignaturePadScreen } from "./signatures/signature-pad-screen.tsx";
import { SignatureScreen } from "./signatures/signature-screen.tsx";

export const editingScreens = {
  SignatureRoute: SignatureScreen,
  SignaturePadRoute: SignaturePadScreen,
};
