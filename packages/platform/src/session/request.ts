import { errorStatus, FileError, type FileErrorCode } from "../files/messages.ts";
import { enter, leave } from "./client.ts";

/** Asks the host. Throws a `FileError` for every answer but a good one. */
export async function request(
  method: string,
  address: string,
  options: RequestInit = {},
): Promise<Response> {
  const ask = async (entrance: Promise<string>) => {
    const headers = { ...options.headers, authorization: `Bearer ${await entrance}` };
    return fetch(address, { ...options, method, headers });
  };
  const entrance = enter();
  let response = await attempt(ask(entrance), "unreachable");
  if (response.status === 401) {
    leave(entrance);
    response = await attempt(ask(enter()), "unreachable");
  }
  if (response.ok) return response;
  const codes = Object.keys(errorStatus) as (keyof typeof errorStatus)[];
  throw new FileError(codes.find((code) => errorStatus[code] === response.status) ?? "failed");
}

/** Gives the lines of an answer as they come. */
export async function* readLines(body: ReadableStream<Uint8Array>): AsyncGenerator<string> {
  const reader = body.getReader();
  const decoder = new TextDecoder();
  let rest = "";
  try {
    for (;;) {
      const { done, value } = await attempt(reader.read(), "unreachable");
      if (done) return;
      const lines = (rest + decoder.decode(value, { stream: true })).split("\n");
      rest = lines.pop()!;
      yield* lines;
    }
  } finally {
    // Whoever stops listening stops the host's search too.
    await reader.cancel().catch(() => undefined);
  }
}

/** A connection that broke is a file error like any other. */
export async function attempt<T>(promise: Promise<T>, code: FileErrorCode = "failed"): Promise<T> {
  try {
    return await promise;
  } catch (cause) {
    throw new FileError(code, { cause });
  }
}
