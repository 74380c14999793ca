/*
 * Keeps the greeting screens in a module of their own, which screens.tsx imports when one is
 * needed.
 */
import { LanguageScreen } from "./language/language-screen.tsx";
import { OnBoardingScreen } from "./onboarding/onboarding-screen.tsx";

/** What greets a new user. */
export const greetingScreens = { LanguageRoute: LanguageScreen, OnBoardingRoute: OnBoardingScreen };

export type GreetingRoute = keyof typeof greetingScreens;
