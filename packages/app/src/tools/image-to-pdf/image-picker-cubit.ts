import { moveItem } from "../../elements/move-item.ts";
import { ValueCubit } from "../../state/value-cubit.ts";

/** One of the pictures. The same file may be there twice. */
export interface PickedImage {
  readonly id: number;
  readonly file: File;
  /** Where views find it, for as long as the screen is there. */
  readonly address: string;
}

let lastID = 0;

/** The pictures for a new PDF, in the order of its pages. */
export class ImagePickerCubit extends ValueCubit<readonly PickedImage[]> {
  constructor() {
    super([]);
  }

  addListImage(files: readonly File[]): void {
    const added = files.map((file) => ({
      id: ++lastID,
      file,
      address: URL.createObjectURL(file),
    }));
    this.update([...this.state, ...added]);
  }

  /** Moves a picture so that it has the new index afterwards. */
  reorderImages(from: number, to: number): void {
    this.update(moveItem(this.state, from, to));
  }

  removeImage(image: PickedImage): void {
    this.update(this.state.filter((other) => other !== image));
    URL.revokeObjectURL(image.address);
  }

  override close(): void {
    super.close();
    for (const { address } of this.state) URL.revokeObjectURL(address);
  }
}
