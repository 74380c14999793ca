import { type ChildProcess, fork } from "node:child_process";
import { readFileSync } from "node:fs";
import { availableParallelism } from "node:os";
import { fileURLToPath } from "node:url";

export interface WorkerLimits {
  /** How long a worker may take for one file. */
  seconds: number;
  /** How much memory it may hold meanwhile. */
  megabytes: number;
  /** How many workers there are; as many as the machine runs at once unless given. */
  workers?: number;
}

/** What became of one file: the worker's answer, or why there is none. */
export type Outcome<Answer> = { answer: Answer } | { breakdown: string };

/** What a worker sends for a file: the steps as it begins them, then its answer. */
export type WorkerMessage<Answer> = { step: string } | { answer: Answer };

const root = fileURLToPath(new URL("../..", import.meta.url));

/**
 * Gives each file to one of several processes, which run the script `worker`. One that hangs, dies
 * or takes too much memory costs its own file alone: a new one goes on with the next.
 */
export async function examineFiles<Answer>(
  files: readonly string[],
  worker: string,
  limits: WorkerLimits,
  report: (file: string, outcome: Outcome<Answer>) => void,
): Promise<void> {
  const waiting = [...files].reverse();
  const { workers = availableParallelism() } = limits;
  const lanes = Math.min(workers, files.length);
  await Promise.all(Array.from({ length: lanes }, runLane));

  async function runLane(): Promise<void> {
    let child: ChildProcess | undefined;
    for (let file = waiting.pop(); file !== undefined; file = waiting.pop()) {
      child ??= startWorker(worker, limits);
      const outcome = await examineFile<Answer>(child, file, limits);
      if ("breakdown" in outcome) child = undefined;
      report(file, outcome);
    }
    child?.kill();
  }
}

function startWorker(worker: string, { megabytes }: WorkerLimits): ChildProcess {
  return fork(worker, {
    cwd: root,
    execArgv: ["--import", "tsx", `--max-old-space-size=${megabytes}`],
    stdio: ["ignore", "ignore", "pipe", "ipc"],
  });
}

function examineFile<Answer>(
  child: ChildProcess,
  file: string,
  { seconds, megabytes }: WorkerLimits,
): Promise<Outcome<Answer>> {
  return new Promise((resolve) => {
    let step = "starting";
    let begin: number | undefined;
    let excess: string | undefined;
    let errors = "";

    const watch = setInterval(() => {
      if (begin && performance.now() - begin > seconds * 1000) excess = `more than ${seconds} s`;
      if (memoryOf(child) > megabytes) excess = `more than ${megabytes} MB`;
      if (excess) child.kill("SIGKILL");
    }, 50);
    const finish = (outcome: Outcome<Answer>) => {
      clearInterval(watch);
      child.removeAllListeners();
      child.stderr!.removeAllListeners("data");
      resolve(outcome);
    };

    child.stderr!.on("data", (text) => {
      errors += text;
    });
    child.on("message", (message: WorkerMessage<Answer>) => {
      if ("answer" in message) return finish(message);
      // The time it takes to start is not the file's.
      begin ??= performance.now();
      step = message.step;
    });
    child.on("close", (code, signal) => {
      const cause =
        /^(\w*Error( \[\w+\])?|FATAL ERROR): .*$/m.exec(errors)?.[0] ??
        `the worker ended, ${signal ?? code}`;
      finish({ breakdown: `${step}: ${excess ? `took ${excess}` : cause}` });
    });
    child.send(file);
  });
}

/** A process's memory in megabytes. Where the system doesn't tell, only its script heap is limited. */
function memoryOf({ pid }: ChildProcess): number {
  try {
    const status = readFileSync(`/proc/${pid}/status`, "utf8");
    return Number(/VmRSS:\s+(\d+) kB/.exec(status)?.[1] ?? 0) / 1024;
  } catch {
    return 0;
  }
}
