import {
  type Ad,
  type AdNetwork,
  type AdPage,
  type AdRequest,
  type AdType,
  type Clock,
  MyAds,
} from "@paperlon/ads";

/** A clock that goes on when it is told to. */
export class TestClock implements Clock {
  #now = 0;
  readonly #timers = new Set<{ at: number; call: () => void }>();

  now(): number {
    return this.#now;
  }

  after(time: number, call: () => void): () => void {
    const timer = { at: this.#now + time, call };
    this.#timers.add(timer);
    return () => this.#timers.delete(timer);
  }

  /** Lets time pass, in seconds, and waits for what follows from it. */
  async pass(seconds: number): Promise<void> {
    const end = this.#now + seconds * 1_000;
    for (;;) {
      await settle();
      const next = [...this.#timers].sort((a, b) => a.at - b.at).find(({ at }) => at <= end);
      if (!next) break;
      this.#timers.delete(next);
      this.#now = next.at;
      next.call();
    }
    this.#now = end;
  }
}

/** Waits for everything that needs no time. */
export const settle = () => new Promise((resolve) => setImmediate(resolve));

export interface TestAd extends Ad {
  readonly type: AdType;
  readonly unitId: string;
  readonly report: AdRequest["report"];
  isDisposed: boolean;
}

/** What a network does with an id. Those without an entry get an advertisement. */
export type Answers = Record<string, "fails" | "late" | "silent">;

export class TestPage implements AdPage {
  view: unknown;
  countdown: number | undefined;
  isOpen = true;
  close = () => {};
  readonly closed = new Promise<void>((resolve) => {
    this.close = () => {
      this.isOpen = false;
      resolve();
    };
  });

  show(view: unknown): void {
    this.view = view;
  }

  countDown(seconds: number): void {
    this.countdown = seconds;
  }
}

/** Advertisements for tests, with all that was loaded and opened. */
export function makeAds(answers: Answers = {}) {
  const clock = new TestClock();
  const loaded: TestAd[] = [];
  const pages: TestPage[] = [];
  const network: AdNetwork = {
    async load(type, unitId, { report }) {
      const answer = answers[unitId];
      if (answer === "fails") throw new Error("No fill");
      if (answer === "silent") return new Promise(() => {});
      if (answer === "late") await new Promise<void>((resolve) => clock.after(60_000, resolve));
      const ad: TestAd = {
        type,
        unitId,
        report,
        view: {} as HTMLElement,
        isDisposed: false,
        dispose() {
          ad.isDisposed = true;
        },
      };
      loaded.push(ad);
      return ad;
    },
  };
  const openPage = () => {
    const page = new TestPage();
    pages.push(page);
    return page;
  };
  return { ads: new MyAds({ network, clock, openPage }), clock, loaded, pages };
}

export const unit = (id: string, id2 = "") => ({ id, id2, id2RequestPercentage: 100 });
