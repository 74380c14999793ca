/*
 * Lays a frame over each drawing of a page and turns gestures on it into changes of that drawing.
 * The list of drawings comes from the controller's store, so a change there renders the frames
 * anew. While the fingers are down there are only previews, and lifting them makes the change.
 */
import {
  type Drawing,
  type DrawnPicture,
  measureDrawing,
  type PageBuilder,
  type PageGeometry,
  type PdfViewerController,
  useLocate,
  usePointerClaim,
} from "@paperlon/viewer";
import { useSyncExternalStore } from "react";

/** Puts a frame around each picture, with which one finger moves it and two turn and size it. */
export function buildFrames(controller: PdfViewerController): PageBuilder {
  return (pageIndex, content, _, geometry) => (
    <div style={{ position: "relative" }}>
      {content}
      {geometry && (
        <Frames controller={controller} pageNumber={pageIndex + 1} geometry={geometry} />
      )}
    </div>
  );
}

interface FramesProps {
  readonly controller: PdfViewerController;
  readonly pageNumber: number;
  readonly geometry: PageGeometry;
}

function Frames({ controller, pageNumber, geometry }: FramesProps) {
  const drawings = useSyncExternalStore(controller.subscribe, () =>
    controller.drawingsOn(pageNumber),
  );
  return drawings.map((drawing) => (
    <Frame
      key={drawing.id}
      {...{ controller, geometry }}
      drawing={drawing as Drawing<DrawnPicture>}
    />
  ));
}

interface FrameProps {
  readonly controller: PdfViewerController;
  readonly geometry: PageGeometry;
  readonly drawing: Drawing<DrawnPicture>;
}

function Frame({ controller, geometry, drawing }: FrameProps) {
  const claim = usePointerClaim();
  const locate = useLocate();
  const { look } = drawing;
  // The box is that of the upright picture; CSS then turns it around its centre by the angle of
  // the look.
  const { x, y, width, height } = geometry.findUpright({
    ...look.position,
    ...measureDrawing(look),
  });
  const follow = (down: React.PointerEvent) => {
    const start = locate(down, geometry);
    let grip: { readonly angle: number; readonly length: number } | undefined;
    claim(down, {
      move(event) {
        const { x, y } = locate(event, geometry);
        // The look is the one from when the finger went down, so moves don't add up: pressed at 10
        // with the picture at 50, a finger at 25 puts it at 65.
        const position = { x: look.position.x + x - start.x, y: look.position.y + y - start.y };
        controller.previewDrawing(drawing, { position });
      },
      pinch(first, second) {
        const [x, y] = [second.clientX - first.clientX, second.clientY - first.clientY];
        const now = { angle: (Math.atan2(y, x) * 180) / Math.PI, length: Math.hypot(x, y) };
        // The first pinch sets the measure, so it changes nothing itself. Fingers 100 apart that
        // spread to 150 then make the picture 1.5 times its size at the press.
        grip ??= now;
        const scale = now.length / grip.length;
        controller.previewDrawing(drawing, {
          angle: look.angle + now.angle - grip.angle,
          width: look.width * scale,
          height: look.height * scale,
        });
      },
      up: () => controller.changeDrawing(drawing, {}),
      cancel: () => controller.previewDrawing(drawing),
    });
  };
  return (
    <div
      data-frame
      style={{ position: "absolute", left: x, top: y, width, height, rotate: `${look.angle}deg` }}
      onPointerDown={follow}
    />
  );
}
