/*
 * Sends short texts through an OfficeConverter that runs a played LibreOffice, where words such as
 * "crash" or "hang" make it misbehave. Each test gets a new converter, and closing it afterwards
 * comes before the real timers return. Several tests replace spawn or the clock to reach failures
 * of starting, waiting and ending.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { playedOffice } from "../../../../tools/testing/office/install-office.ts";
import { LibreOffice } from "../../src/office/libre-office.ts";
import { OfficeConverter } from "../../src/office/office-converter.ts";

// The real functions still run, but tests can look up their calls and replace single ones.
vi.mock("node:child_process", { spy: true });

let converter: OfficeConverter;

beforeEach(() => {
  converter = new OfficeConverter({ folder: playedOffice, fonts: [] });
});
afterEach(() => {
  converter.close();
  vi.useRealTimers();
});

async function convert(text: string, { kind = "docx", isInTheWay = (): boolean => false } = {}) {
  const pdf = converter.convert({ kind, data: Buffer.from(text), isInTheWay });
  // A PDF turns into its text and a failure into its code, so one string tells either outcome.
  return pdf.then(String, ({ code }) => code);
}

it("turns one document after another into a PDF, whatever the one before did", async () => {
  const large = "x".repeat(5_000_000);
  const cases: [string, string][] = [
    ["a", "a"],
    [large, large],
    ["refuse", "unreadable"],
    ["locked", "password"],
    ["crash", "unreadable"],
    ["b", "b"],
  ];
  // All are asked for at once, so "b" has to survive the crash just before it.
  const answers = await Promise.all(cases.map(([text]) => convert(text)));
  expect(answers).toEqual(cases.map(([, answer]) => answer));
});

it("goes on when a process has had its share of documents", async () => {
  const texts = Array.from({ length: 201 }, (_, index) => `${index}`);
  // The last of the kinds that each place in the list can have.
  const answers = await Promise.all(texts.map((text) => convert(text, { kind: "pptx" })));
  expect(answers).toEqual(texts);
});

it("gives up a document that takes too long, or that others wait behind", async () => {
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval", "performance"] });
  let hasOthers = false;
  const cases = [
    { after: 61_000, answer: "slow" },
    { after: 5_000, answer: "unreadable", isInTheWay: () => hasOthers },
  ];
  // The first case has no isInTheWay, so the default answers false and 62 played seconds lead to
  // "slow". With others waiting, 6 seconds are enough for "unreadable".
  for (const { after, answer, isInTheWay } of cases) {
    const answered = convert("hang", { isInTheWay });
    // Time that is advanced before the converter sets its timer would not count for it.
    await vi.waitUntil(() => vi.getTimerCount() > 0, { timeout: 20_000 });
    vi.advanceTimersByTime(after);
    hasOthers = true;
    vi.advanceTimersByTime(1_000);
    expect(await answered).toBe(answer);
  }
  expect(await convert("a")).toBe("a");
});

it("starts LibreOffice once more when its start stands still", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const standStill = ["-e", "setInterval(() => {}, 1000)"];
  // The replacement holds for one call, so the spawn inside it already reaches the real function.
  vi.mocked(spawn).mockImplementationOnce((program, _, options) =>
    spawn(program, standStill, options),
  );
  const answered = convert("a");
  await vi.waitUntil(() => vi.getTimerCount() > 0);
  vi.advanceTimersByTime(31_000);
  expect(await answered).toBe("a");
});

it("leaves no process behind when the host dies during a conversion", async () => {
  const office = new LibreOffice({ folder: playedOffice, fonts: [] }, 60_000);
  // This LibreOffice was made after the converter of beforeEach, so the latest spawn is its own.
  const child = vi.mocked(spawn).mock.results.at(-1)?.value;
  await office.started;
  // A dead host ends nothing, but its pipes close.
  const kill = vi.spyOn(child, "kill").mockReturnValue(false);
  onTestFinished(() => {
    kill.mockRestore();
    office.end();
  });
  // Listening starts before the pipes close, or the exit could be missed.
  const ended = once(child, "exit");
  office.convert("docx", Buffer.from("hang")).catch(() => undefined);
  for (const pipe of child.stdio) pipe?.destroy();
  await ended;
});
