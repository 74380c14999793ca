/*
 * Draws the two pieces that the notification dialog and the storage screen have in common: a
 * picture of what is to be allowed, and the button to go on. Neither holds any state; icon, text
 * and click handler come from the caller.
 */
import { Button } from "../../elements/button.tsx";
import { Icon } from "../../elements/icons/icon.tsx";
import type { IconName } from "../../elements/icons/shapes.tsx";
import { F } from "../../flavor.ts";
import { useL10n } from "../../l10n/l10n.ts";
import styles from "./permission-parts.module.css";

/** A phone on which somebody allows something. */
export function PermissionPicture({ icon, children }: { icon: IconName; children: string }) {
  // The switch is an empty span and part of the drawing, so it takes no clicks. The image has an
  // empty `alt` because the title stands right beside it.
  return (
    <div className={styles.phone}>
      <div className={styles.application}>
        <img src="/icon.svg" alt="" width="36" height="36" />
        {F.title}
      </div>
      <div className={styles.card}>
        <Icon name={icon} />
        <p>{children}</p>
        <span className={styles.switch} />
      </div>
    </div>
  );
}

export function ContinueButton({ onClick }: { onClick: () => void }) {
  return (
    <div className={styles.continue}>
      <Button onClick={onClick}>{useL10n().continuePer}</Button>
    </div>
  );
}
