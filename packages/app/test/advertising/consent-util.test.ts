/*
 * Checks when the consent form is shown, how often, and that the start goes on whatever happens to
 * it. Each case replaces parts of a service that otherwise answers at once. The test prepares the
 * consent, calls the function that this yields, and moves a test clock to see when the whole has
 * ended.
 */
import { expect, test, vi } from "vitest";
import { TestClock } from "../../../../tools/testing/ads.ts";
import {
  type ConsentService,
  type ConsentStatus,
  prepareConsent,
} from "../../src/advertising/consent-util.ts";

/**
 * It never settles, so a case that uses it can end by the time limit alone.
 */
const never = () => new Promise<never>(() => {});
const fail = () => Promise.reject(new Error("closed"));

interface Case {
  name: string;
  status?: ConsentStatus;
  service?: Partial<ConsentService>;
  show?: () => Promise<void>;
  forms: number;
  seconds?: number;
}

/**
 * The full set that counts as agreement here; without the 10 among the legitimate interests the
 * form is shown again although the status is obtained.
 */
const agreed = { consents: [1], legitimateInterests: [2, 7, 9, 10] };

const cases: Case[] = [
  { name: "asks where that is required", status: "required", forms: 1 },
  { name: "asks nothing else", status: "notRequired", forms: 0 },
  { name: "leaves whoever has agreed alone", status: "obtained", forms: 0 },
  {
    name: "asks again for a purpose that is missing",
    status: "obtained",
    service: { readPurposes: async () => ({ ...agreed, legitimateInterests: [2, 7, 9] }) },
    forms: 1,
  },
  {
    name: "takes what can't be read for agreement",
    status: "obtained",
    service: { readPurposes: fail },
    forms: 0,
  },
  { name: "tries a form that fails once more", status: "required", show: fail, forms: 2 },
  {
    name: "waits three seconds for an answer",
    service: { requestInfoUpdate: never },
    forms: 0,
    seconds: 3,
  },
  { name: "waits three seconds for a form", service: { loadForm: never }, forms: 0, seconds: 3 },
];

test.each(cases)("$name", async ({ status = "required", service, show, forms, seconds = 0 }) => {
  const clock = new TestClock();
  const form = vi.fn(show ?? (async () => {}));
  const onEnd = vi.fn();
  const whole: ConsentService = {
    requestInfoUpdate: async () => ({ isFormAvailable: true }),
    loadForm: async () => form,
    status,
    readPurposes: async () => agreed,
    ...service,
  };
  void prepareConsent(whole, clock)
    .then((ask) => ask())
    .then(onEnd);
  // A case of three seconds stands at 2.9 here and must still be waiting; the next 0.1 ends it.
  // Cases without a wait must have ended already.
  await clock.pass(seconds - 0.1);
  expect(onEnd).toHaveBeenCalledTimes(seconds > 0 ? 0 : 1);
  await clock.pass(0.1);
  expect(onEnd).toHaveBeenCalledOnce();
  expect(form).toHaveBeenCalledTimes(forms);
});
