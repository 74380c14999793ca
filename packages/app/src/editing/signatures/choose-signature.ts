import { reportFailure } from "../../documents/actions/document-actions.ts";
import { L10n } from "../../l10n/l10n.ts";
import { logger } from "../../logger.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { registry } from "../../state/holders.ts";
import type { Signature } from "./signature.ts";
import { SignatureBox } from "./signature-box.ts";
import type {} from "./signature-pad-screen.tsx";
import { drawPicture, type SignaturePicture } from "./signature-picture.ts";
import type {} from "./signature-screen.tsx";

/**
 * Lets the user choose a signature, or draw the first one. Completes with its picture, or with
 * nothing when the user gives up.
 */
export async function chooseSignature(): Promise<SignaturePicture | undefined> {
  try {
    const box = registry.get(SignatureBox);
    const { top } = appRouter;
    await box.load();
    // Who is impatient has gone on meanwhile.
    if (appRouter.top !== top) return undefined;
    const route = box.state.length > 0 ? "SignatureRoute" : "SignaturePadRoute";
    const signature = (await appRouter.push(route)) as Signature | undefined;
    return signature && (await drawPicture(signature));
  } catch (error) {
    logger.error("No signature could be chosen", error);
    reportFailure([L10n.tr.signature], error);
    return undefined;
  }
}
