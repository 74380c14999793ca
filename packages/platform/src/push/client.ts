import { record } from "../requests.ts";

/** No push messages arrive here, and as there is nothing to allow, nobody is asked. */
export const push = {
  async requestPermission(): Promise<"granted"> {
    record("push", "requestPermission");
    return "granted";
  },
};
