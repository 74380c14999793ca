import type { PdfPageRotateAngle, PdfRectangle } from "@paperlon/engine";
import { ChangeNotifier } from "./change-notifier.ts";

/** What a change was made to. */
export interface ChangedThing {
  readonly pageNumber: number;
  /** Where it lies at present, or lay when it was last there, in points of the unturned page. */
  findBounds(rotation: PdfPageRotateAngle): PdfRectangle;
}

/** A change that can be taken back and made again. */
export interface ChangeCommand {
  undo(): void;
  redo(): void;
  readonly thing?: ChangedThing | undefined;
}

/** What people did to a document, step by step. */
export class ChangeTracker extends ChangeNotifier {
  readonly #done: ChangeCommand[] = [];
  readonly #undone: ChangeCommand[] = [];
  #isReplaying = false;
  /** Told of what was changed by undoing or redoing: people may not see it. */
  onReplay: ((thing: ChangedThing) => void) | undefined;
  /** Called before a step is undone: what is about to become one can still do so. */
  onUndo: (() => void) | undefined;

  get canUndo(): boolean {
    return this.#done.length > 0;
  }

  get canRedo(): boolean {
    return this.#undone.length > 0;
  }

  /** Stands for all that was done so far: it is the same again once every later step is undone. */
  get state(): unknown {
    return this.#done.at(-1);
  }

  /** Records a change that was made. What undoing and redoing changes is known already. */
  addChange(command: ChangeCommand): void {
    if (this.#isReplaying) return;
    this.#done.push(command);
    this.#undone.length = 0;
    this.notifyListeners();
  }

  undo(): void {
    this.onUndo?.();
    this.#replay("undo", this.#done, this.#undone);
  }

  redo(): void {
    this.#replay("redo", this.#undone, this.#done);
  }

  /** Follows the keys for undoing and redoing, also in a form field, whose own history is not enough. */
  keyDown(event: KeyboardEvent): void {
    if (event.altKey || !(event.ctrlKey || event.metaKey)) return;
    const key = readLetter(event);
    if (key !== "z" && key !== "y") return;
    event.preventDefault();
    if (key === "z" && !event.shiftKey) this.undo();
    else this.redo();
  }

  #replay(direction: "undo" | "redo", from: ChangeCommand[], to: ChangeCommand[]): void {
    const command = from.pop();
    if (!command) return;
    this.#isReplaying = true;
    try {
      command[direction]();
    } finally {
      this.#isReplaying = false;
      to.push(command);
      this.notifyListeners();
    }
    if (command.thing) this.onReplay?.(command.thing);
  }
}

/** Keyboards of other writings have no such letters: there the key counts that stands in their place. */
function readLetter({ key, code }: KeyboardEvent): string {
  return (key < "\x80" ? key : code.replace("Key", "")).toLowerCase();
}

/** Undoes and redoes what was done in a viewer, and tells buttons whether there is anything to. */
export class UndoHistoryController extends ChangeNotifier {
  /** As in the document's history, also for keys. */
  onUndo: (() => void) | undefined;
  #tracker: ChangeTracker | undefined;

  get canUndo(): boolean {
    return this.#tracker?.canUndo ?? false;
  }

  get canRedo(): boolean {
    return this.#tracker?.canRedo ?? false;
  }

  undo(): void {
    this.#tracker?.undo();
  }

  redo(): void {
    this.#tracker?.redo();
  }

  /** @internal Turns to another document, or to none. */
  follow(tracker: ChangeTracker | undefined): void {
    this.#tracker?.removeListener(this.#notify);
    this.#tracker = tracker;
    tracker?.addListener(this.#notify);
    if (tracker) tracker.onUndo = () => this.onUndo?.();
    this.notifyListeners();
  }

  readonly #notify = () => this.notifyListeners();
}
