/** What a network knows one place for advertisements by. */
export interface AdUnit {
  readonly id: string;
  /** Another id, or none. */
  readonly id2: string;
  /** On how many loads of a hundred the second id is tried first. */
  readonly id2RequestPercentage: number;
}

/** The ids to try, one after the other. */
export function drawIds({ id, id2, id2RequestPercentage }: AdUnit): string[] {
  return (randomByPercent(id2RequestPercentage) ? [id2, id] : [id]).filter((each) => each !== "");
}

/** True in so many cases of a hundred. */
function randomByPercent(percent: number): boolean {
  return percent > Math.random() * 100;
}
