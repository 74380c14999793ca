import { useEffect } from "react";
import { keepDocument } from "../../documents/actions/kept-documents.ts";
import { baseName } from "../../documents/store/file-name.ts";
import { logger } from "../../logger.ts";
import type { Editor } from "./editor.ts";

/**
 * Keeps the edited document apart from its file while the page is hidden: browsers and phones may end it
 * then without a question.
 */
export function useKeptEdits(editor: Editor, path: string): void {
  useEffect(() => {
    let hiding = new AbortController();
    // Who is asked whether to leave is there again, or gives the edits up.
    const drop = () => hiding.abort();
    const keep = async ({ signal }: AbortController) => {
      editor.hurry?.();
      const file = await editor.controller.saveShown();
      if (file && !signal.aborted) await keepDocument(baseName(path), file, signal);
    };
    const follow = () => {
      drop();
      if (!document.hidden) return;
      hiding = new AbortController();
      keep(hiding).catch((error) => logger.error("Keeping edits failed", error));
    };
    document.addEventListener("visibilitychange", follow);
    addEventListener("beforeunload", drop);
    return () => {
      document.removeEventListener("visibilitychange", follow);
      removeEventListener("beforeunload", drop);
      drop();
    };
  }, [editor, path]);
}
