import type { CDPSession } from "playwright-core";
import { fingersOn } from "./fingers-on.ts";

/** Moves a finger up or down in what the page takes for a tenth of a second, however busy the machine is. */
export async function flick(input: CDPSession, x: number, from: number, to: number): Promise<void> {
  const begin = Date.now() / 1000;
  await fingersOn(input, begin)("touchStart", [x, from]);
  for (let step = 0.1; step < 1; step += 0.1)
    await fingersOn(input, begin + step / 10)("touchMove", [x, from + (to - from) * step]);
  await fingersOn(input, begin + 0.1)("touchEnd");
}
