import type { AdPage } from "./ad-page.ts";
import styles from "./full-screen-page.module.css";

export interface PageTexts {
  /** Stands there until the advertisement comes. */
  readonly loading: string;
  /** What a screen reader calls the cross. */
  readonly close: string;
}

const cross = `<svg viewBox="0 0 15 15" width="15" height="15" aria-hidden="true">
  <path d="M2 2L13 13M13 2L2 13" stroke="currentColor" stroke-width="2" stroke-linecap="round" />
</svg>`;

/** Opens a page for an advertisement. What else closes dialogs, such as the Escape key, closes it too. */
export function openFullScreenPage(texts: PageTexts): AdPage {
  const dialog = document.createElement("dialog");
  dialog.className = styles.page;
  dialog.ariaLabel = texts.loading;
  // Open sheets of the application leave its taps and its focus alone.
  dialog.dataset.reactAriaTopLayer = "true";
  const content = append(dialog, "div", styles.loading);
  append(content, "div", styles.waiting);
  append(content, "p").textContent = texts.loading;
  const corner = append(dialog, "div", styles.corner);

  const closed = new Promise<void>((resolve) => {
    dialog.addEventListener("close", () => {
      dialog.remove();
      resolve();
    });
  });
  document.body.append(dialog);
  dialog.showModal();
  return {
    closed,
    show(view) {
      content.className = styles.advertisement;
      content.replaceChildren(view);
    },
    countDown(seconds) {
      if (seconds > 0) {
        corner.replaceChildren(String(seconds));
        return;
      }
      const button = document.createElement("button");
      button.type = "button";
      button.ariaLabel = texts.close;
      button.innerHTML = cross;
      button.onclick = () => dialog.close();
      corner.replaceChildren(button);
    },
    close: () => dialog.close(),
  };
}

function append(parent: HTMLElement, name: string, className = ""): HTMLElement {
  const element = document.createElement(name);
  element.className = className;
  parent.append(element);
  return element;
}
