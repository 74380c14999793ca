/** What a worker can do. A task gets one value, and all that travels is plain data. */
export type Tasks<T> = {
  // biome-ignore lint/suspicious/noExplicitAny: a task may take whatever it likes.
  readonly [Name in keyof T]: (argument: any, context: TaskContext<any>) => unknown;
};

/** What a running task can ask for besides its value. */
export interface TaskContext<Progress = never> {
  /** Tells the caller how far the task is. */
  report(progress: Progress): void;
  /** Hands these over with the result, so that nobody has to copy them. */
  transfer(...data: Transferable[]): void;
}

export type Argument<T extends Tasks<T>, Name extends keyof T> = Parameters<T[Name]>[0];
export type Result<T extends Tasks<T>, Name extends keyof T> = Awaited<ReturnType<T[Name]>>;
export type Progress<T extends Tasks<T>, Name extends keyof T> =
  Parameters<T[Name]> extends [unknown, TaskContext<infer P>] ? P : never;

export interface TaskCall {
  readonly id: number;
  readonly name: PropertyKey;
  readonly argument: unknown;
}

/** An error as it travels: its class would be lost on the way. */
export interface Failure {
  readonly name: string;
  readonly message: string;
  readonly code: string | undefined;
}

export type WorkerMessage =
  /** The worker is ready. The lock is free again when it has died, however it did. */
  | { readonly lifeLock: string }
  /** The worker can't go on, or not even begin. */
  | { readonly lastWords: string }
  | { readonly id: number; readonly progress: unknown }
  | { readonly id: number; readonly result: unknown }
  | { readonly id: number; readonly failure: Failure };
