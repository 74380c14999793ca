export interface ServiceRequest {
  service: string;
  call: string;
  details: unknown[];
}

const longest = 1000;

/** What services that this phone doesn't have were last asked, newest last. */
export const requests: ServiceRequest[] = [];

export function record(service: string, call: string, ...details: unknown[]): void {
  requests.push({ service, call, details });
  if (requests.length > longest) requests.shift();
}
