import type { ReactNode } from "react";
import { useL10n } from "../l10n/l10n.ts";
import { appRouter } from "../navigation/app-router.ts";
import styles from "./custom-app-bar.module.css";
import { IconButton } from "./icon-button.tsx";

interface CustomAppBarProps {
  /** In place of the way back. */
  leading?: ReactNode;
  title?: ReactNode;
  /** Icon buttons at the end. */
  actions?: ReactNode;
  /** Hears of a tap on the way back. */
  onBack?: () => void;
}

/** The top bar of a page: the way back, and what the page is about. */
export function CustomAppBar({ leading, title, actions, onBack }: CustomAppBarProps) {
  return (
    <header className={styles.bar}>
      {leading ?? <BackButton onTap={onBack} />}
      {title && <h1 className={styles.title}>{title}</h1>}
      <div className={styles.actions}>{actions}</div>
    </header>
  );
}

export function BackButton({ onTap }: { onTap?: (() => void) | undefined }) {
  const goBack = () => {
    onTap?.();
    appRouter.maybePop();
  };
  return <IconButton icon="arrowBack" label={useL10n().back} onClick={goBack} />;
}
