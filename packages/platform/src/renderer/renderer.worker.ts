import { init } from "@embedpdf/pdfium";
import wasmAddress from "@embedpdf/pdfium/pdfium.wasm?url";
import type { RendererAnswer, RendererMessage } from "./messages.ts";
import { PageRenderer } from "./page-renderer.ts";

const renderer = startRenderer();

addEventListener("message", async ({ data }: MessageEvent<RendererMessage>) => {
  try {
    const call = (await renderer)[data.method] as (argument: unknown) => unknown;
    const result = await call.call(await renderer, data.argument);
    answer({ result }, result instanceof ImageBitmap ? [result] : []);
  } catch (error) {
    const isFatal = error instanceof WebAssembly.RuntimeError;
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
  return new PageRenderer(pdfium, (pixels, width, height) =>
    createImageBitmap(new ImageData(pixels, width, height)),
  );
}

function answer(message: RendererAnswer, transfer: Transferable[] = []): void {
  postMessage(message, { transfer });
}
