/*
 * Draws a button for each entry of bottomTabs and marks the current one with its filled icon and
 * aria-current. It keeps no state: a tap is only reported, and the mark moves when the parent
 * passes another tab.
 */
import { Icon } from "../elements/icons/icon.tsx";
import type { IconName } from "../elements/icons/shapes.tsx";
import { useL10n } from "../l10n/l10n.ts";
import { type BottomTab, bottomTabs } from "../navigation/bottom-tab-cubit.ts";
import styles from "./main-navigation-bar.module.css";

interface MainNavigationBarProps {
  current: BottomTab;
  /**
   * Called for the current tab too, so the receiver must bear a repeated choice.
   */
  onTap: (tab: BottomTab) => void;
}

/**
 * The type check demands both icons for every tab, so a new BottomTab does not compile until it
 * has them.
 */
const icons = {
  document: { current: "documentFilled", other: "document" },
  recent: { current: "clockFilled", other: "clock" },
  bookmark: { current: "bookmarkFill", other: "bookmark" },
  more: { current: "categoryFilled", other: "category" },
} satisfies Record<BottomTab, Record<"current" | "other", IconName>>;

export function MainNavigationBar({ current, onTap }: MainNavigationBarProps) {
  const tr = useL10n();
  return (
    <nav className={styles.bar}>
      {bottomTabs.map((tab) => (
        <button
          key={tab}
          type="button"
          className={styles.item}
          aria-current={tab === current ? "page" : undefined}
          onClick={() => onTap(tab)}
        >
          <Icon name={icons[tab][tab === current ? "current" : "other"]} />
          <span>{tr[tab]}</span>
        </button>
      ))}
    </nav>
  );
}
