/*
 * Describes the tools that lock and unlock a PDF, and draws their padlocks. Opened with a
 * document, they ask for its password at once; without one, they push the screen where a PDF is
 * picked.
 */
import type { ReactNode } from "react";
import { isPdf } from "../../documents/store/file-system-type.ts";
import type { Tool } from "../../documents/tool.ts";
import { Picture } from "../../elements/icons/picture.tsx";
import { appRouter } from "../../navigation/app-router.ts";
import { lockPdf, unlockPdf } from "./change-protection.ts";

export const lockPdfTool: Tool = {
  label: (tr) => tr.lockPDF,
  picture: () => <Padlock shackle={<path d="M15.5 20v-4.5a5.5 5.5 0 0 1 11 0V20" />} />,
  event: "user_click_lock_pdf",
  sheet: {
    icon: "lock",
    row: "documents",
    event: "user_click_lock",
    // Unlocking is offered for locked documents and locking for the others, so no document gets
    // both entries.
    isFor: (document) => isPdf(document) && !document.isLock,
  },
  open: (document) => (document ? lockPdf(document) : appRouter.push("LockPdfRoute")),
};

export const unlockPdfTool: Tool = {
  label: (tr) => tr.unlockPDF,
  // The right end of the shackle stops at about 26.2 12.2 instead of coming down to the body, so
  // the padlock looks open.
  picture: () => <Padlock shackle={<path d="M15.5 20v-6a5.5 5.5 0 0 1 10.7-1.8" />} />,
  event: "user_click_unlock_pdf",
  sheet: {
    icon: "unlock",
    row: "documents",
    event: "user_click_unLock",
    isFor: ({ isLock }) => isLock,
  },
  open: (document) => (document ? unlockPdf(document) : appRouter.push("UnlockPdfRoute")),
};

/**
 * The shackle comes before the body, which starts at 19 and covers the ends that reach down to 20.
 */
function Padlock({ shackle }: { shackle: ReactNode }) {
  return (
    <Picture width={42} height={42}>
      <rect width="42" height="42" rx="12" fill="var(--brand-light)" />
      <g stroke="var(--brand-soft)" strokeWidth="3" strokeLinecap="round">
        {shackle}
      </g>
      <rect x="11.5" y="19" width="19" height="14" rx="3.5" fill="var(--brand)" />
      <path stroke="#fff" strokeWidth="2.4" strokeLinecap="round" d="M21 24.5v3" />
    </Picture>
  );
}
