/** First the path of the file, then the passwords to try. */
export type PasswordCheckMessage = { readonly path: string } | { readonly password: string };

/** Tries passwords on a file without holding up the page. */
export class PasswordCheck {
  readonly #worker = new Worker(new URL("./password-check.worker.ts", import.meta.url), {
    type: "module",
    name: "paperlon-password",
  });

  /** Begins to read the file, which takes no longer than it takes to type. */
  constructor(path: string) {
    this.#send({ path });
  }

  /** Whether the file refuses the password. One that can't be opened at all refuses none. */
  isWrong(password: string): Promise<boolean> {
    return new Promise((resolve, reject) => {
      this.#worker.onmessage = ({ data }: MessageEvent<boolean>) => resolve(data);
      this.#worker.onerror = ({ message }) => reject(new Error(message));
      this.#send({ password });
    });
  }

  close(): void {
    this.#worker.terminate();
  }

  #send(message: PasswordCheckMessage): void {
    this.#worker.postMessage(message);
  }
}
