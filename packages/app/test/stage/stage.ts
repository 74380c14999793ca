/*
 * Starts the application by importing its main module and puts the parts that tests need on the
 * global `stage`. Tests reach them from page.evaluate, where modules of the test process can't be
 * used. `parts` is also the source of the global's type, so a part added there is known to the
 * tests at once.
 */
import { appStore, recordedCalls } from "@paperlon/platform";
import { createElement, type ReactNode, useState } from "react";
import { AIService } from "../../src/assistant/service/ai-service.ts";
import { readHtml } from "../../src/assistant/service/read-html.ts";
import { FileUtils } from "../../src/documents/actions/file-utils.ts";
import { FileModel } from "../../src/documents/store/file-model.ts";
import { ColorsTab } from "../../src/editing/colors/colors-tab.tsx";
import { showColorPicker } from "../../src/editing/colors/show-color-picker.tsx";
import { chooseSignature } from "../../src/editing/signatures/choose-signature.ts";
import { BottomSheet } from "../../src/elements/bottom-sheet.tsx";
import { DialogWidget } from "../../src/elements/dialog-widget.tsx";
import { LoadingOverlay } from "../../src/elements/loading-overlay.tsx";
import { appRouter } from "../../src/navigation/app-router.ts";
import { useBackGuard } from "../../src/navigation/route-context.ts";
import { SharedPreferencesManager } from "../../src/preferences/shared-preferences-manager.ts";
import { handleTapActionOnNotification } from "../../src/start/notification-tap.ts";
import { initUpgrader } from "../../src/start/update/init-upgrader.ts";
import "../../src/main.ts";

/** A part of a page that takes back for itself, once. */
function Guard({ onBack, children }: { onBack: () => void; children?: ReactNode }) {
  const [isWaiting, setWaiting] = useState(true);
  // The state is cleared before onBack runs. With the next render useBackGuard gets undefined, so
  // a second step back is no longer caught here and goes its usual way.
  const take = () => {
    setWaiting(false);
    onBack();
  };
  useBackGuard(isWaiting ? take : undefined);
  return children;
}

// Tests tap the next thing as soon as it is there, as no hand can.
appRouter.taps.reactionTime = 0;

const parts = {
  AIService,
  appRouter,
  appStore,
  BottomSheet,
  chooseSignature,
  ColorsTab,
  createElement,
  DialogWidget,
  FileModel,
  FileUtils,
  Guard,
  handleTapActionOnNotification,
  initUpgrader,
  LoadingOverlay,
  readHtml,
  recordedCalls,
  SharedPreferencesManager,
  showColorPicker,
};

declare global {
  /** What a test calls in the page. */
  var stage: typeof parts;
}

globalThis.stage = parts;
