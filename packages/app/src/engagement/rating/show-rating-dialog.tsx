/*
 * Leads the user from the question for stars to the thanks. The first dialog closes with the
 * number of stars, or with nothing when the user declines. Any number marks the application as
 * rated in the shared cubit, which doesn't learn how many stars it was; the full count also brings
 * up a second dialog that closes itself.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { Heading } from "react-aria-components";
import { Button } from "../../elements/button.tsx";
import { Dialog } from "../../elements/dialog.tsx";
import { Picture } from "../../elements/icons/picture.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { registry } from "../../state/holders.ts";
import { RateStatusCubit } from "./rate-status-cubit.ts";
import { mostStars, RatingBar } from "./rating-bar.tsx";
import { RatingFace } from "./rating-face.tsx";
import styles from "./show-rating-dialog.module.css";

/** How long the thanks stay, in milliseconds. */
const thankingTime = 1000;

/** Asks for stars. Whoever gives all of them is thanked. */
export async function showRatingDialog(): Promise<void> {
  const rating = await appRouter.show<number>((close) => <RatingDialog close={close} />);
  // Without a rating the saved flag stays as it was, and no thanks follow.
  if (!rating) return;
  registry.get(RateStatusCubit).update(true);
  if (rating === mostStars) await appRouter.show((close) => <RateSuccessDialog close={close} />);
}

function RatingDialog({ close }: { close: (rating?: number) => void }) {
  const tr = useL10n();
  // Begins at the same count as the bar's own state, so that face, caption and stars agree before
  // the first touch. The stars then fill during a drag, but this value follows only at its end.
  const [rating, setRating] = useState(mostStars);
  const caption = [tr.rate1, tr.rate2, tr.rate3, tr.rate4, tr.rate5][rating - 1];
  return (
    <Dialog label={tr.rate} isDark isDismissable={false}>
      <div className={styles.rating}>
        <RatingFace rating={rating} />
        <p>{caption}</p>
        <RatingBar label={tr.rate} description={caption} onRated={setRating} />
        <Button onClick={() => close(rating)}>{tr.rate}</Button>
        <Button look="plain" onClick={() => close()}>
          {tr.notNow}
        </Button>
      </div>
    </Dialog>
  );
}

function RateSuccessDialog({ close }: { close: () => void }) {
  const tr = useL10n();
  // The timer reaches the latest `close` through this, so the effect can run once and a new render
  // doesn't start the waiting time afresh.
  const end = useEffectEvent(close);
  useEffect(() => {
    const ending = setTimeout(() => end(), thankingTime);
    return () => clearTimeout(ending);
  }, []);
  return (
    <Dialog>
      <div className={styles.thanks}>
        <Picture width={68} height={62}>
          <path
            fill="var(--brand-soft)"
            d="M34 59C20 48.5 3 36 3 20.5 3 2.5 26-3 34 12 42-3 65 2.5 65 20.5 65 36 48 48.5 34 59z"
          />
          <path
            stroke="#fff"
            strokeWidth="4.5"
            strokeLinecap="round"
            opacity="0.7"
            d="M11.5 20c0-5 3-8.5 7-9.5"
          />
        </Picture>
        <Heading slot="title">{tr.thank}</Heading>
      </div>
    </Dialog>
  );
}
