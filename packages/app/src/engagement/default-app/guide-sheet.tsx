/*
 * Asks in a bottom sheet whether the user wants to make this application the default one, and
 * hands the answer back as a promise. The router shows the sheet and gives it a `close` callback;
 * its two buttons call that with true or false, which becomes the answer. No system setting is
 * changed here, so acting on a yes is up to the caller. The chooser in the sheet is a mere
 * drawing, hidden from screen readers.
 */
import { Heading } from "react-aria-components";
import { BottomSheet } from "../../elements/bottom-sheet.tsx";
import { Button } from "../../elements/button.tsx";
import { Icon } from "../../elements/icons/icon.tsx";
import { F } from "../../flavor.ts";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import styles from "./guide-sheet.module.css";

/** Shows how the system lets people choose an application. True when they want to choose this one. */
export async function showGuideSheet(): Promise<boolean> {
  const answer = await appRouter.show<boolean>((close) => <GuideSheet close={close} />);
  // A sheet that closes without an answer gives undefined, which counts as a no.
  return answer ?? false;
}

function GuideSheet({ close }: { close: (isWanted: boolean) => void }) {
  const tr = useL10n();
  return (
    <BottomSheet isDismissable={false}>
      <div className={styles.guide}>
        <Heading slot="title">{tr.theFastestWay}</Heading>
        <p>{highlightKeywordInText(tr.textSetDefault)}</p>
        <p className={styles.tip}>
          <Icon name="bulb" size={20} />
          <span>
            <b className={styles.name}>{tr.tip}: </b>
            {tr.subTip}
          </span>
        </p>
        <Chooser />
        <Button onClick={() => close(true)}>{tr.setAsDefault}</Button>
        <Button look="plain" onClick={() => close(false)}>
          {tr.notNow}
        </Button>
      </div>
    </BottomSheet>
  );
}

/** The text with the application's name in its colour. */
function highlightKeywordInText(text: string) {
  // Only the first occurrence of the title is coloured. "Set Paperlon as default" splits into "Set
  // " and [" as default"]; were the title to come again, the join below would put it back as plain
  // text.
  const [before, ...after] = text.split(F.title);
  // Text without the title stays in one piece, so there is nothing to colour.
  if (after.length === 0) return text;
  return (
    <>
      {before}
      <b className={styles.name}>{F.title}</b>
      {after.join(F.title)}
    </>
  );
}

/** Where the system asks what to open a file with. */
function Chooser() {
  const tr = useL10n();
  return (
    <div className={styles.chooser} aria-hidden="true">
      <div className={styles.applications}>
        <img src="/icon.svg" alt="" />
        {Array.from({ length: 7 }, (_, index) => (
          <span key={index} />
        ))}
        <svg viewBox="0 0 48 56" className={styles.hand} aria-hidden="true">
          <circle cx="17" cy="11" r="10" fill="var(--brand)" opacity="0.2" />
          <path
            fill="#ffd9b8"
            stroke="#b5713a"
            strokeWidth="2"
            strokeLinejoin="round"
            d="M13 32V11a4 4 0 0 1 8 0v14l1.5-.5a4 4 0 0 1 5 2 4 4 0 0 1 6.5 1.5 4 4 0 0 1 6 3.5V40c0 8-4.5 14-12.5 14-6 0-9.5-2-12.5-7l-7.5-12a3.7 3.7 0 0 1 5.5-5z"
          />
        </svg>
      </div>
      <div className={styles.answers}>
        <span>{tr.justOnce}</span>
        <b>{tr.always}</b>
      </div>
    </div>
  );
}
