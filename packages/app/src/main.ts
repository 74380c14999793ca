import { showFailurePage } from "./start/failure-page.ts";

// All else is loaded from here, so that even a part that doesn't load ends in a page that says so.
try {
  const loading = import("./start/run.tsx");
  // The first question about languages takes the browser long. Now it has nothing else to do.
  Intl.DateTimeFormat.supportedLocalesOf("en");
  await (await loading).run();
} catch (error) {
  showFailurePage(error);
}
