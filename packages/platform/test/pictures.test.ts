/*
 * Checks that an input survives a garbage collection between the opening of the picker and the
 * user's choice. The test itself holds its inputs weakly, so only `pickPictures` can keep one
 * alive.
 */
import { setFlagsFromString } from "node:v8";
import { runInNewContext } from "node:vm";
import { pickPictures } from "@paperlon/platform";
import { expect, it, vi } from "vitest";

it("keeps its input until the user has chosen, since not every browser does", async () => {
  setFlagsFromString("--expose-gc");
  // The flag adds `gc` to contexts that are made after it, hence the new one.
  const collectGarbage: () => void = runInNewContext("gc");
  const inputs: WeakRef<EventTarget>[] = [];
  const createElement = () => {
    const input = Object.assign(new EventTarget(), { files: ["lake.png"], click() {} });
    inputs.push(new WeakRef(input));
    return input;
  };
  vi.stubGlobal("document", { createElement });
  const picked = pickPictures();
  // Until then everything that this turn has made is kept.
  await new Promise((resolve) => setTimeout(resolve));
  collectGarbage();
  const input = inputs[0].deref();
  expect(input).toBeDefined();
  input!.dispatchEvent(new Event("change"));
  expect(await picked).toEqual(["lake.png"]);
});
