/*
 * Takes a text from the user and opens a mailto address that carries it. The text lives in the
 * textarea itself and is read through a ref when the button is tapped. An empty text leads to a
 * toast and back to the field, and anything else goes into the body of the mail.
 */
import { useId, useRef } from "react";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { RemoteConfigManager } from "../../configuration/remote-config-manager.ts";
import { Button } from "../../elements/button.tsx";
import { CustomAppBar } from "../../elements/custom-app-bar.tsx";
import { showToast, ToastUtil } from "../../elements/toast.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { whileAway } from "../../placements/while-away.ts";
import styles from "./feedback-screen.module.css";

declare module "../../navigation/routes.ts" {
  interface Routes {
    FeedbackRoute: object;
  }
}

/** Hands what people say of the assistant to their mail program. */
export function FeedbackScreen() {
  useScreenView("FeedbackScreen");
  const tr = useL10n();
  const title = useId();
  const field = useRef<HTMLTextAreaElement>(null);
  const { email } = RemoteConfigManager.appConfig;

  // Nobody tells whether a mail program opened, so the text stays.
  const send = () => {
    // Text of nothing but spaces or line breaks counts as empty.
    const body = field.current!.value.trim();
    if (!body) {
      showToast(tr.feedbackEmptyMessage);
      field.current!.focus();
      return;
    }
    // Line breaks in a mailto body are written as CR LF. The value of a textarea has plain \n, so
    // "a\nb" ends up as a%0D%0Ab in the address.
    const lines = body.replaceAll("\n", "\r\n");
    // Each part is encoded on its own. Otherwise an & or # in the text would cut the body short.
    const address = `mailto:${encodeURIComponent(email)}?subject=${encodeURIComponent(tr.feedbackTitle)}&body=${encodeURIComponent(lines)}`;
    void whileAway(async () => window.open(address));
    ToastUtil.showMess(tr.feedbackSuccessMessage);
  };
  return (
    <main className={styles.screen}>
      <CustomAppBar />
      <div className={styles.content}>
        <h2 id={title}>{tr.feedbackTitle}</h2>
        <p>{tr.feedbackTo(email)}</p>
        <p>{tr.feedbackSubject}</p>
        <textarea ref={field} aria-labelledby={title} placeholder={tr.feedbackHint} dir="auto" />
      </div>
      <footer className={styles.footer}>
        <Button onClick={send}>{tr.feedbackButton}</Button>
      </footer>
    </main>
  );
}
