import { ValueCubit } from "../../state/value-cubit.ts";
import type { Color } from "../colors/color.ts";

interface Brush {
  readonly color: Color;
  /** In pixels on a page as wide as the screen. */
  readonly strokeWidth: number;
}

/** What people draw with, for as long as the editor is open. */
export class BrushPdfCubit extends ValueCubit<Brush> {
  constructor() {
    super({ color: 0xffef2e1d, strokeWidth: 5 });
  }
}
