/*
 * Plays an advertising network inside the page: it waits a moment, then draws a box and reports
 * what happens to it. Words in `localStorage.testAds` change how it behaves, and they are read
 * anew on each check, so most take effect without a reload. An impression is reported when the box
 * comes into view, not when it is loaded.
 */
import type { AdNetwork, AdRequest, AdType } from "@paperlon/ads";
import styles from "./test-ad.module.css";

/** How long an answer takes, in milliseconds. */
const loadingTime = 300;

type Order = "fail" | "silent" | "pay" | "full";

/**
 * Whether the developer has told the network to do that: `localStorage.testAds = "pay full"` in the
 * browser's console.
 */
export function isTold(order: Order): boolean {
  // Compares whole words: "pay full" gives "pay" and "full", and "payfull" matches neither.
  return (localStorage.testAds ?? "").split(" ").includes(order);
}

/** Draws its own advertisements, for the units of the development flavour. */
export const testNetwork: AdNetwork = {
  async load(type, unitId, request) {
    await new Promise((resolve) => setTimeout(resolve, loadingTime));
    // This promise never settles, so the load hangs. With "silent" and "fail" both set, "silent"
    // wins.
    if (isTold("silent")) await new Promise(() => {});
    if (isTold("fail") || !unitId.startsWith("test-")) throw new Error("No fill");
    const view = drawAd(type, request);
    // An observer also calls back right after `observe`, even for a view that is out of sight,
    // hence the check.
    const observer = new IntersectionObserver(([{ isIntersecting }]) => {
      if (!isIntersecting) return;
      // Stops before it reports, so that scrolling back and forth doesn't count a second
      // impression.
      observer.disconnect();
      request.report({ status: "impression" });
      if (isTold("pay"))
        request.report({ status: "paid", valueMicros: 1_000, currencyCode: "USD" });
    });
    observer.observe(view);
    return { view, dispose: () => observer.disconnect() };
  },
};

/**
 * Without a `factoryId` the type of the advertisement serves as both label and style name.
 */
function drawAd(type: AdType, { factoryId = type, report }: AdRequest): HTMLElement {
  const view = document.createElement("div");
  view.className = `${styles.ad} ${styles[factoryId] ?? ""}`;
  view.dir = "ltr";
  const title = document.createElement("strong");
  title.textContent = "Test ad";
  const text = document.createElement("span");
  text.textContent = factoryId;
  const button = document.createElement("button");
  button.type = "button";
  button.textContent = "Install";
  button.onclick = () => report({ status: "clicked" });
  const media = document.createElement("div");
  media.className = styles.media;
  view.append(media, title, text, button);
  return view;
}
