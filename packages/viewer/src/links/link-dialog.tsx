import { useSyncExternalStore } from "react";
import { ViewerDialog } from "../viewer-dialog.tsx";
import type { DocumentLinks } from "./document-links.ts";
import styles from "./link-dialog.module.css";

/** Asks before a link leads out of the document. */
export function LinkDialog({ links }: { readonly links: DocumentLinks }) {
  const address = useSyncExternalStore(links.subscribe, () => links.offered);
  const close = () => {
    links.offered = undefined;
  };
  if (address === undefined) return null;
  return (
    <ViewerDialog
      label="Open Web Page"
      hasTitle
      action="OPEN"
      onSubmit={() => open(address, "_blank", "noopener")}
      onClose={close}
    >
      <p className={styles.question}>
        Do you want to open the page at
        <br />
        <bdi dir="ltr">{address}?</bdi>
      </p>
    </ViewerDialog>
  );
}
