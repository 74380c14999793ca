import { ValueCubit } from "../state/value-cubit.ts";

/** For so long the bars stay as a tap has left them, in milliseconds. */
const tapTime = 300;

/** Whether the bars lie over the document. */
export class ToggleUiCubit extends ValueCubit<boolean> {
  /** During a search the bars stay. */
  isSearching = false;
  #lastTap = Number.NEGATIVE_INFINITY;

  constructor() {
    super(true);
  }

  show(): void {
    this.update(true);
  }

  toggle(): void {
    this.update(!this.state);
  }

  /** A tap on the document. The page may change with it. */
  tap(): void {
    this.#lastTap = performance.now();
    this.toggle();
  }

  /** Only the first page begins below the bars. */
  followPage(pageNumber: number): void {
    if (this.isSearching || performance.now() - this.#lastTap < tapTime) return;
    this.update(pageNumber === 1);
  }
}
