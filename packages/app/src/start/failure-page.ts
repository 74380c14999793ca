import { F } from "../flavor.ts";

/** Says what is wrong where the application can't be shown. It needs nothing that could fail too. */
export function showFailurePage(error: unknown): void {
  const title = document.createElement("h1");
  title.textContent = `${F.title} ran into a problem`;
  const reason = document.createElement("p");
  reason.textContent = error instanceof Error ? error.message : String(error);
  const again = document.createElement("button");
  again.textContent = "Try again";
  again.onclick = () => location.reload();
  // A browser that is opened again shows its pages as it has kept them, also when nobody serves them.
  fetch("/icon.svg", { cache: "no-store" }).catch(() => {
    reason.textContent = `${F.title} is no longer running. Please start it again.`;
  });

  const page = document.createElement("main");
  page.style.cssText =
    "display: grid; gap: 16px; padding: 48px 24px; font-family: system-ui; overflow-wrap: anywhere";
  page.append(title, reason, again);
  document.body.replaceChildren(page);
}
