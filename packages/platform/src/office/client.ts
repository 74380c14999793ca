import { FileError } from "../files/messages.ts";
import { readLines, request } from "../session/request.ts";
import { type OfficeAnswer, OfficeError } from "./messages.ts";

interface ConvertOptions {
  /** Gives up waiting. */
  signal?: AbortSignal;
  /** Told how much of what it needs is there, from 0 to 1, while that is fetched first. */
  onFetch?: (share: number | undefined) => void;
}

/** Shows Word, Excel and PowerPoint files as PDFs. */
export const office = {
  /** Has the next document open sooner, once one was opened before. */
  async prepare(): Promise<void> {
    await request("POST", "/office/start");
  },

  /**
   * Gives the path of a PDF that looks like the document. Throws an `OfficeError` for a document that
   * can't be shown, and a `FileError` for a file that can't be read.
   */
  async toPdf(path: string, { signal, onFetch }: ConvertOptions = {}): Promise<string> {
    const query = new URLSearchParams({ path });
    const { body } = await request("POST", `/office?${query}`, { signal: signal ?? null });
    for await (const line of readLines(body!)) {
      const answer: OfficeAnswer = JSON.parse(line);
      if (answer.failure) throw new OfficeError(answer.failure);
      if (answer.path) return answer.path;
      onFetch?.(answer.fetched);
    }
    // The host has ended.
    throw new FileError("unreachable");
  },
};
