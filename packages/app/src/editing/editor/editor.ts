import { PdfPoint } from "@paperlon/engine";
import {
  Drawing,
  type PageGeometry,
  type PdfViewerController,
  UndoHistoryController,
} from "@paperlon/viewer";
import { reportFailure } from "../../documents/actions/document-actions.ts";
import type { AppLocalizations } from "../../l10n/app-localizations.ts";
import { L10n } from "../../l10n/l10n.ts";
import { logger } from "../../logger.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { ValueCubit } from "../../state/value-cubit.ts";
import type { EditorTool, ToolGroup } from "./editor-tool.ts";
import { findPlace, middleOf, type PlacedLook, placeAt } from "./placing.ts";

/** What hands can do with something that a tool has placed. */
export interface PlacedKind<Look extends PlacedLook = PlacedLook> {
  readonly title: (tr: AppLocalizations) => string;
  /** The smallest and the largest that a drag at its corner makes it, in pixels as `sizeOf` has them. */
  readonly sizes: readonly [least: number, most: number];
  /** Whether two fingers turn it, or the wheel. */
  readonly canTurn?: boolean;
  /** What a tap on it does once it is taken up. */
  edit?(editor: Editor, drawing: Drawing<Look>): void;
}

interface EditorState {
  /** Whose tools are offered. */
  readonly group?: ToolGroup | undefined;
  /** The one that stays chosen. */
  readonly tool?: EditorTool | undefined;
  /** What has the frame. */
  readonly taken?: Drawing | undefined;
}

/** How far below another a thing is placed that would cover it, in pixels. */
const step = 28;

/** What is being done to the open document. */
export class Editor {
  readonly controller: PdfViewerController;
  readonly history = new UndoHistoryController();
  readonly state = new ValueCubit<EditorState>({});
  /** The frame, once the page below it is shown. */
  readonly frame = new ValueCubit<HTMLElement | undefined>(undefined);
  /** What is selected on the pages and no longer under a hand. */
  readonly selectedText = new ValueCubit<string | undefined>(undefined);
  /** Does at once what the chosen tool is about to do after a pause. */
  hurry: (() => void) | undefined;
  /** Whether a tool is being begun, as on a page that is still being read. */
  isStarting = false;
  readonly #getHeight: () => number;
  readonly #kinds = new WeakMap<Drawing, PlacedKind>();

  /** @param getHeight how much of the pages is in sight, in pixels */
  constructor(controller: PdfViewerController, getHeight: () => number) {
    this.controller = controller;
    this.#getHeight = getHeight;
    this.history.onUndo = () => this.hurry?.();
  }

  update(changes: EditorState): void {
    if ("tool" in changes) this.hurry?.();
    this.state.update({ ...this.state.state, ...changes });
  }

  /** Has a tool begin, unless another one is just being begun. */
  async start(tool: EditorTool): Promise<void> {
    if (this.isStarting) return;
    this.isStarting = true;
    try {
      await tool.start(this);
    } catch (error) {
      logger.error("A tool could not begin", error);
      reportFailure([tool.label(L10n.tr)], error);
    } finally {
      this.isStarting = false;
    }
  }

  kindOf(drawing: Drawing): PlacedKind | undefined {
    return this.#kinds.get(drawing);
  }

  /**
   * Takes up something new in the middle of what is seen. It is there once it is shown. Gives nothing to
   * who has left the editor before its page was read.
   */
  async place<Look extends PlacedLook>(
    kind: PlacedKind<Look>,
    create: (geometry: PageGeometry) => Look,
  ): Promise<Drawing<Look> | undefined> {
    const { top } = appRouter;
    const geometry = await this.#findPage();
    if (!(await appRouter.comesUp(top!))) return undefined;
    const look = placeAt(create(geometry), this.#findFreeMiddle(geometry), geometry);
    const drawing = new Drawing(geometry.pageNumber, look);
    this.#kinds.set(drawing, kind as PlacedKind);
    this.update({ taken: drawing, tool: undefined });
    return drawing;
  }

  /** The page in the middle of the view. Of the current one there may be no more than its last lines. */
  async #findPage(): Promise<PageGeometry> {
    const { controller } = this;
    const { y } = controller.scrollOffset;
    let page = await controller.getPageGeometry();
    const middle = y + this.#getHeight() / 2;
    while (page.offset + page.view.height < middle && page.pageNumber < controller.pageCount) {
      page = await controller.getPageGeometry(page.pageNumber + 1);
    }
    // Who has scrolled on before it was read looks elsewhere now.
    return controller.scrollOffset.y === y ? page : this.#findPage();
  }

  #findFreeMiddle(geometry: PageGeometry): PdfPoint {
    const { view } = geometry;
    const sight = this.controller.scrollOffset.y - geometry.offset;
    const top = Math.max(0, sight);
    const bottom = Math.min(view.height, sight + this.#getHeight());
    const taken = this.controller.drawingsOn(geometry.pageNumber).flatMap(({ look }) => {
      return look.type === "stroke" ? [] : middleOf(findPlace(look, geometry));
    });
    let middle = new PdfPoint(view.width / 2, (top + bottom) / 2);
    const isTaken = () =>
      taken.some(({ x, y }) => Math.hypot(x - middle.x, y - middle.y) < step / 2);
    while (isTaken()) middle = new PdfPoint(middle.x, middle.y + step);
    return middle;
  }
}
