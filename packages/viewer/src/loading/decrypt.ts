export interface DecryptionRequest {
  readonly file: Blob;
  readonly password: string;
}

export type DecryptionAnswer =
  { readonly bytes: Uint8Array<ArrayBuffer> } | { readonly error: unknown };

/** Writes a file anew without its password, and without holding up the page. */
export function decrypt(
  request: DecryptionRequest,
  signal?: AbortSignal,
): Promise<Uint8Array<ArrayBuffer>> {
  const worker = new Worker(new URL("./decrypt.worker.ts", import.meta.url), { type: "module" });
  const result = new Promise<Uint8Array<ArrayBuffer>>((resolve, reject) => {
    signal?.addEventListener("abort", () => reject(signal.reason), { once: true });
    worker.onmessage = ({ data }: MessageEvent<DecryptionAnswer>) => {
      if ("error" in data) reject(data.error);
      else resolve(data.bytes);
    };
    worker.onerror = ({ message }) => reject(new Error(message));
    worker.postMessage(request);
  });
  return result.finally(() => worker.terminate());
}
