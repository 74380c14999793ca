/** A page above everything, for one advertisement. Until that comes, it says that it is on its way. */
export interface AdPage {
  /** Completes when the page has closed, whoever did it. */
  readonly closed: Promise<void>;
  show(view: HTMLElement): void;
  /** Shows the seconds until the user may close the page, and then the cross to do so. */
  countDown(seconds: number): void;
  close(): void;
}
