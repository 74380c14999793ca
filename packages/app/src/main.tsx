/*
 * Has stray errors logged first, then waits for the configuration, starts the router and draws the
 * root view; a failure in these steps ends in the failure page.
 */
import { StrictMode } from "react";
import { createRoot } from "react-dom/client";
import { MyApp } from "./my-app.tsx";
import { appRouter } from "./navigation/app-router.ts";
import { AppConfig } from "./start/app-config.ts";
import { showFailurePage } from "./start/failure-page.ts";
import { logger } from "./start/logger.ts";
import "./theme/tokens.css";
import "./theme/screen.css";

addEventListener("error", ({ error }) => logger.error("Uncaught error", error));
addEventListener("unhandledrejection", ({ reason }) => logger.error("Uncaught rejection", reason));

try {
  await AppConfig.init();
  // Puts the first page on the stack synchronously, so the first render already finds one open.
  appRouter.start();
  // An error that a view throws while it is drawn takes the whole view away.
  createRoot(document.getElementById("root")!, { onUncaughtError: showFailurePage }).render(
    <StrictMode>
      <MyApp />
    </StrictMode>,
  );
} catch (error) {
  showFailurePage(error);
}
