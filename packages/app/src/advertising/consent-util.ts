import { type Clock, within } from "@paperlon/ads";
import { logger } from "../logger.ts";

export type ConsentStatus = "required" | "obtained" | "notRequired" | "unknown";

/** What a user has agreed to, by the numbers that the advertising trade gives purposes. */
export interface Purposes {
  readonly consents: readonly number[];
  readonly legitimateInterests: readonly number[];
}

/** Asks users what their data may be used for, and remembers it. */
export interface ConsentService {
  /** Learns whether there is anything to ask. */
  requestInfoUpdate(): Promise<{ readonly isFormAvailable: boolean }>;
  /** What is returned shows the form. It fails when the form closes with an error. */
  loadForm(): Promise<() => Promise<void>>;
  readonly status: ConsentStatus;
  readPurposes(): Promise<Purposes>;
}

/** How long the service gets to answer, in milliseconds. */
const patience = 5_000;

/** Asks for the user's consent where that is needed. Completes in any case. */
export async function checkAndShowConsent(service: ConsentService, clock: Clock): Promise<void> {
  try {
    const { isFormAvailable } = await within(clock, patience, service.requestInfoUpdate());
    if (!isFormAvailable) return;
    // A form that closes with an error gets a second try.
    for (let tries = 0; tries < 2; tries++) {
      const show = await within(clock, patience, service.loadForm());
      if (!(await isFormNeeded(service, clock))) return;
      if (await succeeds(show())) return;
    }
  } catch (error) {
    logger.error("The user was not asked for their consent", error);
  }
}

async function isFormNeeded(service: ConsentService, clock: Clock): Promise<boolean> {
  if (service.status !== "obtained") return service.status === "required";
  try {
    const { consents, legitimateInterests } = await within(clock, patience, service.readPurposes());
    return (
      !consents.includes(1) || [2, 7, 9, 10].some((each) => !legitimateInterests.includes(each))
    );
  } catch {
    // What can't be read counts as agreed.
    return false;
  }
}

function succeeds(step: Promise<void>): Promise<boolean> {
  return step.then(
    () => true,
    () => false,
  );
}
