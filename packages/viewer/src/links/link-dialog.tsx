/*
 * Renders nothing until a web address is offered, then asks about it; closing withdraws the offer,
 * which notifies the store and empties the dialog again.
 */
import { useSyncExternalStore } from "react";
import { ViewerDialog } from "../viewer-dialog.tsx";
import { useTexts } from "../viewer-texts.ts";
import type { DocumentLinks } from "./document-links.ts";
import styles from "./link-dialog.module.css";

/** Asks before a link leads out of the document. */
export function LinkDialog({ links }: { readonly links: DocumentLinks }) {
  const address = useSyncExternalStore(links.subscribe, () => links.offered);
  const texts = useTexts();
  const close = () => {
    links.offered = undefined;
  };
  if (address === undefined) return null;
  // The text around the address is kept apart from it, so that only the address is forced left to
  // right: "Open A?" cut at "A" gives "Open " and "?".
  const [before, ...after] = texts.openPageAt(address).split(address);
  return (
    <ViewerDialog
      label={texts.openWebPage}
      hasTitle
      action={texts.open}
      onSubmit={() => open(address, "_blank", "noopener")}
      onClose={close}
    >
      <p className={styles.question}>
        {before}
        <bdi dir="ltr">{address}</bdi>
        {after.join(address)}
      </p>
    </ViewerDialog>
  );
}
