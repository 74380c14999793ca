import { NoKeyError } from "@paperlon/platform";
import { F } from "../flavor.ts";

/** Says what is wrong where the application can't be shown. It needs nothing that could fail too. */
export function showFailurePage(error: unknown): void {
  const page = make(
    "main",
    "display: grid; gap: 16px; max-width: 360px; margin: auto; padding: 15vh 24px 24px; color: #404040; font: 16px/1.4 system-ui; text-align: center; overflow-wrap: anywhere",
  );
  const icon = make("img", "justify-self: center; width: 72px; border-radius: 24%");
  Object.assign(icon, { src: "/icon.svg", alt: "" });
  const title = make("h1", "margin: 0; color: #252525; font-size: 20px; font-weight: 600");
  const reason = make("p", "margin: 0; text-wrap: balance");
  page.append(icon, title, reason);
  document.body.replaceChildren(page);

  if (error instanceof NoKeyError) {
    title.textContent = `This browser has no key to ${F.title}`;
    reason.textContent =
      "Please open the full address that “npm start” shows. It ends with the key.";
    return;
  }
  title.textContent = `${F.title} ran into a problem`;
  reason.textContent = error instanceof Error ? error.message : String(error);
  const again = make(
    "button",
    "padding: 14px; border: 0; border-radius: 12px; background: #ef2e1d; color: #fff; font: inherit; font-weight: 600; cursor: pointer",
  );
  again.textContent = "Try again";
  again.onclick = () => location.reload();
  page.append(again);
  // A browser that is opened again shows its pages as it has kept them, also when nobody serves them.
  fetch("/icon.svg", { cache: "no-store" }).catch(() => {
    reason.textContent = `${F.title} is no longer running. Please start it again.`;
  });
}

function make<Name extends keyof HTMLElementTagNameMap>(name: Name, style: string) {
  const element = document.createElement(name);
  element.style.cssText = style;
  return element;
}
