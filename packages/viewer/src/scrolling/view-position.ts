import type { PdfPoint } from "@paperlon/engine";
import type { ChangeNotifier } from "../change-notifier.ts";

/** Where a view stands, as `PdfViewerController` tells it. */
export interface ViewPosition {
  readonly zoomLevel: number;
  readonly pageNumber: number;
  readonly pageCount: number;
  readonly scrollOffset: PdfPoint;
}

/** Tells its listeners of every move. */
export type MovingPosition = ViewPosition & ChangeNotifier;
