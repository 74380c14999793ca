import { ChangeNotifier } from "../change-notifier.ts";
import type { ChangeTracker } from "../history.ts";
import type { Drawing, DrawingLook, DrawnPicture, DrawnStroke, DrawnText } from "./drawing.ts";
import { findBounds } from "./drawing-place.ts";
import { layOutText, type TextLayout } from "./text-layout.ts";

/** A drawing as a file gets it: only the page can lay texts out as the screen shows them. */
export interface DrawingRecord {
  readonly pageNumber: number;
  readonly look: DrawnPicture | DrawnStroke | (DrawnText & TextLayout);
}

const none: readonly Drawing[] = [];

/** What an application has laid on the pages of an open document. */
export class DocumentDrawings extends ChangeNotifier {
  readonly #history: ChangeTracker;
  readonly #pageCount: number;
  /** All that ever lay there, by page numbers: what comes back lies where it was. */
  readonly #pages = new Map<number, Set<Drawing>>();
  readonly #shown = new Map<number, readonly Drawing[]>();
  readonly #addresses = new Map<Blob, string>();

  constructor(history: ChangeTracker, pageCount: number) {
    super();
    this.#history = history;
    this.#pageCount = pageCount;
  }

  /** What is seen on a page, from the bottom up; another list after each change. */
  on(pageNumber: number): readonly Drawing[] {
    return this.#shown.get(pageNumber) ?? none;
  }

  /** Makes one step of a change and of all that was previewed before it. A new drawing comes on top of its page. */
  change<Look extends DrawingLook>(drawing: Drawing<Look>, changes?: Partial<Look>): void {
    const before = drawing.state.kept;
    const after = { ...drawing.look, ...changes };
    if (!this.#canHave(drawing, after)) return;
    if (before && isSame(before, after)) this.#keep(drawing, before);
    else this.#makeStep(drawing, after);
  }

  /** Shows a change that may go on. Without one the drawing is again as the last step has left it. */
  preview<Look extends DrawingLook>(drawing: Drawing<Look>, changes?: Partial<Look>): void {
    const { look, kept } = drawing.state;
    const next = { ...look, ...changes };
    if (!this.#canHave(drawing, next)) return;
    if (changes) this.#setState(drawing, { look: next, isShown: true, kept });
    else this.#keep(drawing, kept);
  }

  remove(drawing: Drawing): void {
    if (drawing.owner !== this) return;
    if (drawing.state.kept) this.#makeStep(drawing, undefined);
    else this.#keep(drawing, undefined);
  }

  /** Goes on with what is still being made on the document before this one, as while somebody types. */
  takeOver(before: DocumentDrawings): void {
    for (const drawing of [...before.#shown.values()].flat()) {
      if (drawing.state.kept) continue;
      drawing.owner = undefined;
      this.preview(drawing, {});
    }
  }

  /** What was added to the file as it was opened. Who has a change under the hand has not made it yet. */
  get changes(): DrawingRecord[] {
    return this.#record(({ kept }) => kept);
  }

  /** The same as people see it, with what they are still typing. A text that they have only emptied stays. */
  get shown(): DrawingRecord[] {
    return this.#record(({ look, isShown, kept }) => (isShown && !isBlank(look) ? look : kept));
  }

  /** Where the page finds a picture. */
  addressOf(picture: Blob): string {
    const address = this.#addresses.get(picture) ?? URL.createObjectURL(picture);
    this.#addresses.set(picture, address);
    return address;
  }

  close(): void {
    for (const address of this.#addresses.values()) URL.revokeObjectURL(address);
  }

  /** Ignores what belongs to another document, and what no page could show. */
  #canHave({ pageNumber, owner = this }: Drawing, look: DrawingLook): boolean {
    const isPage = Number.isInteger(pageNumber) && pageNumber > 0 && pageNumber <= this.#pageCount;
    return owner === this && isPage && isWritable(look);
  }

  #record(findLook: (state: Drawing["state"]) => DrawingLook | undefined): DrawingRecord[] {
    const drawings = [...this.#pages.values()].flatMap((page) => [...page]);
    return drawings.flatMap(({ pageNumber, state }) => {
      const look = findLook(state);
      return look ? { pageNumber, look: withLayout(look) } : [];
    });
  }

  #makeStep<Look extends DrawingLook>(drawing: Drawing<Look>, after: Look | undefined): void {
    const before = drawing.state.kept;
    this.#keep(drawing, after);
    this.#history.addChange({
      undo: () => this.#keep(drawing, before),
      redo: () => this.#keep(drawing, after),
      thing: {
        pageNumber: drawing.pageNumber,
        findBounds: (rotation) => findBounds(withLayout(drawing.look), rotation),
      },
    });
  }

  #keep<Look extends DrawingLook>(drawing: Drawing<Look>, kept: Look | undefined): void {
    this.#setState(drawing, { look: kept ?? drawing.look, isShown: kept !== undefined, kept });
  }

  #setState<Look extends DrawingLook>(drawing: Drawing<Look>, state: Drawing<Look>["state"]): void {
    const { pageNumber } = drawing;
    drawing.state = state;
    drawing.owner = this;
    const page = this.#pages.get(pageNumber) ?? new Set();
    this.#pages.set(pageNumber, page.add(drawing));
    this.#shown.set(
      pageNumber,
      [...page].filter((each) => each.state.isShown),
    );
    this.notifyListeners();
  }
}

function withLayout(look: DrawingLook): DrawingRecord["look"] {
  return look.type === "text" ? { ...look, ...layOutText(look) } : look;
}

function isBlank(look: DrawingLook): boolean {
  return look.type === "text" && look.text.trim() === "";
}

function isSame(before: DrawingLook, after: DrawingLook): boolean {
  const entries = new Map(entriesOf(before));
  return entriesOf(after).every(([name, value]) => entries.get(name) === value);
}

/** A single number that is none would have every save fail. */
function isWritable(look: DrawingLook): boolean {
  const hasPath = look.type !== "stroke" || !/NaN|Infinity/.test(look.path);
  return (
    hasPath &&
    entriesOf(look).every(([, value]) => typeof value !== "number" || Number.isFinite(value))
  );
}

function entriesOf(look: DrawingLook): [name: string, value: unknown][] {
  const { x, y } = look.type === "stroke" ? { x: 0, y: 0 } : look.position;
  return Object.entries({ ...look, position: undefined, x, y });
}
