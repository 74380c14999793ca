import { enter, setTaskScript } from "@paperlon/platform";
import { StrictMode } from "react";
import { createRoot } from "react-dom/client";
import { logger } from "./logger.ts";
import { MyApp } from "./my-app.tsx";
import { appRouter } from "./navigation/app-router.ts";
import { AppConfig } from "./start/app-config.ts";
import { showFailurePage } from "./start/failure-page.ts";
import "./theme/tokens.css";
import "./theme/screen.css";

setTaskScript(
  () =>
    new Worker(new URL("./tasks.worker.ts", import.meta.url), {
      type: "module",
      name: "paperlon-tasks",
    }),
);

/** Starts the application: its services first, then its views. */
export async function run(): Promise<void> {
  addEventListener("error", ({ error }) => logger.error("Uncaught error", error));
  addEventListener("unhandledrejection", ({ reason }) => logger.error("Uncaught error", reason));

  await enter();
  await AppConfig.init();
  appRouter.start();
  // An error while a view is drawn takes all views away.
  createRoot(document.getElementById("root")!, { onUncaughtError: showFailurePage }).render(
    <StrictMode>
      <MyApp />
    </StrictMode>,
  );
}
