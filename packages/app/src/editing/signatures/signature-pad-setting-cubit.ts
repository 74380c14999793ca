/*
 * Holds the width and color for new strokes together with a short row of recent colors. Changes
 * replace the whole state, and SavedCubit gets the functions that turn it to JSON and back.
 */
import { SavedCubit } from "../../state/saved-cubit.ts";
import { black, type Color, readColors } from "../colors/color.ts";

export interface SignaturePadSetting {
  readonly strokeWidth: number;
  readonly signColor: Color;
  /** Four, the newest first. */
  readonly recentColors: readonly Color[];
}

export const widestStroke = 20;

const initial: SignaturePadSetting = {
  strokeWidth: 2,
  signColor: black,
  recentColors: [black, 0xffe62238, 0xff0000fe, 0xff27ae60],
};

/** The pen that signatures are drawn with. */
export class SignaturePadSettingCubit extends SavedCubit<SignaturePadSetting> {
  constructor() {
    super({ name: "SignaturePadSettingCubit", initial, toJson: (setting) => setting, fromJson });
  }

  updateWidth(strokeWidth: number): void {
    this.update({ ...this.state, strokeWidth });
  }

  updateColor(signColor: Color): void {
    const { recentColors } = this.state;
    const isRecent = recentColors.includes(signColor);
    // A color that is in the row leaves its order alone. A new one goes in front and pushes out
    // the last: 0xff123456 on the initial row drops 0xff27ae60.
    this.update({
      ...this.state,
      signColor,
      recentColors: isRecent ? recentColors : [signColor, ...recentColors.slice(0, 3)],
    });
  }
}

function fromJson(json: unknown): SignaturePadSetting | undefined {
  const kept = json as Partial<SignaturePadSetting>;
  const strokeWidth = kept.strokeWidth ?? initial.strokeWidth;
  const [signColor] = readColors([kept.signColor ?? initial.signColor]);
  const recentColors = readColors(kept.recentColors ?? initial.recentColors);
  // Both ends are allowed, 0 and 20. A width of 21 makes the whole result undefined, so the colors
  // read with it are given up too.
  const isWidth = strokeWidth >= 0 && strokeWidth <= widestStroke;
  return isWidth ? { strokeWidth, signColor, recentColors } : undefined;
}
