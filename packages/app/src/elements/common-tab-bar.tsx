/*
 * Keeps a row of tabs and a sideways scrolling strip of pages in step. The chosen kind belongs to
 * the parent: a tap or a swipe goes through `change`, which stores the kind and tells the parent,
 * and the new `type` comes back as a prop. A layout effect then scrolls the strip to that page if
 * it isn't there yet. Tabs and pages both follow the order of `tabBarTypes`, so an index in it is
 * also a position in the strip.
 */
import { type CSSProperties, type ReactNode, useLayoutEffect, useRef } from "react";
import { Tab, TabList, TabPanel, Tabs } from "react-aria-components";
import { type TabBarType, tabBarTypes } from "../documents/tab-bar-type.ts";
import { ShellDocumentTabCubit } from "../documents/tab-cubits.ts";
import { useL10n } from "../l10n/l10n.ts";
import { registry } from "../state/holders.ts";
import styles from "./common-tab-bar.module.css";

interface CommonTabBarProps {
  /** What stands above the tabs. */
  header: ReactNode;
  type: TabBarType;
  /** Hears of a kind that was tapped or swiped to. */
  onTypeChange: (type: TabBarType) => void;
  children: (type: TabBarType) => ReactNode;
}

/**
 * For each kind the colour of its tab's text, then that of its mark, which reaches the style sheet
 * as `--mark`.
 */
const colours = {
  all: ["var(--ink)", "var(--brand)"],
  pdf: ["var(--brand)", "var(--brand)"],
  word: ["var(--blue)", "var(--blue)"],
  excel: ["var(--green)", "var(--green)"],
  ppt: ["var(--orange)", "var(--orange)"],
} satisfies Record<TabBarType, [text: string, mark: string]>;

/** A page for each kind of document, reached by its tab or by swiping. */
export function CommonTabBar({ header, type, onTypeChange, children }: CommonTabBarProps) {
  const tr = useL10n();
  const pages = useRef<HTMLDivElement>(null);
  const index = tabBarTypes.indexOf(type);

  // It runs before the browser paints, so that opening on a later tab doesn't flash the first
  // page.
  useLayoutEffect(() => {
    const element = pages.current!;
    // After a swipe past the middle the page already counts as shown. Scrolling here would tear
    // the strip from under the finger.
    if (shownPage(element) === index) return;
    // Read from right to left, the third page of a strip 400 pixels wide lies at -800.
    const direction = getComputedStyle(element).direction === "rtl" ? -1 : 1;
    element.scrollTo({ left: index * element.clientWidth * direction, behavior: "instant" });
  }, [index]);

  const change = (chosen: TabBarType) => {
    // One swipe fires many scroll events, and the jump in the effect above fires its own. Those
    // that find the current kind end here, which keeps the two from calling each other in circles.
    if (chosen === type) return;
    registry.get(ShellDocumentTabCubit).update(chosen);
    onTypeChange(chosen);
  };
  return (
    <Tabs
      className={styles.tabs!}
      selectedKey={type}
      onSelectionChange={(key) => change(key as TabBarType)}
    >
      {header}
      <TabList className={styles.list!} aria-label={tr.type}>
        {tabBarTypes.map((kind) => {
          const [color, mark] = colours[kind];
          return (
            <Tab
              key={kind}
              id={kind}
              className={styles.tab!}
              style={{ color, "--mark": mark } as CSSProperties}
            >
              {tr[kind].toUpperCase()}
            </Tab>
          );
        })}
      </TabList>
      <div
        ref={pages}
        className={styles.pages}
        onScroll={() => change(tabBarTypes[shownPage(pages.current!)]!)}
      >
        {tabBarTypes.map((kind) => (
          <TabPanel key={kind} id={kind} className={styles.page!} shouldForceMount>
            {children(kind)}
          </TabPanel>
        ))}
      </div>
    </Tabs>
  );
}

/** Reading to the left, the browser counts to the left too, below zero. */
function shownPage(pages: HTMLElement): number {
  // A page counts once half of it is in sight: at a width of 400, -190 gives 0 and -210 gives 1.
  return Math.round(Math.abs(pages.scrollLeft) / pages.clientWidth);
}
