import { createElement } from "react";
import { BottomSheet } from "../../src/elements/bottom-sheet.tsx";
import { DialogWidget } from "../../src/elements/dialog-widget.tsx";
import { LoadingOverlay } from "../../src/elements/loading-overlay.tsx";
import { appRouter } from "../../src/navigation/app-router.ts";
import "../../src/main.ts";

const parts = { appRouter, BottomSheet, createElement, DialogWidget, LoadingOverlay };

declare global {
  /** What a test calls in the page. */
  var stage: typeof parts;
}

globalThis.stage = parts;
