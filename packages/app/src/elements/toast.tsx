import { type CSSProperties, useSyncExternalStore } from "react";
import { useStateOf } from "../state/use-state-of.ts";
import { ValueCubit } from "../state/value-cubit.ts";
import styles from "./toast.module.css";

interface Toast {
  text: string;
  isRed: boolean;
}

const toast = new ValueCubit<Toast | undefined>(undefined);

/** Long enough to read the text, in milliseconds. */
const durationOf = (text: string) => 2000 + 40 * text.length;

/** Shows a short notice in the brand's colour, for input that can't be taken and the like. */
export function showToast(text: string): void {
  show({ text, isRed: true });
}

export const ToastUtil = {
  /** Shows a short plain notice. */
  showMess(text: string): void {
    show({ text, isRed: false });
  },
};

function show(next: Toast): void {
  toast.update(next);
  setTimeout(() => {
    if (toast.state === next) toast.update(undefined);
  }, durationOf(next.text));
}

/** The place for notices. It stays readable above dialogs. */
export function Toasts() {
  const shown = useStateOf(toast);
  const keyboard = useSyncExternalStore(listenToKeyboard, measureKeyboard);
  return (
    <div
      className={styles.toasts}
      style={{ "--keyboard": `${keyboard}px` } as CSSProperties}
      role="status"
      data-react-aria-top-layer="true"
    >
      {shown && <p className={`${styles.toast} ${shown.isRed ? styles.red : ""}`}>{shown.text}</p>}
    </div>
  );
}

function listenToKeyboard(listener: () => void): () => void {
  visualViewport?.addEventListener("resize", listener);
  return () => visualViewport?.removeEventListener("resize", listener);
}

/** How much of the window the phone's keyboard covers. */
function measureKeyboard(): number {
  if (!visualViewport) return 0;
  const { height, scale } = visualViewport;
  return Math.max(0, Math.round(innerHeight - height * scale));
}
