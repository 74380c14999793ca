import { init } from "@embedpdf/pdfium";
import wasmAddress from "@embedpdf/pdfium/pdfium.wasm?url";
import { readFont } from "../fonts/client.ts";
import { serveTasks } from "../tasks/serve-tasks.ts";
import { PageRenderer, type Pixels } from "./page-renderer.ts";

void serveTasks(startRenderer(), (error) => {
  // A file that could not be read leaves the renderer in the middle of something.
  return error instanceof WebAssembly.RuntimeError || error instanceof DOMException;
});

async function startRenderer(): Promise<PageRenderer<ImageBitmap>> {
  const module = await WebAssembly.compileStreaming(fetch(wasmAddress));
  const pdfium = await init({
    instantiateWasm(imports: WebAssembly.Imports, done: (instance: WebAssembly.Instance) => void) {
      WebAssembly.instantiate(module, imports).then(done);
      return {};
    },
  });
  return new PageRenderer(pdfium, {
    readFont,
    // The way over a canvas gives the pixels the form in which the browser shows them.
    makePicture: (pixels) => draw(pixels).transferToImageBitmap(),
    encode: (pixels, type) => draw(pixels).convertToBlob({ type }),
  });
}

function draw({ data, width, height }: Pixels): OffscreenCanvas {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext("2d", { willReadFrequently: true })!;
  context.putImageData(new ImageData(data, width, height), 0, 0);
  return canvas;
}
