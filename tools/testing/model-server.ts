import { createServer, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { json } from "node:stream/consumers";

/** What a language model was asked. */
export interface Question {
  readonly instruction: string;
  readonly text: string;
  readonly model: string;
  readonly authorization: string | undefined;
}

/** Answers with a text, or does something else with the connection. */
type Answer = (question: Question, response: ServerResponse) => string | undefined | Promise<void>;

/** Plays a service with a language model, which speaks the chat completions protocol. */
export async function startModelServer(answer: Answer) {
  const questions: Question[] = [];
  const server = createServer(async (request, response) => {
    if (request.url !== "/v1/chat/completions") return response.writeHead(404).end();
    const { model, messages } = (await json(request)) as Record<string, never>;
    const [instruction, text] = (messages as { content: string }[]).map(({ content }) => content);
    const question = { instruction, text, model, authorization: request.headers.authorization };
    questions.push(question);
    const said = await answer(question, response);
    if (said !== undefined) say(response, said);
  });
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  const { port } = server.address() as AddressInfo;
  return {
    url: `http://127.0.0.1:${port}/v1`,
    questions,
    close() {
      server.closeAllConnections();
      server.close();
    },
  };
}

/** Sends an answer word by word. */
export function say(response: ServerResponse, text: string, end = "stop"): void {
  for (const content of text.split(/(?<= )/)) sendPart(response, { content });
  sendPart(response, {}, end);
  response.end("data: [DONE]\n\n");
}

/** Sends a part of an answer. */
export function sendPart(response: ServerResponse, delta: object, end: string | null = null) {
  if (!response.headersSent) response.writeHead(200, { "content-type": "text/event-stream" });
  const choices = [{ index: 0, delta, finish_reason: end }];
  return response.write(`data: ${JSON.stringify({ choices })}\n\n`);
}
