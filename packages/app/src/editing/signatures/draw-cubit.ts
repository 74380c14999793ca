/*
 * Holds the strokes of a drawing with two stacks of earlier and undone states. Each step stores
 * the whole list as it was, so undo and redo only move lists between the stacks.
 */
import { ValueCubit } from "../../state/value-cubit.ts";
import type { Stroke } from "../strokes/stroke.ts";

type Strokes = readonly Stroke[];

export interface DrawState {
  readonly strokes: Strokes;
  /** What the strokes were before each step, the latest last. */
  readonly undoHistory: readonly Strokes[];
  /** What was taken back, the latest last. */
  readonly redoHistory: readonly Strokes[];
}

/** A drawing whose every step can be taken back. */
export class DrawCubit extends ValueCubit<DrawState> {
  constructor() {
    super({ strokes: [], undoHistory: [], redoHistory: [] });
  }

  addStroke(stroke: Stroke): void {
    this.#step([...this.state.strokes, stroke]);
  }

  clear(): void {
    // Clearing is a step like any other, so undo brings the strokes back.
    this.#step([]);
  }

  undo(): void {
    const { strokes, undoHistory, redoHistory } = this.state;
    const before = undoHistory.at(-1);
    // Only a missing entry stops here: an empty list is truthy, so the first stroke can be undone,
    // too.
    if (!before) return;
    this.update({
      strokes: before,
      undoHistory: undoHistory.slice(0, -1),
      redoHistory: [...redoHistory, strokes],
    });
  }

  redo(): void {
    const { strokes, undoHistory, redoHistory } = this.state;
    const next = redoHistory.at(-1);
    if (!next) return;
    this.update({
      strokes: next,
      undoHistory: [...undoHistory, strokes],
      redoHistory: redoHistory.slice(0, -1),
    });
  }

  #step(next: Strokes): void {
    const { strokes, undoHistory } = this.state;
    // After an undo, a new stroke drops what could have been redone.
    this.update({ strokes: next, undoHistory: [...undoHistory, strokes], redoHistory: [] });
  }
}
