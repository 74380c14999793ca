import { createHash } from "node:crypto";
import { PassThrough } from "node:stream";
import type { FastifyInstance } from "fastify";
import { askPatiently } from "./ask-patiently.ts";
import { LanguageModel, type ModelSettings } from "./language-model.ts";
import { languages } from "./languages.ts";
import {
  type AssistantAnswer,
  type AssistantConnection,
  AssistantError,
  type AssistantRequest,
  languagesAddress,
} from "./messages.ts";
import type { Work } from "./pieces.ts";
import { summarize } from "./summarize.ts";
import { translate } from "./translate.ts";

/** The text of more pages than anybody waits for, in bytes. */
const longestRequest = 2 ** 26;

/** How many requests without a result are remembered: more than anybody comes back to. */
const mostUnfinished = 5;

/** Has texts summarised and translated by the language model that the user has connected, if any. */
export function serveAssistant(host: FastifyInstance, settings: ModelSettings): void {
  const model = connect(host, settings);
  /**
   * What was answered to requests that failed or were given up: whoever asks the same again pays for the
   * rest alone. No file gets any of it.
   */
  const unfinished = new Map<string, Map<string, string>>();

  host.get("/assistant", async (_request, reply) => {
    if (!model) return reply.code(204).send();
    return { address: model.address } satisfies AssistantConnection;
  });

  host.get(languagesAddress, async () => ({
    status: { code: "200", message: "OK", label: "SUCCESS" },
    data: languages,
  }));

  const options = { bodyLimit: longestRequest };
  host.post<{ Body: AssistantRequest }>("/assistant", options, async ({ body, log }, reply) => {
    // A request without a body fails here. In `finish()` it would end the host.
    const request = createHash("sha256").update(JSON.stringify(body)).digest("hex");
    const ending = new AbortController();
    const lines = new PassThrough();
    // It ends with the page that waits for it.
    lines.on("close", () => ending.abort());
    const answer = (line: AssistantAnswer) => lines.write(`${JSON.stringify(line)}\n`);
    const report = (share: number) => answer({ share });
    const finish = async () => {
      const known = unfinished.get(request) ?? new Map<string, string>();
      unfinished.delete(request);
      try {
        if (!model) throw new AssistantError("notConnected");
        // Whoever runs the host can have connected another service since.
        if (body.address !== model.address) throw new AssistantError("moved");
        const ask = askPatiently(model, ending.signal, known);
        answer({ data: await perform({ ask, report }, body) });
      } catch (error) {
        if (known.size > 0) unfinished.set(request, known);
        const [oldest] = unfinished.keys();
        if (unfinished.size > mostUnfinished) unfinished.delete(oldest);
        if (ending.signal.aborted) return;
        const { code, message } = toAssistantError(error);
        log.warn(message);
        answer({ failure: code });
      }
      lines.end();
    };
    report(0);
    void finish();
    return reply.type("application/x-ndjson").send(lines);
  });
}

function connect(host: FastifyInstance, { url, ...settings }: ModelSettings) {
  if (!url) return;
  if (/^https?:/.test(url) && URL.canParse(url)) return new LanguageModel({ url, ...settings });
  host.log.warn("PAPERLON_AI_URL is no address that begins with http: or https:");
}

function perform(work: Work, { action, language, summaryType, pages }: AssistantRequest) {
  // A sentence may begin on one page and end on the next.
  const text = pages.join("\n").replaceAll("\r\n", "\n");
  if (action === "TRANSLATE") return translate(work, text, language);
  return summarize(work, text, language, summaryType);
}

/** Other errors may quote what was answered, which nobody else is to read. */
function toAssistantError(error: unknown): AssistantError {
  if (error instanceof AssistantError) return error;
  return new AssistantError("unusable", `The assistant failed with a ${(error as Error).name}`);
}
