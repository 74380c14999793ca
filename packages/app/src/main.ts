import { showFailurePage } from "./start/failure-page.ts";

// All else is loaded from here, so that even a part that doesn't load ends in a page that says so.
try {
  const { run } = await import("./start/run.tsx");
  await run();
} catch (error) {
  showFailurePage(error);
}
