import { init } from "@embedpdf/pdfium";
import wasmAddress from "@embedpdf/pdfium/pdfium.wasm?url";
import type { RendererAnswer, RendererMessage } from "./messages.ts";
import { PageRenderer } from "./page-renderer.ts";

const renderer = startRenderer();

const lifeLock = crypto.randomUUID();
void navigator.locks.request(lifeLock, () => {
  answer({ lifeLock });
  return new Promise(() => undefined);
});

addEventListener("message", async ({ data }: MessageEvent<RendererMessage>) => {
  try {
    const call = (await renderer)[data.method] as (argument: unknown) => unknown;
    const result = await call.call(await renderer, data.argument);
    answer({ result }, result instanceof ImageBitmap ? [result] : []);
  } catch (error) {
    // A file that could not be read leaves the renderer in the middle of something.
    const isFatal = error instanceof WebAssembly.RuntimeError || error instanceof DOMException;
    answer({ error: error instanceof Error ? error.message : String(error), isFatal });
  }
});

async function startRenderer(): Promise<PageRenderer<ImageBitmap>> {
  const module = await WebAssembly.compileStreaming(fetch(wasmAddress));
  const pdfium = await init({
    instantiateWasm(imports: WebAssembly.Imports, done: (instance: WebAssembly.Instance) => void) {
      WebAssembly.instantiate(module, imports).then(done);
      return {};
    },
  });
  return new PageRenderer(pdfium, makeBitmap);
}

/** The way over a canvas gives the pixels the form in which the browser shows them. */
function makeBitmap(
  pixels: Uint8ClampedArray<ArrayBuffer>,
  width: number,
  height: number,
): ImageBitmap {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext("2d", { willReadFrequently: true })!;
  context.putImageData(new ImageData(pixels, width, height), 0, 0);
  return canvas.transferToImageBitmap();
}

function answer(message: RendererAnswer, transfer: Transferable[] = []): void {
  postMessage(message, { transfer });
}
