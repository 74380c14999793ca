import { ChangeNotifier } from "../change-notifier.ts";

/** "refused" is an open prompt whose last password was wrong. */
type PromptState = "closed" | "open" | "refused";

/** Whether people are asked for the document's password. What they type is kept nowhere here. */
export class PasswordPrompt extends ChangeNotifier {
  #state: PromptState = "closed";
  readonly #onPassword: (password: string) => void;

  constructor(onPassword: (password: string) => void) {
    super();
    this.#onPassword = onPassword;
  }

  readonly getState = (): PromptState => this.#state;

  open(): void {
    this.#change("open");
  }

  readonly close = (): void => this.#change("closed");

  /** Has a password tried. */
  answer(password: string): void {
    this.#change("open");
    this.#onPassword(password);
  }

  /** The password was wrong. Who has closed the prompt since isn't asked again. */
  refuse(): void {
    if (this.#state === "open") this.#change("refused");
  }

  #change(state: PromptState): void {
    this.#state = state;
    this.notifyListeners();
  }
}
