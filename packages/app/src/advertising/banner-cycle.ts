import type { AdController, Clock } from "@paperlon/ads";
import { ValueCubit } from "../state/value-cubit.ts";
import type { CachedAdUtil } from "./cached-ad-util.ts";
import { ReloadTimerUtil } from "./reload-timer-util.ts";

/** How long a banner gets to load before it takes the place of the one before, in milliseconds. */
const loadingTime = 5_000;

/** Shows one banner after the other, for as long as somebody can see them. */
export class BannerCycle {
  readonly current: ValueCubit<AdController | undefined>;
  readonly #pool: CachedAdUtil;
  readonly #clock: Clock;
  readonly #timer: ReloadTimerUtil;
  readonly #hiding = new Set<string>();
  #next: AdController | undefined;
  #cancelSwap: (() => void) | undefined;
  #stopListening: (() => void) | undefined;

  /** `interval` is the time from one banner to the next, in seconds. */
  constructor(pool: CachedAdUtil, clock: Clock, interval: number) {
    this.#pool = pool;
    this.#clock = clock;
    const countdown = Math.min(Math.max(interval * 1_000 - loadingTime, 1_000), interval * 1_000);
    this.#timer = new ReloadTimerUtil(clock, countdown, () => this.#prepareSwap());
    this.current = new ValueCubit(pool.getController());
    this.#follow();
  }

  /** Says whether something hides the banner. While anything does, no time passes for it. */
  hide(reason: string, isHidden: boolean): void {
    if (isHidden) this.#hiding.add(reason);
    else this.#hiding.delete(reason);
    this.#count();
  }

  dispose(): void {
    this.#cancelSwap?.();
    this.#stopListening?.();
    this.#timer.pause();
    for (const controller of [this.current.state, this.#next]) {
      if (controller) this.#pool.disposeController(controller);
    }
  }

  #prepareSwap(): void {
    this.#next = this.#pool.getController();
    this.#timer.pause();
    this.#cancelSwap = this.#clock.after(loadingTime, () => {
      this.#cancelSwap = undefined;
      this.#swap();
    });
  }

  /** A banner that isn't there yet leaves the one before in its place. */
  #swap(): void {
    const [previous, next] = [this.current.state, this.#next];
    this.#next = undefined;
    if (next?.ad) this.current.update(next);
    const unused = next?.ad ? previous : next;
    if (unused) this.#pool.disposeController(unused);
    this.#follow();
  }

  /** Counts from when the banner is seen. */
  #follow(): void {
    this.#stopListening?.();
    this.#stopListening = this.current.state?.listen((status) => {
      if (status === "impression" || status === "loadFailed") this.#timer.reset();
    });
    this.#count();
  }

  #count(): void {
    if (this.#hiding.size > 0 || !this.current.state) this.#timer.pause();
    else if (!this.#cancelSwap) this.#timer.start();
  }
}
