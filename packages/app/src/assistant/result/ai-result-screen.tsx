/*
 * Shows a finished summary or translation and saves it as a PDF on request. Either result becomes
 * the same kind of nodes, from which both the React elements and the file are made, so screen and
 * paper share one content. Until a file has been written, the page is held and leaving a long
 * translation is guarded.
 */
import { TaskRunner } from "@paperlon/platform";
import { createElement, type ReactNode, useEffect, useMemo, useState } from "react";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { reportFailure } from "../../documents/actions/document-actions.ts";
import { Button } from "../../elements/button.tsx";
import { CustomAppBar } from "../../elements/custom-app-bar.tsx";
import { DialogWidget } from "../../elements/dialog-widget.tsx";
import { IconButton } from "../../elements/icon-button.tsx";
import { useDiscardGuard } from "../../elements/use-discard-guard.ts";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { goToDocuments } from "../../navigation/go-to-documents.ts";
import { holdPage } from "../../navigation/hold-page.ts";
import type { Routes } from "../../navigation/routes.ts";
import { Advertisement } from "../../placements/advertisement.tsx";
import { makeNewFile } from "../../steps/result/make-new-file.ts";
import { type HtmlNode, readHtml } from "../service/read-html.ts";
import type { DocumentModel, TranslateModel } from "../service/records.ts";
import styles from "./ai-result-screen.module.css";
import { describeSummary } from "./describe-summary.ts";
import type { writeResult } from "./write-result.ts";

declare module "../../navigation/routes.ts" {
  interface Routes {
    AIResultRoute: { summaryModel: DocumentModel } | { translateModel: TranslateModel };
  }
}

/**
 * The import of writeResult is only a type, so the task is started by its name.
 */
const tasks = new TaskRunner<{ writeResult: typeof writeResult }>();

/** A translation of so many characters took minutes, and perhaps money. */
const costlyLength = 10_000;

/** Shows what the assistant has made of a document, and writes it into a PDF. */
export function AIResultScreen(result: Routes["AIResultRoute"]) {
  useScreenView("AIResultScreen");
  const tr = useL10n();
  const summary = "summaryModel" in result ? result.summaryModel : undefined;
  const translation = "translateModel" in result ? result.translateModel : undefined;
  // The texts in tr belong to the dependencies because describeSummary writes its headings into
  // the nodes.
  const nodes = useMemo(
    () => (summary ? describeSummary(summary, tr) : readHtml(translation?.content ?? "")),
    [summary, translation, tr],
  );
  const [isKept, setKept] = useState(false);
  // What holdPage returns is the cleanup of the effect, so the hold ends when isKept turns true or
  // the screen goes away.
  useEffect(() => (isKept ? undefined : holdPage()), [isKept]);
  // With 9,999 characters the user leaves without a question, with 10,000 not until the file is
  // kept. A summary counts as 0.
  const isCostly = !isKept && (translation?.content?.length ?? 0) >= costlyLength;
  useDiscardGuard(isCostly, () => appRouter.pop());
  const goHome = async () => {
    if (!isCostly || (await DialogWidget.confirmDiscard())) goToDocuments();
  };
  const download = () => {
    // Shared by make and onFailure: the name is known only once make receives it, and a failed
    // write is reported under it.
    let name = "";
    void makeNewFile({
      name: summary ? "pdfSummary" : "pdfTranslate",
      async make(fileName) {
        name = fileName;
        const file = await tasks.run("writeResult", { nodes, fileName });
        // Stands after the awaited write, so a failed one leaves both the hold and the guard in
        // place.
        setKept(true);
        return file;
      },
      title: tr.downloadSuccess,
      onFailure: (error) => reportFailure([`${name}.pdf`], error),
      isAbove: true,
      aiSuccess: true,
    });
  };
  return (
    <main className={styles.screen}>
      <CustomAppBar
        title={tr.result}
        actions={<IconButton icon="home" label={tr.goHome} onClick={goHome} />}
      />
      <div className={styles.content}>
        <article className={styles.result} dir="auto">
          {hasText(nodes) ? nodes.map(toElement) : <p className={styles.empty}>{tr.noTranslate}</p>}
        </article>
      </div>
      <footer className={styles.footer}>
        <Button icon="download" onClick={download}>
          {tr.download}
        </Button>
      </footer>
      <Advertisement place="bannerAssistant" />
    </main>
  );
}

function hasText(nodes: readonly HtmlNode[]): boolean {
  // Looks at any depth and stops at the first text that isn't blank. A paragraph with only a space
  // in it counts as empty.
  return nodes.some((node) =>
    typeof node === "string" ? node.trim() !== "" : hasText(node.children),
  );
}

/**
 * The key is the place among the siblings, which map passes as its second argument. Strings go to
 * React as text, not as markup.
 */
function toElement(node: HtmlNode, key: number): ReactNode {
  if (typeof node === "string") return node;
  const { name, children } = node;
  // The signs of a list stand where its text begins.
  const attributes = name === "ul" || name === "ol" ? { key, dir: "auto" } : { key };
  return createElement(name, attributes, ...children.map(toElement));
}
