export interface RecordedCall {
  service: string;
  call: string;
  details: unknown[];
}

const longest = 1000;

/** What services that this phone doesn't have were last asked, newest last. */
export const recordedCalls: RecordedCall[] = [];

export function record(service: string, call: string, ...details: unknown[]): void {
  recordedCalls.push({ service, call, details });
  if (recordedCalls.length > longest) recordedCalls.shift();
}
