import { KnownColor, knownColor } from "./known-colors.ts";
import type { PdfColor, PdfColorSpace } from "./pdf-color.ts";

/** Says how areas and text are filled. */
export abstract class PdfBrush {
  /** Whether the brush paints nothing. */
  abstract readonly isEmpty: boolean;

  /** @internal From 0 to 1, where the brush has an opacity of its own. */
  abstract readonly opacity: number | undefined;

  abstract equals(other: PdfBrush): boolean;

  /** @internal The operator that selects the brush; no text for one that paints nothing. */
  abstract getString(): string;
}

export class PdfSolidBrush extends PdfBrush {
  readonly colorSpace: PdfColorSpace = "rgb";
  color: PdfColor;

  constructor(color: PdfColor) {
    super();
    this.color = color;
  }

  get isEmpty(): boolean {
    return this.color.isEmpty;
  }

  /** @internal */
  get opacity(): number | undefined {
    return this.color.opacity;
  }

  equals(other: PdfBrush): boolean {
    return other instanceof PdfSolidBrush && this.color.equals(other.color);
  }

  /** @internal */
  override getString(): string {
    return this.color.getString(false);
  }
}

const brushes = new Map<KnownColor, PdfSolidBrush>();

/** Brushes of named colours; each is made once and shared by all who ask for it. */
export class PdfBrushes {
  static get white(): PdfSolidBrush {
    return getBrush(KnownColor.white);
  }

  static get gold(): PdfSolidBrush {
    return getBrush(KnownColor.gold);
  }

  static get silver(): PdfSolidBrush {
    return getBrush(KnownColor.silver);
  }

  static get gray(): PdfSolidBrush {
    return getBrush(KnownColor.gray);
  }

  static get black(): PdfSolidBrush {
    return getBrush(KnownColor.black);
  }

  /** @internal Forgets the brushes; later requests make them again. */
  static dispose(): void {
    brushes.clear();
  }
}

function getBrush(color: KnownColor): PdfSolidBrush {
  let brush = brushes.get(color);
  if (!brush) {
    brush = new PdfSolidBrush(knownColor(color)!);
    brushes.set(color, brush);
  }
  return brush;
}
