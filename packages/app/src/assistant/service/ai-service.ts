import {
  AssistantError,
  type AssistantOptions,
  assistant,
  canDraw,
  TaskRunner,
} from "@paperlon/platform";
import type { PageChoice, readPages } from "./read-pages.ts";
import {
  type DocumentModel,
  type PdfLanguage,
  readDocumentModel,
  readPdfLanguage,
  readTranslateModel,
  type TranslateModel,
} from "./records.ts";
import { type SummaryType, wireName } from "./summary-type.ts";

const tasks = new TaskRunner<{ readPages: typeof readPages }>();

type Wanted = Omit<Parameters<typeof assistant.pdfSummary>[0], "address" | "pages">;

/** Has texts summarised and translated by the service that whoever runs Paperlon has connected. */
export const AIService = {
  /** Whether there is a service. */
  isInitialized: false,
  /** Where it gets the texts. */
  address: "",
  /** What it translates into. */
  languages: [] as readonly PdfLanguage[],

  /**
   * Says whether there is a service. It may be another one than the last time: whoever runs Paperlon can
   * have started it anew. Fails where nobody runs it any more.
   */
  async init(): Promise<boolean> {
    const connection = await assistant.init();
    AIService.isInitialized = connection !== undefined;
    AIService.address = connection?.address ?? "";
    if (connection && AIService.languages.length === 0) AIService.languages = await readLanguages();
    return AIService.isInitialized;
  },

  /** Reads the text of each chosen page: empty for a page without any. Nothing leaves the machine. */
  readPages(choice: PageChoice, signal?: AbortSignal): Promise<readonly string[]> {
    return tasks.run("readPages", choice, signal && { signal });
  },

  /**
   * Summarises what `readPages` gave. Like a translation, it fails with an `AssistantError` whose code
   * says why, and can take minutes. With "moved", `address` has changed, and nothing was sent there.
   */
  async summarizePdf(
    pages: readonly string[],
    type: SummaryType,
    options?: AssistantOptions,
  ): Promise<DocumentModel> {
    const wanted = {
      action: "SUMMARIZE",
      language: "english",
      summaryType: wireName(type),
    } as const;
    return readDocumentModel(await ask(wanted, pages, options), "summary");
  },

  /** @param language the code of one of the languages */
  async translatePdf(
    pages: readonly string[],
    language: string,
    options?: AssistantOptions,
  ): Promise<TranslateModel> {
    const wanted = { action: "TRANSLATE", language, summaryType: "" } as const;
    return readTranslateModel(await ask(wanted, pages, options), "translation");
  },
};

async function ask(
  wanted: Wanted,
  pages: readonly string[],
  options?: AssistantOptions,
): Promise<unknown> {
  if (!AIService.isInitialized) {
    throw new AssistantError("notConnected", "AIService is not initialised. Call init first.");
  }
  // A model would make something up.
  if (!pages.some(Boolean)) throw new AssistantError("noText");
  try {
    return await assistant.pdfSummary({ ...wanted, address: AIService.address, pages }, options);
  } catch (error) {
    options?.signal?.throwIfAborted();
    if (error instanceof AssistantError && error.code === "moved") await AIService.init();
    throw error;
  }
}

async function readLanguages(): Promise<readonly PdfLanguage[]> {
  const { data } = (await assistant.getLanguages()) as { data: unknown[] };
  const languages = data.map((language, index) => readPdfLanguage(language, `languages.${index}`));
  // What the browser can't show would be lost on paper too.
  return languages.filter(({ name }) => canDraw(name));
}
