interface Message {
  /** What it is about. It takes the place of an earlier one about the same. */
  readonly tag: string;
  readonly title: string;
  readonly text: string;
  readonly onTap: () => void;
}

/** How long it takes until a field has the focus that a tap leads to, as for a password, in milliseconds. */
const fieldTime = 1000;

let isBlocked = false;
let asking: Promise<NotificationPermission> | undefined;

/** The browser's notifications. They are there for as long as the page is. */
export const notifications = {
  /** What the user has said to them. Browsers that have none count as refused. */
  get permission(): NotificationPermission {
    return globalThis.Notification?.permission ?? "denied";
  },

  /** Whether one that is shown now would reach the user. */
  get isPossible(): boolean {
    return notifications.permission === "granted" && !isBlocked;
  },

  /** Whether the browser asks the user now, or is about to. */
  get isAsking(): boolean {
    return asking !== undefined;
  },

  /**
   * Asks the user at the next tap, since browsers want one for it. Completes with the answer, which may
   * never come.
   */
  async requestPermission(): Promise<NotificationPermission> {
    if (notifications.permission !== "default") return notifications.permission;
    asking ??= nextTap()
      .then(() => Notification.requestPermission())
      .finally(() => {
        asking = undefined;
      });
    return asking;
  },

  /** Shows a notification. A tap on it brings the page to the front. */
  show({ tag, title, text, onTap }: Message): void {
    const notification = new Notification(title, { tag, body: text });
    notification.addEventListener("click", () => {
      focus();
      notification.close();
      onTap();
    });
  },

  /** Holds them back until they are released. */
  hold(isHeld: boolean): void {
    isBlocked = isHeld;
  },
};

/** Completes after a tap, unless that leads to a field: the browser's question would get what is typed there. */
function nextTap(): Promise<void> {
  return new Promise((resolve) => {
    const look = () =>
      setTimeout(() => {
        if (document.activeElement?.matches("input, textarea")) return;
        removeEventListener("click", look, true);
        resolve();
      }, fieldTime);
    addEventListener("click", look, true);
  });
}
