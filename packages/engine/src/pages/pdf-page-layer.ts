import { ByteBuffer } from "../bytes.ts";
import { createGroup, isGroupVisible, showGroup } from "../document/layer-groups.ts";
import { PdfTransformationMatrix, turnBox } from "../geometry.ts";
import { PdfGraphics } from "../graphics/pdf-graphics.ts";
import { PdfResources } from "../graphics/pdf-resources.ts";
import {
  type IPdfWrapper,
  type PdfDictionary,
  PdfReferenceHolder,
  PdfStream,
} from "../primitives/index.ts";
import type { PdfPage } from "./pdf-page.ts";
import { toDegrees } from "./pdf-page-settings.ts";

/** Content added to a page, on top of what stands there. With a name, readers can show and hide it. */
export class PdfPageLayer implements IPdfWrapper {
  /** @internal */
  readonly element = new PdfStream();
  readonly #page: PdfPage;
  #graphics: PdfGraphics | undefined;
  /** Whether what was drawn still waits for the operators that end it. */
  #isOpen = false;
  #group: PdfDictionary | undefined;
  /** The group's name among the page's resources. */
  #layerId: string | undefined;
  #isVisible = true;

  constructor(page: PdfPage) {
    this.#page = page;
    this.element.beginSaveHooks.push(() => this.#close());
  }

  /** @internal A layer that a file has. */
  static fromGroup(page: PdfPage, group: PdfDictionary, layerId: string): PdfPageLayer {
    const layer = new PdfPageLayer(page);
    layer.#group = group;
    layer.#layerId = layerId;
    return layer;
  }

  get name(): string | undefined {
    return this.#group?.getString("Name")?.value;
  }

  set name(name: string) {
    if (this.#group) {
      this.#group.setString("Name", name);
      return;
    }
    const { resources, document } = this.#page.helper;
    this.#layerId = `OCG_${PdfResources.globallyUniqueIdentifier}`;
    this.#group = createGroup(document!, name, this.#layerId, this.#isVisible);
    resources.entriesOf("Properties").addItems(this.#layerId, new PdfReferenceHolder(this.#group));
    if (this.element.dataStream.length > 0) this.#markContent(this.#layerId);
  }

  get visible(): boolean {
    return this.#group ? isGroupVisible(this.#page.helper.document!, this.#group) : this.#isVisible;
  }

  set visible(isVisible: boolean) {
    this.#isVisible = isVisible;
    if (this.#group) showGroup(this.#page.helper.document!, this.#group, isVisible);
  }

  get graphics(): PdfGraphics {
    if (!this.#graphics) {
      const page = this.#page;
      const { resources } = page.helper;
      this.#graphics = new PdfGraphics({
        size: page.size,
        content: this.element,
        resources,
        page,
      });
      this.#graphics.helper.clipBounds = page.helper.drawingArea;
      this.#graphics.helper.beforeWriting = () => this.#open();
      page.layers.include(this);
    }
    return this.#graphics;
  }

  #open(): void {
    const { helper } = this.#graphics!;
    const { isLoadedPage, displayedBox } = this.#page.helper;
    this.#isOpen = true;
    helper.writer.saveGraphicsState();
    if (this.#layerId) helper.writer.write(`/OC /${this.#layerId} BDC\n`);
    // A new page is drawn on the way it will be seen.
    const angle = isLoadedPage ? 0 : toDegrees(this.#page.rotation);
    const { size, matrix } = turnBox(displayedBox, -angle);
    const topLeft = PdfTransformationMatrix.placing(0, size.height);
    helper.initializeCoordinates(topLeft.multiply(matrix.inverse));
    if (isLoadedPage) return;
    const { x, y, width, height } = helper.clipBounds;
    helper.writer.writeComment("Clip margins.");
    helper.writer.appendRectangle(x, y, width, height);
    helper.writer.closePath();
    helper.writer.clipPath(false);
    helper.writer.writeComment("Translate co-ordinate system.");
    helper.translate(x, y);
  }

  /** Ends the content before it is written. What is drawn later takes the end off again, and goes on as if nothing had happened. */
  #close(): void {
    if (!this.#isOpen) return;
    this.#isOpen = false;
    const { helper } = this.#graphics!;
    const { length } = this.element.dataStream;
    const end = this.#layerId ? "EMC\nQ\n" : "Q\n";
    this.element.write("Q\n".repeat(helper.openStates) + end);
    helper.beforeWriting = () => {
      this.#isOpen = true;
      this.element.setData(this.element.dataStream.subarray(0, length));
    };
  }

  /** What was drawn before the layer got its name belongs to it too. */
  #markContent(layerId: string): void {
    // To ask for the writer takes off the end that a save has put there.
    const { length } = this.#graphics!.helper.writer;
    const content = new ByteBuffer(length + 64);
    content.appendLatin1(`/OC /${layerId} BDC\n`);
    content.append(this.element.dataStream);
    this.element.setData(content.view);
  }
}
