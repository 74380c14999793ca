import { OfficeError, office } from "@paperlon/platform";
import { useEffect, useEffectEvent, useState } from "react";
import { baseName, isolate } from "../documents/store/file-name.ts";
import { explainError } from "../l10n/failures.ts";
import { L10n } from "../l10n/l10n.ts";
import { useRefusal } from "./use-refusal.ts";

/**
 * Has a PDF made that looks like the document, and gives its path once it is there. That stays when
 * the document gets another name. Where there can't be one, the user hears why, and `leave` is called.
 */
export function useOfficePdf(path: string, leave: () => void) {
  const refuse = useRefusal(path, leave);
  const [pdf, setPdf] = useState<string>();
  /** How much of what it takes is there, from 0 to 1, while that is fetched first. */
  const [fetched, setFetched] = useState<number>();
  const onFailure = useEffectEvent((error: unknown) => refuse(explain(error, path)));
  useEffect(() => {
    if (pdf) return;
    const waiting = new AbortController();
    const { signal } = waiting;
    office.toPdf(path, { signal, onFetch: setFetched }).then(setPdf, (error) => {
      if (!signal.aborted) void onFailure(error);
    });
    return () => waiting.abort();
  }, [path, pdf]);
  return { pdf, fetched };
}

function explain(error: unknown, path: string): { title: string; text: string } {
  if (!(error instanceof OfficeError) || error.code !== "password") return explainError(error);
  const { unableToViewTheFile, passwordProtected } = L10n.tr;
  return { title: unableToViewTheFile, text: passwordProtected(isolate(baseName(path))) };
}
