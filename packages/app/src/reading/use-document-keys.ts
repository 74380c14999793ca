import { useEffect, useEffectEvent } from "react";
import { appRouter } from "../navigation/app-router.ts";
import { useRoute } from "../navigation/route-context.ts";

interface DocumentKeys {
  /** Ctrl+F */
  readonly search: () => void;
  /** Ctrl+P */
  readonly print: () => void;
  /** Home, End, Page Up and Page Down while a button has the focus, which needs none of them. */
  readonly scroll: (event: KeyboardEvent) => void;
}

const scrollKeys = ["Home", "End", "PageUp", "PageDown"];

/** Takes over keys of the browser, which would search and print the screen in place of the document. */
export function useDocumentKeys({ search, print, scroll }: DocumentKeys): void {
  const { route } = useRoute();
  const press = useEffectEvent((event: KeyboardEvent) => {
    const { key, ctrlKey, metaKey, shiftKey, altKey } = event;
    if (appRouter.top !== route) return;
    const isOnButton = (event.target as Element).matches("button");
    if (isOnButton && scrollKeys.includes(key)) scroll(event);
    if (!(ctrlKey || metaKey) || shiftKey || altKey) return;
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
