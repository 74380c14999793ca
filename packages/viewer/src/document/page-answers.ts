/** What the document's worker has said of its pages, kept for the next time. */
export class PageAnswers<Answer> {
  readonly #ask: (pageNumber: number) => Promise<Answer>;
  readonly #limit: number;
  readonly #answers = new Map<number, Promise<Answer>>();

  /** The oldest answer is forgotten when there are more than `limit`. */
  constructor(ask: (pageNumber: number) => Promise<Answer>, limit = Number.POSITIVE_INFINITY) {
    this.#ask = ask;
    this.#limit = limit;
  }

  get(pageNumber: number): Promise<Answer> {
    const known = this.#answers.get(pageNumber);
    if (known) return known;
    const answer = this.#ask(pageNumber);
    this.#answers.set(pageNumber, answer);
    answer.catch(() => this.#answers.delete(pageNumber));
    if (this.#answers.size > this.#limit) this.#answers.delete(this.#answers.keys().next().value!);
    return answer;
  }
}
