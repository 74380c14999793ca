export type AdType = "appOpen" | "banner" | "interstitial" | "native";

export type AdStatus =
  | "init"
  | "loading"
  | "loaded"
  | "loadFailed"
  | "shown"
  | "showFailed"
  | "impression"
  | "clicked"
  | "opened"
  | "closed"
  | "dismiss"
  | "paid";

/** What becomes of an advertisement. */
export interface AdEvent {
  readonly status: AdStatus;
  readonly error?: unknown;
  /** What it has paid, in millionths of the currency. */
  readonly valueMicros?: number;
  readonly currencyCode?: string;
}

export interface Ad {
  /** Whoever shows the advertisement puts this on the screen. */
  readonly view: HTMLElement;
  dispose(): void;
}

export interface AdRequest {
  /** How a native advertisement lays out its parts. */
  readonly factoryId?: string | undefined;
  /** Is to be told what becomes of the advertisement once it is loaded. */
  readonly report: (event: AdEvent) => void;
}

/** Where advertisements come from. */
export interface AdNetwork {
  /** Gives an advertisement for a unit, or fails. */
  load(type: AdType, unitId: string, request: AdRequest): Promise<Ad>;
}
