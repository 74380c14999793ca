import { useEffect } from "react";
import { showErrorDialog } from "./elements/error-dialog.tsx";
import { Wait } from "./elements/wait.tsx";
import { ShellScreen } from "./home/shell-screen.tsx";
import { explainFailure } from "./l10n/failures.ts";
import { logger } from "./logger.ts";
import { appRouter, type PageContent } from "./navigation/app-router.ts";
import { useRoute } from "./navigation/route-context.ts";
import type { Screens } from "./navigation/routes.ts";
import type { GreetingRoute } from "./start/greeting-screens.ts";
import { SplashScreen } from "./start/splash-screen.tsx";
import { ValueCubit } from "./state/value-cubit.ts";

const firstScreens = { SplashRoute: SplashScreen, ShellRoute: ShellScreen };

/** The screens that are there: at first those that lead to the first list. */
export const screens = new ValueCubit<Partial<Screens>>(firstScreens);

/** Loads the others as soon as the browser has nothing else to do, so that no tap waits for them. */
export function loadScreensSoon(): void {
  const load = () => {
    loadLateScreens().catch((error) => logger.error("The screens were not loaded", error));
  };
  // Some browsers don't tell.
  if ("requestIdleCallback" in globalThis) requestIdleCallback(load);
  else setTimeout(load);
}

/** After a failure the next call tries again. */
async function loadLateScreens(): Promise<void> {
  const { lateScreens } = await import("./late-screens.ts");
  const others: Omit<Screens, keyof typeof firstScreens | GreetingRoute> = lateScreens;
  screens.update({ ...screens.state, ...others });
}

/** Few people come to these a second time. */
async function loadGreetingScreens(): Promise<void> {
  const { greetingScreens } = await import("./start/greeting-screens.ts");
  screens.update({ ...screens.state, ...greetingScreens });
}

/** Stands on a page until its screen is loaded, and closes it where that fails. */
export function LateScreen() {
  const { route } = useRoute();
  useEffect(() => {
    const { name } = route.content as PageContent;
    const isGreeting = name === "LanguageRoute" || name === "OnBoardingRoute";
    const loading = isGreeting ? loadGreetingScreens() : loadLateScreens();
    loading.catch((error) => {
      logger.error("A screen was not loaded", error);
      if (!appRouter.isOpen(route)) return;
      appRouter.goHome();
      void sayThatAllEnded();
    });
  }, [route]);
  return <Wait />;
}

async function sayThatAllEnded(): Promise<void> {
  const { title, text } = explainFailure("unreachable");
  await showErrorDialog(title, text);
  const asking = appRouter.top;
  const answer = await fetch("/", { cache: "no-store" }).catch(() => undefined);
  // Who has gone on by now, as to a document, is not thrown out of it.
  if (!answer?.ok || appRouter.top !== asking) return;
  // A history that still moves would stop the page from loading.
  await appRouter.rest();
  // What runs again may be another version, whose screens don't fit this page.
  location.reload();
}
