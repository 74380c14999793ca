import { logger } from "../../logger.ts";
import { ValueCubit } from "../../state/value-cubit.ts";
import { AIService } from "../service/ai-service.ts";
import type { PageChoice } from "../service/read-pages.ts";

/** The text of each chosen page, once they are read. That goes on only while the screen is there. */
export class PageTextCubit extends ValueCubit<readonly string[] | undefined> {
  readonly #closing = new AbortController();
  #reading: Promise<readonly string[]> | undefined;

  constructor() {
    super(undefined);
  }

  /** Reads them, unless that has begun. After a failure the next call tries again. */
  read(choice: PageChoice): Promise<readonly string[]> {
    this.#reading ??= this.#read(choice);
    return this.#reading;
  }

  override close(): void {
    this.#closing.abort();
    super.close();
  }

  async #read(choice: PageChoice): Promise<readonly string[]> {
    const { signal } = this.#closing;
    try {
      const texts = await AIService.readPages(choice, signal);
      if (!signal.aborted) this.update(texts);
      return texts;
    } catch (error) {
      if (!signal.aborted) logger.error("The pages could not be read", error);
      this.#reading = undefined;
      throw error;
    }
  }
}
