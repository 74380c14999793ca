import type { CDPSession } from "playwright-core";

/** Moves a finger up or down in what the page takes for a tenth of a second, however busy the machine is. */
export async function flick(input: CDPSession, x: number, from: number, to: number): Promise<void> {
  const begin = Date.now() / 1000;
  const send = (type: "touchStart" | "touchMove" | "touchEnd", part: number) => {
    const touchPoints = type === "touchEnd" ? [] : [{ x, y: from + (to - from) * part }];
    const timestamp = begin + part / 10;
    return input.send("Input.dispatchTouchEvent", { type, touchPoints, timestamp });
  };
  await send("touchStart", 0);
  for (let step = 0.1; step < 1; step += 0.1) await send("touchMove", step);
  await send("touchEnd", 1);
}
