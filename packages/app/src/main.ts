import { installation } from "@paperlon/platform";
import { showFailurePage } from "./start/failure-page.ts";

installation.expect();

// All else is loaded from here, so that even a part that doesn't load ends in a page that says so.
try {
  // In steps, since all at once would hold up the page.
  const drawing = import("react-dom/client");
  // The first question about languages takes the browser long. Now it has nothing else to do.
  Intl.DateTimeFormat.supportedLocalesOf("en");
  await drawing;
  const { run } = await import("./run.tsx");
  await run();
} catch (error) {
  showFailurePage(error);
}
