/*
 * Presents either translation or summary, depending on one flag, and leads on to the file picker.
 * The flag selects the title, picture, description, points and label of the button, and is passed
 * on to the picker as isAITranslate. The texts come from the catalogue, and Emphasized turns the
 * marked part of the description into an element.
 */
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { Button } from "../../elements/button.tsx";
import { CustomAppBar } from "../../elements/custom-app-bar.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import type { Routes } from "../../navigation/routes.ts";
import { Advertisement } from "../../placements/advertisement.tsx";
import { WorkPicture } from "../pictures.tsx";
import styles from "./ai-guide-screen.module.css";

declare module "../../navigation/routes.ts" {
  interface Routes {
    AIGuideRoute: { isTranslate: boolean };
  }
}

/** Says what the assistant can do, before it is used for the first time. */
export function AIGuideScreen({ isTranslate }: Routes["AIGuideRoute"]) {
  useScreenView("AIGuideScreen");
  const tr = useL10n();
  // The texts also serve as keys of the list, so the four of one kind must differ from each other.
  const points = isTranslate
    ? [tr.translate1, tr.translate2, tr.translate3, tr.translate4]
    : [tr.summary1, tr.summary2, tr.summary3, tr.summary4];
  return (
    <main className={styles.screen}>
      <CustomAppBar title={isTranslate ? tr.aITranslate : tr.aISummary} />
      <div className={styles.content}>
        <WorkPicture isTranslate={isTranslate} />
        <section>
          <Emphasized
            text={isTranslate ? tr.ai_translate_description : tr.ai_summary_description}
          />
          <ul>
            {points.map((point) => (
              <li key={point}>{point}</li>
            ))}
          </ul>
        </section>
      </div>
      <footer className={styles.footer}>
        <Button onClick={() => appRouter.push("AIFilePickerRoute", { isAITranslate: isTranslate })}>
          {isTranslate ? tr.startAITranslate : tr.startAISummary}
        </Button>
      </footer>
      <Advertisement place="bannerAssistant" />
    </main>
  );
}

/** A text of the catalogue, with what stands in its `<em>`. */
function Emphasized({ text }: { text: string }) {
  // "Pick <em>any</em> page" splits into "Pick ", "any" and " page". The parts are rendered as
  // plain text, so other tags in a translation would show up literally. Without <em> the whole
  // text lands in the first part, and whatever follows a second <em> is dropped.
  const [before, emphasized, after] = text.split(/<\/?em>/);
  return (
    <p>
      {before}
      <em>{emphasized}</em>
      {after}
    </p>
  );
}
