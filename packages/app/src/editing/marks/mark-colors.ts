import { ValueCubit } from "../../state/value-cubit.ts";
import { black, type Color } from "../colors/color.ts";

/** What marks are made in: yellow leaves the text below readable, lines are as dark as it. */
export class MarkColors extends ValueCubit<{ readonly highlight: Color; readonly line: Color }> {
  constructor() {
    super({ highlight: 0xfffff76b, line: black });
  }
}
