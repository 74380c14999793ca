/*
 * Runs the assistant against a model server that each test scripts. `connect` starts that server,
 * gives its URL and key to a new host and opens a page; `ask` then sends a request in the page's
 * name, with the origin kept in `address`. Tests look at the result or the error code, at the
 * questions that reached the server and at the pauses between them. Waiting is replaced by a list
 * of its lengths, so retries take no time. What was started is kept in `ends` and stopped after
 * each test.
 */
import { once } from "node:events";
import type { ServerResponse } from "node:http";
import { setImmediate, setTimeout } from "node:timers/promises";
import { type AssistantOptions, assistant } from "@paperlon/platform";
import { startHost } from "@paperlon/platform/host";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import {
  type Question,
  say,
  sendPart,
  startModelServer,
} from "../../../../tools/testing/model-server.ts";
import { openPage, type Phone, startPhone } from "../../../../tools/testing/phone.ts";
import { startProcess } from "../start-process.ts";

// With `spy` the module's functions keep working but can be replaced by a test: `setTimeout` is,
// while `setImmediate` goes on as usual, which `goOn` relies on.
vi.mock("node:timers/promises", { spy: true });

/**
 * `afterEach` runs these backwards: the phone, added last, ends before the model server that its
 * host talks to.
 */
const ends: (() => unknown)[] = [];

/** How long the host has waited between questions, in seconds. To the tests it is no time. */
let pauses: number[] = [];

beforeEach(() => {
  pauses = [];
  // Resolves at once and notes the delay in seconds, so a wait of 5000 milliseconds is seen as 5.
  // This reaches only a host that runs in the process of the tests.
  vi.mocked(setTimeout).mockImplementation(async (delay = 0) => {
    pauses.push(delay / 1000);
    return undefined as never;
  });
});

afterEach(async () => {
  // `splice(0)` empties the list before anything is stopped, so a failure here doesn't leave old
  // entries to the next test.
  for (const end of ends.splice(0).reverse()) await end();
});

/**
 * A function that gets the question and the response. It either returns the model's text or writes
 * to the response itself and returns nothing.
 */
type Answer = Parameters<typeof startModelServer>[0];
type Request = Parameters<typeof assistant.pdfSummary>[0];

/** Where the page was told that texts go. */
let address = "";

/**
 * Reads `address` at the time of the call, so a test can change it after `connect` to act as a
 * page that was told something else.
 */
function ask(request: Omit<Request, "address">, options?: AssistantOptions): Promise<unknown> {
  return assistant.pdfSummary({ ...request, address }, options);
}

/** Connects a model that answers in this way, and opens a page. */
async function connect(answer: Answer, start = startHost) {
  const server = await startModelServer(answer);
  // Registered before the page opens, so the server is stopped even if the phone doesn't start.
  ends.push(server.close);
  // The origin alone, without the path of the API: `init` is expected to answer just that.
  address = new URL(server.url).origin;
  const model = { url: server.url, model: "small", key: "secret-key" };
  await open((options) => start({ ...options, model }));
  return server;
}

async function open(start: Parameters<typeof startPhone>[0]): Promise<Phone> {
  const phone = await startPhone(start);
  ends.push(phone.end);
  openPage(phone);
  return phone;
}

const translation = { action: "TRANSLATE", language: "french", summaryType: "" } as const;
const summary = { action: "SUMMARIZE", language: "english", summaryType: "OFFICIAL" } as const;

/**
 * Stands for a translation that can be checked: apart from capitals and tags, what comes back must
 * be what was sent.
 */
const upperCase = ({ text }: Question) => `<p>${text.toUpperCase()}</p>`;

/** A text of many sentences that all differ, on pages of ten. */
function write(pages: number): string[] {
  // Both numbers are in each sentence, so a piece that is lost, doubled or out of order shows. A
  // page has about 310 characters, which makes 60 pages about 19,000.
  return Array.from({ length: pages }, (_, page) =>
    Array.from({ length: 10 }, (_, line) => `This is sentence ${line} of page ${page}.`).join(
      "\r\n",
    ),
  );
}

// The second address parses as a URL, with "localhost:" taken for its protocol, so parsing alone
// doesn't find that it is unusable.
it.each([
  ["no address", ""],
  ["half an address", "localhost:11434/v1"],
])("has nothing to offer with %s", async (_, url) => {
  await open((options) => startHost({ ...options, model: { url } }));
  expect(await assistant.init()).toBeUndefined();
  await expect(ask({ ...translation, pages: ["a"] })).rejects.toMatchObject({
    code: "notConnected",
  });
});

it("goes on after a request without a body", async () => {
  const phone = await open(startHost);
  // The second request is the point: the host must still answer after it has turned down the
  // first.
  expect((await phone.ask("/assistant", { method: "POST" })).ok).toBe(false);
  expect((await phone.ask("/assistant")).ok).toBe(true);
});

it("translates all of a long text, in its order and in pieces that end with a sentence", async () => {
  const server = await connect(upperCase);
  expect(await assistant.init()).toEqual({ address });
  const pages = write(60);
  const shares: number[] = [];
  const onProgress = (share: number) => shares.push(share);
  const { content } = (await ask({ ...translation, pages }, { onProgress })) as {
    content: string;
  };
  // Compares words only, since dividing the text and joining the answers may change the white
  // space between them.
  const words = (text: string) => text.toUpperCase().match(/\w+/g);
  expect(words(content.replace(/<\/?p>/g, ""))).toEqual(words(pages.join("\n")));
  // About 19,000 characters in pieces of at most 6000 need four questions or more.
  expect(server.questions.length).toBeGreaterThan(3);
  for (const { text, instruction, model, authorization } of server.questions) {
    // A piece starts with a sentence and ends with a full stop and at most one line break; the `s`
    // flag lets the dot match the line breaks between.
    expect(text).toMatch(/^This.*\.\n?$/s);
    expect(text.length).toBeLessThan(6001);
    expect([instruction, model, authorization]).toEqual([
      expect.stringContaining("french"),
      "small",
      "Bearer secret-key",
    ]);
  }
  // The share of the work done never goes back, and both ends are told: 0 before the first answer
  // and 1 at last.
  expect(shares).toEqual(shares.toSorted((a, b) => a - b));
  expect([shares[0], shares.at(-1)]).toEqual([0, 1]);
});

it("gives less text to a model that has no room for its answer", async () => {
  // Only pieces below 2000 characters are answered in full. Longer ones fail in two ways, and the
  // host has to take less text after either; the cut "THIS IS" must not get into the result.
  await connect(({ text }, response) => {
    if (text.length < 2000) return text.toUpperCase();
    // Some say so at once, and some run out of room.
    if (text.length > 4000) response.writeHead(400).end();
    else say(response, "THIS IS", "length");
  });
  const pages = write(20);
  const result = await ask({ ...translation, pages });
  const lines = pages.flatMap((page) => page.toUpperCase().split("\r\n"));
  expect(result).toEqual({ content: lines.map((line) => `<p>${line}</p>`).join("\n") });
});

const fence = "```";
/**
 * Holds on purpose what also surrounds answers: a fence, angle brackets and the end of a thought.
 * What belongs to the document has to survive the removal of the rest.
 */
const manual = `Run this:\n${fence}sh\nnpm install <name>\n${fence}\nThoughts end with </think>.`;
/**
 * The right translation of `manual`: its own fence stays, and a `<` that begins no HTML is written
 * as `&lt;`.
 */
const guide = `<p>Run this:</p>\n${fence}sh\nnpm install &lt;name>\n${fence}\n<p>Thoughts end with &lt;/think>.</p>`;

// Each row has a name, the document's text, the model's answer and what is left of it. In "all of
// these" the outer fence goes while the `sh` fence inside stays. Where an answer has no HTML, each
// of its lines becomes a paragraph, the fences too.
it.each([
  ["thoughts", "a", "<think>\nHm\n</think>\n\n<p>b</p>", "<p>b</p>"],
  ["thoughts without a beginning", "a", "Hm.\n</think>\n<p>b</p>", "<p>b</p>"],
  ["thoughts of another kind", "a", "<thinking>Hm</thinking><p>b</p>", "<p>b</p>"],
  ["thoughts in brackets", "a", "[THINK]Hm[/THINK]<p>b</p>", "<p>b</p>"],
  ["a fence", "a", `${fence}html\n<p>b</p>\n${fence}`, "<p>b</p>"],
  ["a fence of another kind", "a", `${fence}xml\n<p>b</p>\n${fence}`, "<p>b</p>"],
  ["words", "a", `Here it is:\n\n${fence}html\n<p>b</p>\n${fence}\nAnything else?`, "<p>b</p>"],
  ["all of these", manual, `Hm</think>Sure:\n${fence}\n${guide}\n${fence}\nBye`, guide],
  ["no HTML with words before it", manual, `Here it is:\n\n${guide}`, `Here it is:\n\n${guide}`],
  ["nothing that a manual has", manual, guide.replaceAll("&lt;", "<"), guide],
  [
    "nothing that has no HTML",
    "Type: a",
    `Type:\n${fence}\na\n${fence}`,
    "<p>Type:</p>\n<p>```</p>\n<p>a</p>\n<p>```</p>",
  ],
])("takes %s from around a translation", async (_, text, answer, content) => {
  await connect(() => answer);
  expect(await ask({ ...translation, pages: [text] })).toEqual({ content });
});

const whole = { title: "A", type: "B", summary: "C\nD", key_points: "e\nf", conclusion: "G" };

// Labels may be bold, headings or in other capitals, with the value behind them or on the next
// line, and list marks are dropped from the key points. A title within thoughts doesn't count.
// Without a known label the whole answer is the summary, even if it contains a colon.
it.each([
  [
    "the form asked for",
    "Title: A\nType: B\nSummary: C\nD\nKey points:\n- e\n- f\nConclusion: G",
    whole,
  ],
  [
    "a decorated form",
    "Here it is:\n**Title:** A\n## Type\nB\n**Summary**: C\nD\n\n**Key Points:**\n1. e\n* f\n\nConclusion:\nG",
    whole,
  ],
  ["thoughts before it", "<think>Title: X\n</think>\n\nSummary: C", { summary: "C" }],
  ["a fence", `Here it is:\n${fence}\nSummary: C\n${fence}\nAnything else?`, { summary: "C" }],
  ["a fence with a name", `${fence}markdown\nSummary: C\n${fence}`, { summary: "C" }],
  ["no form at all", "It is about: a thing.", { summary: "It is about: a thing." }],
])("reads a summary in %s", async (_, answer, expected) => {
  await connect(() => answer);
  expect(await ask({ ...summary, pages: ["a"] })).toEqual(expected);
});

it("summarises a long text by notes on all of it, also with a model that repeats everything", async () => {
  // Notes that repeat their text are no shorter than it, so the host can't count on them shrinking
  // and must still come to an end.
  const { questions } = await connect(({ text }) => text);
  const pages = write(200);
  const { summary: text } = (await ask({ ...summary, pages })) as typeof whole;
  expect(text).toMatch(/^This is sentence 0 of page 0\./);
  // Picks the questions that hold the last sentence of some page; together they must hold that of
  // each page, so no part of the text was skipped.
  const first = questions
    .filter(({ text }) => /sentence 9 of page/.test(text))
    .map((one) => one.text);
  for (const page of pages) expect(first.join("")).toContain(page.split("\r\n")[9]);
  // The style that was asked for shows in the last question, the one that makes the summary.
  expect(questions.at(-1)!.instruction).toContain("formal");
});

/**
 * Has status 200, so only the type and the content tell that this is no answer of a model.
 */
const html = (response: ServerResponse) =>
  response.writeHead(200, { "content-type": "text/html" }).end("<script>run()</script>");

// The second column is the code that the page gets. A redirect counts as a refusal and is not
// followed. A service that fails, stays busy or breaks off is unavailable, and one whose answer
// can't be used is unusable. "Ends too early" has text but no reason for its end.
it.each<[string, string, (response: ServerResponse) => unknown]>([
  ["refuses the key", "refused", (response) => response.writeHead(401).end("secret-key")],
  [
    "is somewhere else",
    "refused",
    (response) => response.writeHead(307, { location: "/v1/chat/completions" }).end(),
  ],
  ["fails", "unavailable", (response) => response.writeHead(500).end("{}")],
  [
    "stays busy",
    "unavailable",
    (response) => response.writeHead(429, { "retry-after": "0" }).end(),
  ],
  ["breaks off", "unavailable", (response) => response.write("data: {", () => response.destroy())],
  [
    "ends too early",
    "unusable",
    (response) => response.end('data: {"choices":[{"delta":{"content":"a"}}]}\n\n'),
  ],
  ["says nothing", "unusable", (response) => say(response, "")],
  ["answers with a page", "unusable", html],
  [
    "answers with other data",
    "unusable",
    (response) => response.end('data: {"error":"secret-key"}\n\n'),
  ],
])("explains that a service %s", async (_, code, answer) => {
  // `void` drops what `answer` returns, because a returned text would be taken for the model's
  // answer.
  await connect(async (_question, response) => void answer(response));
  await expect(ask({ ...translation, pages: ["a"] })).rejects.toMatchObject({
    code,
  });
});

// The number is the pause that is expected, in seconds: 5, unless the service names a time itself,
// as the limit does with 30.
it.each<[string, number, (response: ServerResponse) => unknown]>([
  ["an error", 5, (response) => response.writeHead(502).end()],
  ["a limit", 30, (response) => response.writeHead(429, { "retry-after": "30" }).end()],
  ["a cut connection", 5, (response) => response.destroy()],
  ["an answer without a word", 5, (response) => say(response, "")],
  ["half an answer", 5, (response) => say(response, "<p>THIS IS", "error")],
])("goes on after %s in the middle of a long text", async (_, pause, fail) => {
  const { questions } = await connect((question, response) => {
    // The present question is already counted, so the second one fails and the third is its
    // repetition. `questions` can be read here because none is asked before `connect` has
    // returned.
    if (questions.length !== 2) return upperCase(question);
    fail(response);
  });
  const pages = write(60);
  const { content } = (await ask({ ...translation, pages })) as { content: string };
  const lines = pages.join("\n").toUpperCase().split(/\s*\n/);
  expect(content.split(/\s*(?:<\/?p>|\n)+/).filter(Boolean)).toEqual(lines);
  expect(pauses).toEqual([pause]);
});

// Only a service that stays away is tried again, after 5, 15 and 45 seconds. A refusal or withheld
// text would be the same next time, so no pause is expected.
it.each<[string, string, number[], (response: ServerResponse) => unknown]>([
  ["stays away", "unavailable", [5, 15, 45], (response) => response.writeHead(502).end()],
  ["refuses the rest", "refused", [], (response) => response.writeHead(401).end()],
  ["holds text back", "unusable", [], (response) => say(response, "THIS", "content_filter")],
])("gives up a long text when the service %s", async (_, code, expected, fail) => {
  const { questions } = await connect((question, response) => {
    if (questions.length === 1) return upperCase(question);
    fail(response);
  });
  await expect(ask({ ...translation, pages: write(60) })).rejects.toMatchObject({ code });
  expect(pauses).toEqual(expected);
  // One question is answered, one fails, and each pause is followed by one more: with three pauses
  // that makes five.
  expect(questions).toHaveLength(expected.length + 2);
});

// The text makes four pieces. Questions 1 and 2 are answered and 3 is refused; 4 is the other
// document; 5 repeats the third piece; 6, the fourth, is given up, and 7 repeats it. So finished
// pieces are kept through a failure, an abort and another request.
it("goes on where a long text has failed or was given up, and begins anew after its result", async () => {
  const ending = new AbortController();
  let ended: Promise<unknown> | undefined;
  const { questions } = await connect(async (question, response) => {
    if (questions.length === 3) return void response.writeHead(401).end();
    if (questions.length !== 6) return say(response, upperCase(question));
    // Listens before the abort, or the event could be missed.
    ended = once(response, "close");
    ending.abort();
  });
  const wanted = { ...translation, pages: write(60) };
  await expect(ask(wanted)).rejects.toMatchObject({ code: "refused" });
  await ask({ ...translation, pages: ["Another document"] });
  await expect(ask(wanted, ending)).rejects.toThrow();
  await ended;
  const result = await ask(wanted);
  const texts = questions.map(({ text }) => text);
  const [first, second, third, , , fourth] = texts;
  expect(texts).toEqual([first, second, third, "Another document", third, fourth, fourth]);

  // Once the result was delivered nothing is kept, so the same request asks for all four pieces
  // again.
  expect(await ask(wanted)).toEqual(result);
  expect(questions.slice(texts.length).map(({ text }) => text)).toEqual([
    first,
    second,
    third,
    fourth,
  ]);
});

/** Writes on and on, for as long as somebody reads it. */
async function goOn(response: ServerResponse): Promise<void> {
  while (!response.destroyed) {
    sendPart(response, { content: "and on " });
    // Lets the event loop run, so that parts go out and a closed connection is noticed. Without it
    // the loop would never see `destroyed` change.
    await setImmediate();
  }
}

it("asks once more when an answer has no end, also for the first one", async () => {
  const { questions } = await connect((_, response) =>
    questions.length === 1 ? goOn(response) : "Summary: C",
  );
  expect(await ask({ ...summary, pages: write(10) })).toEqual({ summary: "C" });
  expect(questions[1]).toEqual(questions[0]);
});

it("gives up a text whose answers have no end", async () => {
  const { questions } = await connect((_, response) => goOn(response));
  const answer = ask({ ...translation, pages: write(10) });
  await expect(answer).rejects.toMatchObject({ code: "unusable" });
  // The same question is asked twice at most, so an endless answer can't keep the host busy for
  // good.
  expect(questions).toHaveLength(2);
});

it("lets a model think for long about a short text", async () => {
  await connect((_, response) => {
    // 48,000 characters of thoughts about a text of one letter: what stops an endless answer must
    // not stop this one.
    for (let words = 0; words < 8000; words++) sendPart(response, { reasoning_content: "think " });
    say(response, "<p>b</p>");
  });
  expect(await ask({ ...translation, pages: ["a"] })).toEqual({ content: "<p>b</p>" });
});

it("waits for a busy service, and takes an answer in one piece", async () => {
  // Two refusals with 503 come first, and the third try gets the answer as one JSON object over
  // several lines, with `message` where a stream has `delta`.
  let tries = 0;
  await connect((_, response) => {
    const choices = [{ message: { content: "<p>b</p>" }, finish_reason: "stop" }];
    if (++tries < 3) response.writeHead(503, { "retry-after": "0" }).end();
    else response.end(JSON.stringify({ choices }, null, 2));
  });
  const answer = ask({ ...translation, pages: ["a"] });
  expect(await answer).toEqual({ content: "<p>b</p>" });
});

it("says that nobody answers at the address", async () => {
  const server = await connect(() => "");
  // Frees the port while the host still has its address. `afterEach` calls `close` once more, so
  // it has to bear that.
  server.close();
  await expect(ask({ ...translation, pages: ["a"] })).rejects.toMatchObject({
    code: "unavailable",
  });
  expect(pauses).toEqual([]);
});

it("sends no text elsewhere than the user was told", async () => {
  const { questions } = await connect(upperCase);
  // The host's model is elsewhere than the page believes, and the request must fail before any
  // text leaves.
  address = "https://earlier.example";
  await expect(ask({ ...translation, pages: ["a"] })).rejects.toMatchObject({ code: "moved" });
  expect(questions).toEqual([]);
});

it("ends the service's work when the page stops waiting", async () => {
  let ended: Promise<unknown> | undefined;
  const ending = new AbortController();
  const server = await connect(async (_, response) => {
    ended = once(response, "close");
    // Begins an answer and leaves it open, so the abort comes while the host is reading.
    response.write("data: ");
    ending.abort();
  });
  const { signal } = ending;
  const answer = ask({ ...translation, pages: write(60) }, { signal });
  await expect(answer).rejects.toThrow();
  // The abort has to get from the page through the host to the model server, whose connection then
  // closes.
  await ended;
  expect(server.questions).toHaveLength(1);
});

it("ends a pause when the page stops waiting", async () => {
  // The real timer is needed, as calling the replaced one from its own replacement would never
  // end.
  const timers =
    await vi.importActual<typeof import("node:timers/promises")>("node:timers/promises");
  const ending = new AbortController();
  let pause: Promise<unknown> | undefined;
  vi.mocked(setTimeout).mockImplementation((...options) => {
    ending.abort();
    // Hands on all arguments, the signal among them: only through that can the real pause end
    // early, which the last line checks.
    pause = timers.setTimeout(...options);
    return pause as never;
  });
  await connect((_, response) => void response.writeHead(503).end());
  await expect(ask({ ...translation, pages: ["a"] }, ending)).rejects.toThrow();
  await expect(pause).rejects.toThrow("aborted");
});

it("prints what went wrong, but neither key nor texts", async () => {
  const output: string[] = [];
  // The service repeats key and text in its error, so a host that printed the answer's body would
  // give both away.
  const repeat = async ({ text, authorization }: Question, response: ServerResponse) =>
    void response.writeHead(401).end(`${authorization} ${text}`);
  await connect(repeat, (options) => startProcess(options, { output }));
  await expect(ask({ ...translation, pages: ["my text"] })).rejects.toThrow();
  // Output of another process may arrive late. Waiting for the status first also keeps the next
  // check from passing on an empty list.
  await expect.poll(() => output.join()).toContain("401");
  expect(output.join()).not.toMatch(/secret-key|my text/);
});
