/*
 * Passes what the page sends to one finder, whose answers are posted back.
 */
import { LockFinder, type LockMessage } from "./lock-finder.ts";

const finder = new LockFinder((answers) => postMessage(answers));

addEventListener("message", ({ data }: MessageEvent<LockMessage>) => finder.receive(data));
