/*
 * Keeps a short list of colours, stored under `color_list` and checked by readColors when read.
 */
import { SavedCubit } from "../../state/saved-cubit.ts";
import { type Color, readColors } from "./color.ts";

const mostColors = 10;

/** The user's own colours, the newest first. */
export class SavedColorCubit extends SavedCubit<readonly Color[]> {
  constructor() {
    super({
      name: "SavedColorCubit",
      initial: [],
      toJson: (colors) => ({ color_list: colors }),
      fromJson: (json) => readColors((json as { color_list?: unknown }).color_list),
    });
  }

  /**
   * A colour already listed keeps its place; an eleventh pushes out the last.
   */
  addToHead(color: Color): void {
    if (!this.state.includes(color)) this.update([color, ...this.state].slice(0, mostColors));
  }
}
