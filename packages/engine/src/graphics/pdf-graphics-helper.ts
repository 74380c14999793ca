import { PdfStreamWriter } from "../content/pdf-stream-writer.ts";
import { PdfArgumentError } from "../errors.ts";
import type { PdfFont } from "../fonts/font.ts";
import { PdfRectangle, type PdfSize, PdfTransformationMatrix } from "../geometry.ts";
import type { PdfPage } from "../pages/pdf-page.ts";
import { PdfName, type PdfStream } from "../primitives/index.ts";
import type { PdfBrush } from "./pdf-brush.ts";
import { PdfGraphicsState } from "./pdf-graphics-state.ts";
import type { PdfPen } from "./pdf-pen.ts";
import type { PdfResources } from "./pdf-resources.ts";
import { PdfTransparency, type PdfTransparencyOptions } from "./pdf-transparency.ts";

/** What is drawn on. */
export interface PdfCanvas {
  readonly size: PdfSize;
  readonly content: PdfStream;
  readonly resources: PdfResources;
  /** The page that the content belongs to; a template has none. */
  readonly page?: PdfPage;
}

/** What to draw with. */
export interface PdfDrawingTools {
  readonly pen?: PdfPen;
  readonly brush?: PdfBrush;
  readonly font?: PdfFont;
}

/** What drawing operations need of their surface. */
export class PdfGraphicsHelper {
  readonly page: PdfPage | undefined;
  size: PdfSize;
  /** The part of the surface that is left for drawing. */
  clipBounds: PdfRectangle;
  resources: PdfResources;
  state = new PdfGraphicsState(this);
  /** Called once, before the next operator is written. */
  beforeWriting: (() => void) | undefined;
  readonly #writer: PdfStreamWriter;
  readonly #saved: PdfGraphicsState[] = [];
  readonly #transparencies = new Map<string, PdfTransparency>();
  #hasColorSpace = false;

  constructor({ size, content, resources, page }: PdfCanvas) {
    this.page = page;
    this.size = size;
    this.clipBounds = new PdfRectangle(0, 0, size.width, size.height);
    this.resources = resources;
    this.resources.requireProcset("PDF");
    this.#writer = new PdfStreamWriter(content);
  }

  get writer(): PdfStreamWriter {
    const { beforeWriting } = this;
    this.beforeWriting = undefined;
    beforeWriting?.();
    return this.#writer;
  }

  /** Starts anew on an emptied canvas. */
  reset(size: PdfSize, resources: PdfResources): void {
    this.size = size;
    this.clipBounds = new PdfRectangle(0, 0, size.width, size.height);
    this.resources = resources;
    this.resources.requireProcset("PDF");
    this.state = new PdfGraphicsState(this);
    this.#saved.length = 0;
    this.#hasColorSpace = false;
    this.#writer.clear();
    this.initializeCoordinates();
  }

  /** Puts the origin at the top left, from where a matrix leads into the file's own coordinates. */
  initializeCoordinates(matrix = PdfTransformationMatrix.placing(0, this.size.height)): void {
    this.writer.writeComment("Change co-ordinate system to left/top.");
    this.writer.modifyCurrentMatrix(matrix);
  }

  translate(x: number, y: number): void {
    this.writer.modifyCurrentMatrix(PdfTransformationMatrix.placing(x, -y));
  }

  save(): PdfGraphicsState {
    this.writer.saveGraphicsState();
    const state = this.state.clone();
    this.#saved.push(state);
    return state;
  }

  /** Goes back to the last saved state, or to the given one. */
  restore(state?: PdfGraphicsState): void {
    if (state && state.owner !== this) {
      throw new PdfArgumentError("The graphics state belongs to another graphics object");
    }
    const at = state ? this.#saved.indexOf(state) : this.#saved.length - 1;
    if (at < 0) return;
    for (const undone of this.#saved.splice(at).reverse()) {
      this.writer.restoreGraphicsState();
      this.state = undone;
    }
  }

  /** How many saved states were not restored yet. */
  get openStates(): number {
    return this.#saved.length;
  }

  /** Selects the tools that are not selected yet. */
  stateControl({ pen, brush, font }: PdfDrawingTools): void {
    const { writer, state } = this;
    if ((pen || brush) && !this.#hasColorSpace) {
      const name = new PdfName("DeviceRGB");
      writer.setColorSpace(name, true);
      writer.setColorSpace(name, false);
      this.#hasColorSpace = true;
    }
    pen?.monitorChanges(writer);
    this.selectOpacity({ pen, brush });
    const fill = brush?.getString();
    if (fill && fill !== state.fill) {
      writer.writeOperator(fill);
      state.fill = fill;
    }
    if (font) {
      const { size } = font;
      if (font === state.font && size === state.fontSize) return;
      writer.setFont(this.resources.nameOf(font), size);
      state.font = font;
      state.fontSize = size;
    }
  }

  /** Ends the current path the way the tools say. */
  drawPath({ pen, brush }: PdfDrawingTools, isClosed: boolean): void {
    const { writer } = this;
    const isStroked = pen && !pen.isEmpty;
    const isFilled = brush && !brush.isEmpty;
    if (isStroked && isFilled) {
      if (isClosed) writer.closeFillStrokePath(false);
      else writer.fillStrokePath(false);
    } else if (isStroked) {
      if (isClosed) writer.closeStrokePath();
      else writer.strokePath();
    } else if (isFilled) {
      if (isClosed) writer.closeFillPath(false);
      else writer.fillPath(false);
    } else {
      writer.endPath();
    }
  }

  /** Sets the opacity of all that follows, apart from colours that have their own. */
  applyTransparency(transparency: PdfTransparencyOptions): void {
    this.#selectTransparency(transparency);
    this.state.transparency = transparency;
  }

  /** Selects the opacities of the tools' colours, if they are not selected yet. */
  selectOpacity({ pen, brush }: PdfDrawingTools): void {
    const { transparency, selectedTransparency } = this.state;
    const stroke = pen?.color.opacity ?? transparency.stroke;
    const fill = brush?.opacity ?? transparency.fill;
    if (stroke === selectedTransparency.stroke && fill === selectedTransparency.fill) return;
    this.#selectTransparency({ mode: transparency.mode, stroke, fill });
  }

  #selectTransparency(options: PdfTransparencyOptions): void {
    const key = `${options.mode} ${options.stroke} ${options.fill}`;
    let transparency = this.#transparencies.get(key);
    if (!transparency) {
      transparency = new PdfTransparency(options);
      this.#transparencies.set(key, transparency);
    }
    this.writer.setGraphicsState(this.resources.nameOf(transparency));
    this.state.selectedTransparency = options;
  }
}
