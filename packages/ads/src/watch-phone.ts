import type { MyAds } from "./my-ads.ts";

/** Has the advertisements follow whether there is a connection, and whether somebody looks. */
export function watchPhone(ads: MyAds): void {
  const look = () => {
    ads.hasInternet = navigator.onLine;
    ads.isInForeground = !document.hidden;
  };
  look();
  addEventListener("online", look);
  addEventListener("offline", look);
  document.addEventListener("visibilitychange", look);
}
