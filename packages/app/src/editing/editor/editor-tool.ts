import type { PageGeometry } from "@paperlon/viewer";
import type { ComponentType } from "react";
import type { IconName } from "../../elements/icons/shapes.tsx";
import type { AppLocalizations } from "../../l10n/app-localizations.ts";
import type { Editor } from "./editor.ts";

/** What the editor's bar offers. */
export interface EditorItem {
  readonly label: (tr: AppLocalizations) => string;
  readonly icon: IconName;
}

export interface EditorTool extends EditorItem {
  /** What a tap on it does. */
  readonly start: (editor: Editor) => unknown;
  /** For a tool that stays chosen until another one is: what is set above the tools meanwhile. */
  readonly Panel?: ComponentType<{ editor: Editor }>;
  /**
   * For one that takes what hands do on the pages: what lies over each of them while it is chosen. Its
   * panel has the bar for itself then, and two fingers zoom.
   */
  readonly PageLayer?: ComponentType<PageLayerProps>;
}

export interface PageLayerProps {
  readonly editor: Editor;
  readonly geometry: PageGeometry;
}

export interface ToolGroup extends EditorItem {
  readonly tools: readonly EditorTool[];
}
