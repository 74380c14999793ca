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

/** How long the service gets until it shows something, in milliseconds. */
const patience = 3_000;

type Form = () => Promise<void>;

/**
 * Finds out whether the user has to be asked for their consent. What is returned does so, and completes
 * in any case.
 */
export async function prepareConsent(service: ConsentService, clock: Clock): Promise<Form> {
  const prepare = () => within(clock, patience, findForm(service));
  const form = await prepare().catch(logFailure);
  return async () => {
    try {
      // A form that closes with an error gets a second try.
      await form?.().catch(async () => (await prepare())?.());
    } catch (error) {
      logFailure(error);
    }
  };
}

/** Gives the form, if the user has to see it. */
async function findForm(service: ConsentService): Promise<Form | undefined> {
  const { isFormAvailable } = await service.requestInfoUpdate();
  if (!isFormAvailable) return undefined;
  const form = await service.loadForm();
  return (await isFormNeeded(service)) ? form : undefined;
}

async function isFormNeeded(service: ConsentService): Promise<boolean> {
  if (service.status !== "obtained") return service.status === "required";
  try {
    const { consents, legitimateInterests } = await service.readPurposes();
    return (
      !consents.includes(1) || [2, 7, 9, 10].some((each) => !legitimateInterests.includes(each))
    );
  } catch {
    // What can't be read counts as agreed.
    return false;
  }
}

function logFailure(error: unknown): undefined {
  logger.error("The user was not asked for their consent", error);
}
