import { keyboard } from "@paperlon/platform";
import { type CSSProperties, useSyncExternalStore } from "react";
import { useStateOf } from "../state/use-state-of.ts";
import { ValueCubit } from "../state/value-cubit.ts";
import styles from "./toast.module.css";

interface Toast {
  text: string;
  isRed: boolean;
  isCentred?: boolean;
}

const toast = new ValueCubit<Toast | undefined>(undefined);

/** Long enough to read the text, in milliseconds. */
const durationOf = (text: string) => 2000 + 40 * text.length;

/** Shows a short notice in the brand's colour, for what went wrong. */
export function showToast(text: string): void {
  show({ text, isRed: true });
}

/** Takes a notice of what went wrong away, since the user tries again. */
export function forgetFailure(): void {
  if (toast.state?.isRed) toast.update(undefined);
}

export const ToastUtil = {
  /** Shows a short plain notice. */
  showMess(text: string): void {
    show({ text, isRed: false });
  },
  /** Shows one in the middle of the screen, where it is about what is seen there. */
  showInMiddle(text: string): void {
    show({ text, isRed: false, isCentred: true });
  },
};

function show(next: Toast): void {
  toast.update(next);
  // Nobody reads it any sooner: on a busy page it is painted late, and on a hidden one not at all.
  requestAnimationFrame(() => {
    setTimeout(() => {
      if (toast.state === next) toast.update(undefined);
    }, durationOf(next.text));
  });
}

/** The place for notices. It stays readable above dialogs. */
export function Toasts() {
  const shown = useStateOf(toast);
  const keyboardHeight = useSyncExternalStore(keyboard.subscribe, keyboard.getHeight);
  return (
    <div
      className={`${styles.toasts} ${shown?.isCentred ? styles.centred : ""}`}
      style={{ "--keyboard": `${keyboardHeight}px` } as CSSProperties}
      role="status"
      data-react-aria-top-layer="true"
    >
      {shown && <p className={`${styles.toast} ${shown.isRed ? styles.red : ""}`}>{shown.text}</p>}
    </div>
  );
}
