import { installation, trackpad } from "@paperlon/platform";
import { showFailurePage } from "./start/failure-page.ts";

installation.expect();
trackpad.followPinches();

// All else is loaded from here, so that even a part that doesn't load ends in a page that says so.
start().catch(showFailurePage);

/**
 * In steps, since all at once would hold up the page. An `await` outside a function would have the build
 * cut the application into many small files.
 */
async function start(): Promise<void> {
  const drawing = import("react-dom/client");
  // The first question about languages takes the browser long. Now it has nothing else to do.
  Intl.DateTimeFormat.supportedLocalesOf("en");
  await drawing;
  const { run } = await import("./run.tsx");
  await run();
}
