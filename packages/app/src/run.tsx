import { crashReports, enter, setTaskScript } from "@paperlon/platform";
import { StrictMode } from "react";
import { createRoot } from "react-dom/client";
import { provideLibraryWords } from "./l10n/library-words.ts";
import { logger } from "./logger.ts";
import { MyApp } from "./my-app.tsx";
import { appRouter } from "./navigation/app-router.ts";
import { placements } from "./placements/placements.ts";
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
  addEventListener("error", ({ error }) => noteError(error));
  addEventListener("unhandledrejection", ({ reason }) => noteError(reason));

  await enter();
  // Written out, so that other flavours are built without any of it.
  if (import.meta.env.MODE === "dev") {
    placements.connect(import("./advertising/index.ts").then(({ prepare }) => prepare()));
  }
  await AppConfig.init();
  provideLibraryWords();
  appRouter.start();
  // An error while a view is drawn takes all views away.
  const onUncaughtError = (error: unknown) => {
    noteError(error);
    showFailurePage(error);
  };
  createRoot(document.getElementById("root")!, { onUncaughtError }).render(
    <StrictMode>
      <MyApp />
    </StrictMode>,
  );
}

function noteError(error: unknown): void {
  logger.error("Uncaught error", error);
  crashReports.recordError(error);
}
