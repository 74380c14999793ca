/*
 * Joins a drawing surface, a bar for the pen and the buttons of the header around two holders: one
 * has the strokes with their undo and redo histories, the other the color and width for the next
 * stroke. Each finished stroke goes from the pad into the drawing, whose new state is then drawn
 * here. Saving moves the strokes to begin at 0, 0, has the shared SignatureBox write them to a
 * file, and closes the page with what the box returns.
 */
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { reportFailure } from "../../documents/actions/document-actions.ts";
import { IconButton } from "../../elements/icon-button.tsx";
import { useLandscape } from "../../elements/landscape.ts";
import { LoadingOverlay } from "../../elements/loading-overlay.tsx";
import { useDiscardGuard } from "../../elements/use-discard-guard.ts";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { usePageHolder } from "../../navigation/route-context.ts";
import { registry } from "../../state/holders.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { DrawCubit } from "./draw-cubit.ts";
import { PenBar } from "./pen-bar.tsx";
import { normalizeSignature } from "./signature.ts";
import { SignatureBox } from "./signature-box.ts";
import { SignaturePad } from "./signature-pad.tsx";
import styles from "./signature-pad-screen.module.css";
import { SignaturePadSettingCubit } from "./signature-pad-setting-cubit.ts";

/**
 * This merges with the Routes of the navigation in the types alone; nothing is registered by it
 * when the app runs.
 */
declare module "../../navigation/routes.ts" {
  interface Routes {
    /** Closes with the new signature, or with nothing. */
    SignaturePadRoute: object;
  }
}

/** Has a signature drawn, and keeps it. */
export function SignaturePadScreen() {
  useScreenView("SignaturePadScreen");
  useLandscape();
  const tr = useL10n();
  const drawing = usePageHolder(DrawCubit);
  const { strokes, undoHistory, redoHistory } = useStateOf(drawing);
  const setting = usePageHolder(SignaturePadSettingCubit);
  const { signColor: color, strokeWidth: width } = useStateOf(setting);
  // Taken from the strokes, while the erase and undo buttons go by the undo history: a drawing
  // without strokes can't be saved, even if there are steps to undo.
  const isDrawn = strokes.length > 0;

  useDiscardGuard(isDrawn, () => appRouter.pop());

  const save = async () => {
    // The button is merely marked with aria-disabled, which doesn't stop clicks, so an empty
    // drawing has to be turned away here.
    if (!isDrawn) return;
    const signature = await LoadingOverlay.during(
      () => registry.get(SignatureBox).add(normalizeSignature(strokes)),
      (error) => reportFailure([tr.signature], error),
    );
    // Without a saved signature the page stays open and the drawing is still there. The strokes
    // remain after saving too, so the guard is still on: this calls pop, as the guard's own
    // callback does, and not maybePop like the cross.
    if (signature) appRouter.pop(signature);
  };
  return (
    <main className={styles.screen} aria-label={tr.createSignature}>
      <header className={styles.header}>
        <IconButton icon="close" label={tr.cancel} onClick={() => appRouter.maybePop()} />
        <IconButton
          icon="restart"
          label={tr.erase}
          aria-disabled={undoHistory.length === 0}
          onClick={() => drawing.clear()}
        />
        <hr />
        <IconButton
          icon="undo"
          label={tr.undo}
          aria-disabled={undoHistory.length === 0}
          onClick={() => drawing.undo()}
        />
        <IconButton
          icon="redo"
          label={tr.redo}
          aria-disabled={redoHistory.length === 0}
          onClick={() => drawing.redo()}
        />
        <IconButton icon="check" label={tr.done} aria-disabled={!isDrawn} onClick={save} />
      </header>
      <SignaturePad
        strokes={strokes}
        pen={{ color, width }}
        onStroke={(stroke) => drawing.addStroke(stroke)}
      />
      <PenBar cubit={setting} />
    </main>
  );
}
