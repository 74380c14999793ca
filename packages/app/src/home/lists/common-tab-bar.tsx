/*
 * Shows one page per kind of document in a strip that scrolls sideways, under a row of tabs. The
 * chosen kind belongs to the parent: a tap, a key or a scroll only reports through onTypeChange,
 * and the type that comes back decides which tab is marked, which page is not inert and where the
 * strip stands. After a swipe the strip is already there, so the effect moves it only for a change
 * that came by another way.
 */
import {
  type CSSProperties,
  type KeyboardEvent,
  type ReactNode,
  useId,
  useLayoutEffect,
  useRef,
} from "react";
import { type TabBarType, tabBarTypes } from "../../documents/store/tab-bar-type.ts";
import { isForBrowser } from "../../elements/browser-keys.ts";
import { useL10n } from "../../l10n/l10n.ts";
import styles from "./common-tab-bar.module.css";

interface CommonTabBarProps {
  /** What stands above the tabs. */
  header: ReactNode;
  type: TabBarType;
  /** Hears of a kind that was tapped or swiped to. */
  onTypeChange: (type: TabBarType) => void;
  children: (type: TabBarType) => ReactNode;
}

const colours = {
  all: ["var(--ink)", "var(--brand)"],
  pdf: ["var(--brand)", "var(--brand)"],
  word: ["var(--blue)", "var(--blue)"],
  excel: ["var(--green)", "var(--green)"],
  ppt: ["var(--orange-text)", "var(--orange)"],
} satisfies Record<TabBarType, [text: string, mark: string]>;

/** A page for each kind of document, reached by its tab or by swiping. */
export function CommonTabBar({ header, type, onTypeChange, children }: CommonTabBarProps) {
  const tr = useL10n();
  const id = useId();
  const tabs = useRef<HTMLDivElement>(null);
  const pages = useRef<HTMLDivElement>(null);
  const index = tabBarTypes.indexOf(type);
  /** -1 where reading goes to the left, as the browser counts there. */
  const forward = tr.isRightToLeft ? -1 : 1;

  // Runs before the browser paints, so a newly chosen page is never painted at the old position
  // first. A change of reading direction runs it again, as the sign of the offset changes too.
  useLayoutEffect(() => {
    // On a narrow screen the tabs reach beyond its edge.
    tabs.current!.children[index].scrollIntoView({ block: "nearest", inline: "nearest" });
    const element = pages.current!;
    // When another language turns the pages around, Safari stays on the same side.
    if (shownPage(element) === index) return;
    // Page 2 at a width of 360 stands at 720, or at -720 where reading goes to the left. A smooth
    // scroll would pass over the pages between, and onScroll would report each of them as chosen.
    element.scrollTo({ left: index * element.clientWidth * forward, behavior: "instant" });
  }, [index, forward]);

  // Scroll events come in great numbers during one swipe, so a kind is reported only when it
  // differs from the current one.
  const change = (chosen: TabBarType | undefined) => {
    if (chosen && chosen !== type) onTypeChange(chosen);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (isForBrowser(event)) return;
    const { key, currentTarget } = event;
    const indexes: Record<string, number> = {
      ArrowRight: index + forward,
      ArrowLeft: index - forward,
      Home: 0,
      End: tabBarTypes.length - 1,
    };
    // Other keys stay on the current tab. The ends do not wrap: one step before the first tab
    // gives -1, for which there is neither a kind nor a button, so nothing happens.
    const next = indexes[key] ?? index;
    change(tabBarTypes[next]);
    (currentTarget.children[next] as HTMLElement | undefined)?.focus();
  };
  return (
    <div className={styles.tabs}>
      {header}
      <div
        ref={tabs}
        role="tablist"
        className={styles.list}
        aria-label={tr.type}
        onKeyDown={onKeyDown}
      >
        {tabBarTypes.map((kind) => {
          const [color, mark] = colours[kind];
          return (
            <button
              key={kind}
              type="button"
              role="tab"
              id={`${id}${kind}`}
              aria-selected={kind === type}
              tabIndex={kind === type ? 0 : -1}
              className={styles.tab}
              style={{ color, "--mark": mark } as CSSProperties}
              onClick={() => change(kind)}
            >
              {tr[kind].toUpperCase()}
            </button>
          );
        })}
      </div>
      <div
        ref={pages}
        className={styles.pages}
        onScroll={() => change(tabBarTypes[shownPage(pages.current!)])}
      >
        {tabBarTypes.map((kind) => (
          <div
            key={kind}
            role="tabpanel"
            aria-labelledby={`${id}${kind}`}
            className={styles.page}
            inert={kind !== type}
          >
            {children(kind)}
          </div>
        ))}
      </div>
    </div>
  );
}

function shownPage(pages: HTMLElement): number {
  // The kind changes half way: at a width of 360, an offset of 170 rounds to page 0 and 200 to
  // page 1. The offset is negative where reading goes to the left. A width of zero gives no usable
  // index, and change ignores the missing kind.
  return Math.round(Math.abs(pages.scrollLeft) / pages.clientWidth);
}
