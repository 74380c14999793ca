/** About one frame, in milliseconds. A hidden page has no frames but goes on working. */
const frame = 16;

const waiting = new Set<() => void>();
let isScheduled = false;

/** Calls the function once within a frame, however often it is asked for until then. */
export function publishSoon(publish: () => void): void {
  waiting.add(publish);
  if (!isScheduled) setTimeout(publishAll, frame);
  isScheduled = true;
}

function publishAll(): void {
  isScheduled = false;
  // What one of them asks for comes in the same round.
  for (const publish of waiting) {
    waiting.delete(publish);
    publish();
  }
}
