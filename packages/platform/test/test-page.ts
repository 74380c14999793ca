import type { Page } from "playwright-core";
import { type ServedPage, servePage } from "../../../tools/testing/serve-page.ts";

export interface TestPage extends ServedPage {
  /** A tab that has not been anywhere yet. */
  readonly page: Page;
}

/** Serves the page that shows the platform to tests. */
export async function startTestPage(): Promise<TestPage> {
  const served = await servePage(new URL("page", import.meta.url));
  const context = await served.browser.newContext();
  return { ...served, page: await context.newPage() };
}
