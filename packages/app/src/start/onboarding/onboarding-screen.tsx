/*
 * Leads a new user through three pages and then into the application. The pager owns the page
 * index, which the button, the back guard and a swipe all change, and the reports, advertisements
 * and announced text follow from it. All pages stay rendered side by side, with the hidden ones
 * inert. After the last page an advertisement is shown before the application opens.
 */
import { useEffect, useRef, useState } from "react";
import { AnalyticLogger } from "../../analytics/analytic-logger.ts";
import { events, ShellEvent } from "../../analytics/app-event.ts";
import { Button } from "../../elements/button.tsx";
import { Spoken } from "../../elements/spoken.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { useBackGuard } from "../../navigation/route-context.ts";
import { Advertisement } from "../../placements/advertisement.tsx";
import { placements } from "../../placements/placements.ts";
import { enterApplication } from "../enter-application.ts";
import { AssistantPicture } from "./assistant-picture.tsx";
import { DocumentsPicture } from "./documents-picture.tsx";
import { EditingPicture } from "./editing-picture.tsx";
import styles from "./onboarding-screen.module.css";

declare module "../../navigation/routes.ts" {
  interface Routes {
    OnBoardingRoute: object;
  }
}

const OnboardingEvent = events("Intro_Scr", [
  "enter_intro1",
  "enter_intro2",
  "enter_intro3",
  "next_intro1",
  "next_intro2",
  "next_intro3",
  "next_intro4",
  "swipe_intro1",
  "swipe_intro2",
  "swipe_intro3",
]);

const pages = [
  { Picture: DocumentsPicture, title: "onboardingTitle1", text: "onboardingContent1" },
  { Picture: AssistantPicture, title: "onboardingTitle2", text: "onboardingContent2" },
  { Picture: EditingPicture, title: "onboardingTitle3", text: "onboardingContent3" },
] as const;

type PageNumber = 1 | 2 | 3;

/** Shows a new user in three pages what the application can do. */
export function OnBoardingScreen() {
  const tr = useL10n();
  const { index, hasTurned, turnTo, attributes } = usePager();
  // The index counts from zero, while event names, screen names and places count from one.
  const number = (index + 1) as PageNumber;
  useEffect(() => appRouter.taps.show(number), [number]);
  // This runs at every arrival on a page, so turning back to one reports it again.
  useEffect(() => {
    AnalyticLogger.logScreen(`Intro${number}Screen`);
    AnalyticLogger.logEventWithScreen(OnboardingEvent[`enter_intro${number}`]);
    if (number < 3) return;
    void placements.show("nativeIntro2");
    placements.prepare("bannerAll");
  }, [number]);
  // From the third page a step back leads to the second. The first page sets no guard.
  useBackGuard(index > 0 ? () => turnTo(index - 1) : undefined);

  const { title, text } = pages[index];
  const isLast = number === pages.length;
  const goOn = async () => {
    // The first two pages report next_intro1 and next_intro2, and the last one reports
    // next_intro4.
    AnalyticLogger.logEventWithScreen(OnboardingEvent[`next_intro${isLast ? 4 : number}`]);
    if (!isLast) return turnTo(index + 1);
    await showLastAdvertisement();
    AnalyticLogger.logEventWithScreen(ShellEvent.Enter_FROM_Intro);
    enterApplication();
  };
  return (
    <div className={styles.screen}>
      <main className={styles.pager} {...attributes}>
        {pages.map(({ Picture, title, text }, page) => (
          <section key={title} className={styles.page} inert={page !== index}>
            <div className={styles.picture}>
              <Picture />
            </div>
            <div className={styles.text}>
              <h1>{tr[title]}</h1>
              <p>{tr[text]}</p>
            </div>
          </section>
        ))}
      </main>
      <footer className={styles.footer}>
        <Spoken role="status">{hasTurned && `${tr[title]}. ${tr[text]}`}</Spoken>
        <div className={styles.indicator}>
          {pages.map(({ title }, page) => (
            <span key={title} data-current={page === index || undefined} />
          ))}
        </div>
        <Button onClick={goOn}>{isLast ? tr.start : tr.next}</Button>
      </footer>
      <Advertisement place={`nativeIntro${number}`} />
    </div>
  );
}

/**
 * Completes once the placement does. A click is remembered until then, so that the user's return
 * is reported after it.
 */
async function showLastAdvertisement(): Promise<void> {
  let isClicked = false;
  await placements.show("interIntro", {
    onShowed: () => AnalyticLogger.logEvent("Intro_Vew_INTER_INTRO"),
    onClick() {
      isClicked = true;
      AnalyticLogger.logEvent("Intro_Click_INTER_INTRO");
    },
  });
  if (isClicked) AnalyticLogger.logEvent("Intro_Reopen_after_ads_inter_INTRO");
}

/** Pages side by side, which a finger moves too. */
function usePager() {
  const pager = useRef<HTMLElement>(null);
  // Undefined until the first turn, which keeps the status text empty on arrival. Page 0 is
  // announced too when the user comes back to it.
  const [turned, setIndex] = useState<number>();
  // The same page as in the state, but readable at once by scroll events that arrive before the
  // next render.
  const current = useRef(0);
  /** Where a button leads, until the page is there or a finger takes over. */
  const target = useRef<number>(undefined);
  const show = (page: number) => {
    current.current = page;
    setIndex(page);
  };
  // The target is set before scrolling starts. On the way from page 0 to 1, a scroll event at 0.3
  // of the width rounds to page 0, and without a target it would count as a swipe back.
  const turnTo = (page: number) => {
    target.current = page;
    show(page);
    const { offsetLeft } = pager.current!.children[page] as HTMLElement;
    pager.current!.scrollTo({ left: offsetLeft });
  };
  const follow = () => {
    const { scrollLeft, clientWidth } = pager.current!;
    // It counts down from zero where reading goes to the left.
    const page = Math.round(Math.abs(scrollLeft) / clientWidth);
    // Once the target is reached, scrolling belongs to the finger again.
    if (page === target.current) target.current = undefined;
    if (target.current !== undefined || page === current.current) return;
    // A swipe from page 0 to 1 reports swipe_intro1. The lower bound matters on the way back to
    // page 0, as there is no swipe_intro0.
    const left = Math.max(page, 1) as PageNumber;
    AnalyticLogger.logEventWithScreen(OnboardingEvent[`swipe_intro${left}`]);
    show(page);
  };
  // A touch in the middle of a turn drops the target, so that the page where the finger ends up is
  // followed.
  const takeOver = () => {
    target.current = undefined;
  };
  const attributes = { ref: pager, onScroll: follow, onPointerDown: takeOver };
  return { index: turned ?? 0, hasTurned: turned !== undefined, turnTo, attributes };
}
