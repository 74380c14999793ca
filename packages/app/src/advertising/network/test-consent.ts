/*
 * Stands in for a consent service with a plain dialog and keeps the answer in `localStorage`. The
 * stored answer drives `status`, which decides whether the form is needed next time.
 */
import type { ConsentService } from "../consent-util.ts";
import styles from "./test-consent.module.css";

/** Asks once in each browser. */
export const testConsent: ConsentService = {
  requestInfoUpdate: async () => ({ isFormAvailable: true }),
  loadForm: async () => showForm,
  get status() {
    // Either answer ends the asking, "Refuse" as much as "Agree".
    return localStorage.testConsent ? "notRequired" : "required";
  },
  // Read only for the status "obtained", which this service never gives.
  readPurposes: async () => ({ consents: [], legitimateInterests: [] }),
};

function showForm(): Promise<void> {
  const dialog = document.createElement("dialog");
  dialog.className = styles.form;
  const text = document.createElement("p");
  text.textContent = "Test consent: may test ads use your data?";
  dialog.append(text, ...["Refuse", "Agree"].map(makeButton));
  document.body.append(dialog);
  dialog.showModal();
  return new Promise((resolve) => {
    dialog.addEventListener("close", () => {
      // A dialog closed without a button, as with the Escape key, counts as refused.
      localStorage.testConsent = dialog.returnValue || "Refuse";
      dialog.remove();
      resolve();
    });
  });

  function makeButton(answer: string): HTMLButtonElement {
    const button = document.createElement("button");
    button.type = "button";
    button.textContent = answer;
    button.onclick = () => dialog.close(answer);
    return button;
  }
}
