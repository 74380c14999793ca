import { useEffect, useEffectEvent } from "react";
import { appRouter } from "../navigation/app-router.ts";
import { useRoute } from "../navigation/route-context.ts";

interface DocumentKeys {
  /** Ctrl+F */
  readonly search: () => void;
  /** Ctrl+P */
  readonly print: () => void;
}

/** Takes over keys of the browser, which would search and print the screen in place of the document. */
export function useDocumentKeys({ search, print }: DocumentKeys): void {
  const { route } = useRoute();
  const press = useEffectEvent((event: KeyboardEvent) => {
    const { key, ctrlKey, metaKey, shiftKey, altKey } = event;
    if (!(ctrlKey || metaKey) || shiftKey || altKey || appRouter.top !== route) return;
    const act = new Map([
      ["f", search],
      ["p", print],
    ]).get(key.toLowerCase());
    if (!act) return;
    event.preventDefault();
    if (!event.repeat) act();
  });
  useEffect(() => {
    const listening = new AbortController();
    addEventListener("keydown", (event) => press(event), { signal: listening.signal });
    return () => listening.abort();
  }, []);
}
