/** The browser's own question whether to install the application. */
interface InstallQuestion extends Event {
  prompt(): Promise<{ outcome: "accepted" | "dismissed" }>;
}

let question: InstallQuestion | undefined;

/** The system offers an installed application for documents. */
export const installation = {
  /** Keeps the browser's question for later. It comes early, and only once. */
  expect(): void {
    addEventListener("beforeinstallprompt", (event) => {
      event.preventDefault();
      question = event as InstallQuestion;
    });
    addEventListener("appinstalled", () => {
      question = undefined;
    });
  },

  /** False where it is installed already, and in browsers that install nothing, or don't ask. */
  get isPossible(): boolean {
    return question !== undefined;
  },

  /** Completes once the user has answered. */
  async ask(): Promise<void> {
    const asked = question;
    question = undefined;
    await asked?.prompt();
  },
};
