/*
 * Lists what the shared SignatureBox holds and closes with the signature that is tapped. The pad
 * adds to the same box, so a new signature reaches this list through the box's state and not
 * through the result of the route pushed here. Labels count by position while keys are the file
 * paths: once the first is deleted, the second is called 1 but keeps its element.
 */
import { reportFailure } from "../../documents/actions/document-actions.ts";
import { CustomAppBar } from "../../elements/custom-app-bar.tsx";
import { Icon } from "../../elements/icons/icon.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { logger } from "../../logger.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { registry } from "../../state/holders.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { EmptySignature } from "./empty-signature.tsx";
import { type SavedSignature, SignatureBox } from "./signature-box.ts";
import { SignatureItem } from "./signature-item.tsx";
import styles from "./signature-screen.module.css";

declare module "../../navigation/routes.ts" {
  interface Routes {
    /** Closes with the chosen signature, or with nothing. */
    SignatureRoute: object;
  }
}

/** Has one of the kept signatures chosen, deletes them, and leads to a new one. */
export function SignatureScreen() {
  const tr = useL10n();
  const box = registry.get(SignatureBox);
  const signatures = useStateOf(box);
  const remove = async (signature: SavedSignature) => {
    try {
      // The box drops the signature from its state after the file is gone, so a failure leaves it
      // in the list. A file that was already missing counts as deleted.
      await box.delete(signature);
    } catch (error) {
      // Nothing waits for the promise that the click handler starts, so errors have to end here:
      // the log gets the details, and the user is told.
      logger.error("A signature was not deleted", error);
      reportFailure([tr.signature], error);
    }
  };
  return (
    <main className={styles.screen}>
      <CustomAppBar title={tr.signature} />
      {signatures.length === 0 ? (
        <EmptySignature />
      ) : (
        <ol className={styles.list}>
          {signatures.map((signature, index) => (
            <li key={signature.path}>
              <SignatureItem
                signature={signature}
                label={`${tr.signature} ${index + 1}`}
                onSelect={() => appRouter.pop(signature)}
                onDelete={() => remove(signature)}
              />
            </li>
          ))}
        </ol>
      )}
      <button
        type="button"
        className={styles.create}
        onClick={() => appRouter.push("SignaturePadRoute")}
      >
        <Icon name="add" />
        {tr.createSignature}
      </button>
    </main>
  );
}
