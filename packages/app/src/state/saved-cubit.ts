import { snapshots } from "@paperlon/platform";
import { logger } from "../logger.ts";
import { ValueCubit } from "./value-cubit.ts";

/** How a saved holder turns its value into JSON and back. */
export interface SnapshotForm<T> {
  /** The name that the value is kept under. */
  name: string;
  /** Where, if not with the states that belong to the served folder. */
  store?: typeof snapshots;
  initial: T;
  toJson: (value: T) => unknown;
  /** Throws, or gives nothing, when the JSON holds no such value. */
  fromJson: (json: unknown) => T | undefined;
}

/** A holder whose value outlives the run and follows the other tabs. */
export class SavedCubit<T> extends ValueCubit<T> {
  readonly #form: SnapshotForm<T>;
  readonly #stop: () => void;

  constructor(form: SnapshotForm<T>) {
    const { store = snapshots } = form;
    super(restore(form, store.get(form.name)) ?? form.initial);
    this.#form = form;
    this.#stop = store.onChange(form.name, (json) => {
      // Its own changes come back to it, perhaps with less than it knows.
      if (JSON.stringify(json) === JSON.stringify(form.toJson(this.state))) return;
      const value = restore(form, json);
      if (value !== undefined) super.update(value);
    });
  }

  override update(value: T): void {
    super.update(value);
    const { name, store = snapshots, toJson } = this.#form;
    // The value holds for this run even where it can't be kept.
    store.set(name, toJson(value)).catch((error) => logger.error("A value was not kept", error));
  }

  override close(): void {
    this.#stop();
    super.close();
  }
}

function restore<T>(form: SnapshotForm<T>, json: unknown): T | undefined {
  if (json === undefined) return undefined;
  try {
    return form.fromJson(json);
  } catch {
    return undefined;
  }
}
