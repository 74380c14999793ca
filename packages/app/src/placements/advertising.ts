import type { ComponentType } from "react";
import { ValueCubit } from "../state/value-cubit.ts";

/** Between which steps an advertisement may cover the screen. */
export type Placement =
  /** Before the first screen, wherever the user comes from. */
  | "splash"
  | "interSplashFromUninstall"
  /** Before a new user goes on from the languages. It is seen there, and covers nothing. */
  | "nativeLanguage"
  /** Between two pages of the introduction, and after it. */
  | "nativeIntro2"
  | "interIntro"
  /** Before a listed document opens. */
  | "interViewFile"
  /** On the way back from a PDF or a tool. */
  | "interBack"
  /** On the way back from another file. */
  | "interBackFile"
  | "interTab"
  | "interTabMores"
  /** Before the user leaves the result of a tool. */
  | "interSuccessfully"
  | "interTranslate"
  | "interSummary"
  | "interUninstall";

/** Where one may stand in a page. */
export type AdPlace =
  | "bannerAll"
  | "bannerViewFile"
  | "bannerAssistant"
  | "nativeExit"
  | "nativeTabMores"
  | "nativeUninstall"
  | "nativeLanguageSetting"
  | "nativeSuccessfully"
  | "nativePdfToolList"
  | GreetingPlace;

/** Where one may stand while the application greets a new user. */
export type GreetingPlace =
  "nativeLanguage" | "nativeLanguageSelect" | "nativeIntro1" | "nativeIntro2" | "nativeIntro3";

export interface PlacementEvents {
  readonly onShowed?: () => void;
  readonly onClick?: () => void;
}

/** What a flavour with an advertising network has. */
export interface Advertising {
  readonly View: ComponentType<{ place: AdPlace }>;
  show(placement: Placement, events?: PlacementEvents): Promise<void>;
  /** What back does on the lists, unless it leaves the application at once. */
  readonly askBeforeExit: (() => Promise<void>) | undefined;
  prepare(place: "bannerAll" | "bannerViewFile"): void;
  skipNextGreeting(): void;
  /** Has another one greet whoever returns by a notification. */
  greetAfterNotification(): void;
}

/** Nothing in every other flavour, and until it is loaded. */
export const advertising = new ValueCubit<Advertising | undefined>(undefined);
