import type { PdfRectangle } from "@paperlon/engine";
import { ChangeNotifier } from "../change-notifier.ts";
import type { PdfTextLine } from "../layout/pdf-text-line.ts";
import type { PointerOwner } from "../pointer-claim.ts";
import type { GlyphRange, SelectableText } from "./selectable-text.ts";

export interface SelectedText extends GlyphRange {
  readonly pageNumber: number;
  readonly text: SelectableText;
  /** Whether fingers can change it: a mouse selects anew. */
  readonly hasHandles: boolean;
}

/** How long the pages have to rest before what is selected has a place again, in milliseconds. */
const restTime = 400;

/** The text that is selected in an open document, on one page at a time. */
export class TextSelection extends ChangeNotifier {
  #current: SelectedText | undefined;
  #isHeld = false;
  /** Runs while the pages move. */
  #restTimer: ReturnType<typeof setTimeout> | undefined;

  get current(): SelectedText | undefined {
    return this.#current;
  }

  set current(value: SelectedText | undefined) {
    this.#current = value;
    if (!value) this.#rest();
    this.notifyListeners();
  }

  /** What is selected once no hand is changing it any more. */
  get settled(): SelectedText | undefined {
    return this.#isHeld ? undefined : this.#current;
  }

  /** The same once the pages rest too: then something can stand beside it. */
  get placed(): SelectedText | undefined {
    return this.#restTimer ? undefined : this.settled;
  }

  /** Told of every movement of the pages. */
  move(): void {
    if (!this.#current) return;
    const isFirst = !this.#restTimer;
    this.#rest();
    this.#restTimer = setTimeout(() => {
      this.#rest();
      this.notifyListeners();
    }, restTime);
    if (isFirst) this.notifyListeners();
  }

  #rest(): void {
    clearTimeout(this.#restTimer);
    this.#restTimer = undefined;
  }

  /** Lets a pointer change the selection until it is gone. */
  hold(
    change: (event: PointerEvent) => void,
  ): Required<Pick<PointerOwner, "move" | "up" | "cancel">> {
    const move = (event: PointerEvent) => {
      this.#isHeld = true;
      change(event);
    };
    const release = () => {
      this.#isHeld = false;
      this.notifyListeners();
    };
    return { move, up: release, cancel: release };
  }

  /** A line in which directions mix may be several. */
  get lines(): PdfTextLine[] {
    if (!this.#current) return [];
    const { text, pageNumber } = this.#current;
    return text
      .partsOf(this.#current)
      .map((part) => ({ bounds: part.bounds, text: text.textOf(part), pageNumber }));
  }

  /** Around all lines, in points of the unturned page. */
  get bounds(): PdfRectangle | undefined {
    const [first, ...others] = this.lines.map(({ bounds }) => bounds);
    return first && others.reduce((all, next) => all.union(next), first);
  }

  get copiedText(): string {
    if (!this.#current) return "";
    const { text } = this.#current;
    return text
      .linesOf(this.#current)
      .map((line) => text.textOf(line))
      .join("\n");
  }

  /** Returns whether something was selected. */
  clear(): boolean {
    if (!this.#current) return false;
    this.current = undefined;
    return true;
  }

  keyDown(event: KeyboardEvent): void {
    if (event.key === "Escape" && this.clear()) event.preventDefault();
  }

  /** Answers the browser's wish to copy, from wherever that comes. */
  copy(event: ClipboardEvent): void {
    if (!this.#current || (event.target as Element).closest("input, textarea")) return;
    event.clipboardData!.setData("text/plain", this.copiedText);
    event.preventDefault();
  }
}
