/*
 * Lets the user pick a language or a style for the chosen pages, then sends their text to
 * AIService and opens the result. PageTextCubit reads the pages as soon as the screen opens, which
 * feeds the notice about pages without text, and is asked again when the user starts. Starting
 * shows an advertisement, checks that this screen is still on top, waits for the answer and pushes
 * AIResultRoute. Failures from reading or from the service end in one error dialog.
 */
import { useEffect, useState } from "react";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { FileName } from "../../documents/rows/file-name.tsx";
import type { FileModel } from "../../documents/store/file-model.ts";
import { isolate } from "../../documents/store/file-name.ts";
import { Button } from "../../elements/button.tsx";
import { CustomAppBar } from "../../elements/custom-app-bar.tsx";
import { showErrorDialog } from "../../elements/error-dialog.tsx";
import { Icon } from "../../elements/icons/icon.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { logger } from "../../logger.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { usePageHolder, useRoute } from "../../navigation/route-context.ts";
import type { Routes } from "../../navigation/routes.ts";
import { Advertisement } from "../../placements/advertisement.tsx";
import { placements } from "../../placements/placements.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import type { PdfGridCubit } from "../../steps/page-grid/pdf-grid-cubit.ts";
import { AIService } from "../service/ai-service.ts";
import type { PageChoice } from "../service/read-pages.ts";
import { type SummaryType, summaryTypes } from "../service/summary-type.ts";
import styles from "./ai-detail-screen.module.css";
import { type Choice, showChoiceSheet } from "./choice-sheet.tsx";
import { explainAssistant } from "./explain-assistant.ts";
import { PageTextCubit } from "./page-text-cubit.ts";
import { waitForAssistant } from "./wait-for-assistant.tsx";

declare module "../../navigation/routes.ts" {
  interface Routes {
    AIDetailRoute: {
      /** What the pages are from. */
      pdfModel: FileModel;
      /**
       * Its pageIndexes give the number of pages shown on the card, and the whole choice goes to
       * PageTextCubit.
       */
      choice: PageChoice;
      /** Has the pictures of the pages. */
      grid: PdfGridCubit;
      isAITranslate: boolean;
    };
  }
}

/** Asks for the tone of a summary or the language of a translation, and has it made. */
export function AIDetailScreen(props: Routes["AIDetailRoute"]) {
  const { pdfModel, choice, grid, isAITranslate } = props;
  useScreenView("AIDetailScreen");
  const tr = useL10n();
  const { route } = useRoute();
  const pageTexts = usePageHolder(PageTextCubit);
  // Reading begins before the user starts, so that the notice can appear early. A failure is
  // swallowed here because start calls read again and reports what that throws.
  useEffect(() => {
    // Whoever starts the assistant is told what went wrong.
    pageTexts.read(choice).catch(() => undefined);
  }, [pageTexts, choice]);
  // Holds a language code or a summary type, depending on the mode. React calls findEnglish
  // itself, for the first render, since it is passed as a function.
  const [wanted, setWanted] = useState(isAITranslate ? findEnglish : "informative");
  // A copy in state, because a change of AIService.address alone would not render the screen
  // again.
  const [address, setAddress] = useState(AIService.address);

  const title = isAITranslate ? tr.aITranslate : tr.aISummary;
  // Pairs of value and label. The summary types are also keys of the catalogue, so a new type
  // needs a text of the same name.
  const choices: readonly Choice[] = isAITranslate
    ? AIService.languages.map(({ code, name }) => [code, name])
    : summaryTypes.map((type) => [type, tr[type]]);
  const choose = () => {
    showChoiceSheet({
      title: isAITranslate ? tr.language : tr.summaryStyle,
      choices,
      chosen: wanted,
      onChange: setWanted,
    });
  };
  const start = async () => {
    await placements.show(isAITranslate ? "interTranslate" : "interSummary");
    // The user may have left or opened something else during the advertisement. Then no text is
    // sent.
    if (appRouter.top !== route) return;
    try {
      // The result holds either translateModel or summaryModel and is passed unchanged as the
      // parameters of AIResultRoute. The cast to SummaryType relies on wanted being set from
      // summaryTypes in this mode.
      const result = await waitForAssistant(isAITranslate, async (options) => {
        const texts = await pageTexts.read(choice);
        return isAITranslate
          ? { translateModel: await AIService.translatePdf(texts, wanted, options) }
          : { summaryModel: await AIService.summarizePdf(texts, wanted as SummaryType, options) };
      });
      // No result means that there is nothing to open, and it isn't treated as an error.
      if (result) appRouter.push("AIResultRoute", result);
    } catch (error) {
      logger.error("The assistant gave no result", error);
      void showErrorDialog(title, explainAssistant(error));
    } finally {
      // It may have changed, also for who gave up waiting.
      setAddress(AIService.address);
    }
  };
  // The label of the selector falls back to "English" when wanted matches no choice, as with an
  // empty list of languages. The address is shown above the button, so the user sees where the
  // text goes before starting.
  return (
    <main className={styles.screen}>
      <CustomAppBar title={title} />
      <div className={styles.content}>
        <section className={styles.card}>
          <Preview grid={grid} />
          <div>
            <FileName path={pdfModel.file.path} />
            <small>{tr.pagesChosen(choice.pageIndexes.length)}</small>
          </div>
        </section>
        <TextNotice texts={useStateOf(pageTexts)} />
        <h2>{isAITranslate ? tr.translateTo : tr.summaryStyle}</h2>
        <button type="button" className={styles.selector} onClick={choose}>
          <span>{choices.find(([value]) => value === wanted)?.[1] ?? "English"}</span>
          <Icon name="arrowDown" size={20} />
        </button>
      </div>
      <footer className={styles.footer}>
        <p>{tr.textGoesTo(isolate(address))}</p>
        <Button onClick={start}>{isAITranslate ? tr.startTranslate : tr.startSummary}</Button>
      </footer>
      <Advertisement place="bannerAssistant" />
    </main>
  );
}

function findEnglish(): string {
  const { languages } = AIService;
  // Compares without regard to case but returns the code as the service spells it, because the
  // selector later looks for an exact match. A service that lists "English" gives "English".
  // Without it the first language is taken, and with no languages at all "english".
  const english = languages.find(({ code }) => code.toLowerCase() === "english");
  return (english ?? languages[0])?.code ?? "english";
}

/** The first page, once its picture is there. */
function Preview({ grid }: { grid: PdfGridCubit }) {
  // There may be no pages yet, and a picture may be something other than an object. In both cases
  // the box stays empty.
  const picture = useStateOf(grid).pages[0]?.picture;
  return (
    <div className={styles.preview}>
      {typeof picture === "object" && <img src={picture.address} alt="" draggable={false} />}
    </div>
  );
}

/** Says which pages have nothing to read. */
function TextNotice({ texts }: { texts: readonly string[] | undefined }) {
  const tr = useL10n();
  // Undefined texts count as none missing, so nothing is claimed before the pages are read. With 2
  // empty texts of 5 the notice says that 2 are left out, and with 5 of 5 that there is no text.
  const missing = texts?.filter((text) => !text).length ?? 0;
  // The paragraph is there even when empty, since screen readers announce changes within an
  // existing status region more reliably than a new one.
  return (
    <p className={styles.notice} role="status">
      {missing > 0 && (missing === texts!.length ? tr.pagesWithoutText : tr.pagesLeftOut(missing))}
    </p>
  );
}
