export interface DecryptionRequest {
  readonly bytes: Uint8Array;
  readonly password: string;
}

export type DecryptionAnswer = { readonly bytes: Uint8Array } | { readonly error: string };

/** Removes a file's password without holding up the page. */
export function decrypt(request: DecryptionRequest, signal: AbortSignal): Promise<Uint8Array> {
  const worker = new Worker(new URL("./decrypt.worker.ts", import.meta.url), { type: "module" });
  const result = new Promise<Uint8Array>((resolve, reject) => {
    signal.addEventListener("abort", () => reject(signal.reason), { once: true });
    worker.onmessage = ({ data }: MessageEvent<DecryptionAnswer>) => {
      if ("error" in data) reject(new Error(data.error));
      else resolve(data.bytes);
    };
    worker.onerror = ({ message }) => reject(new Error(message));
    worker.postMessage(request);
  });
  return result.finally(() => worker.terminate());
}
