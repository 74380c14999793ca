/*
 * Draws the page badge and the assistant's button over an open PDF, and nothing while the
 * controller counts no pages. The button comes from a context, the bars' state from the page's own
 * holder, and the page count from the controller.
 */
import type { PdfViewerController } from "@paperlon/viewer";
import { useContext, useSyncExternalStore } from "react";
import { type AssistantButtonProps, OffersContext } from "../documents/tool.ts";
import { usePageHolder } from "../navigation/route-context.ts";
import { useStateOf } from "../state/use-state-of.ts";
import styles from "./document-corner.module.css";
import { PageBadge } from "./page-badge.tsx";
import { ToggleUiCubit } from "./toggle-ui-cubit.ts";

interface DocumentCornerProps extends AssistantButtonProps {
  controller: PdfViewerController;
}

/** What stands above the bottom bar: where the reader is, and the assistant, which goes with the bars. */
export function DocumentCorner({ controller, getDocument }: DocumentCornerProps) {
  const { AssistantButton } = useContext(OffersContext);
  const areBarsShown = useStateOf(usePageHolder(ToggleUiCubit));
  // The snapshot is a boolean, so a notice from the controller draws this anew only when the count
  // leaves zero or returns to it.
  const isOpen = useSyncExternalStore(controller.subscribe, () => controller.pageCount > 0);
  if (!isOpen) return null;
  return (
    <div className={`${styles.corner} ${areBarsShown ? "" : styles.bare}`}>
      <PageBadge controller={controller} />
      <div className={styles.assistant}>
        <AssistantButton getDocument={getDocument} />
      </div>
    </div>
  );
}
