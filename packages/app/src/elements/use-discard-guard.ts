import { useEffect } from "react";
import { holdPage } from "../navigation/hold-page.ts";
import { useBackGuard } from "../navigation/route-context.ts";
import { DialogWidget } from "./dialog-widget.tsx";

/** Asks before back or the browser leaves work that nothing keeps. Who gives it up gets `discard`. */
export function useDiscardGuard(hasWork: boolean, discard: () => void): void {
  const ask = async () => {
    if (await DialogWidget.confirmDiscard()) discard();
  };
  useBackGuard(hasWork ? ask : undefined);
  useEffect(() => (hasWork ? holdPage() : undefined), [hasWork]);
}
