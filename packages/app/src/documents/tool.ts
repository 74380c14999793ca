import { type ComponentType, createContext } from "react";
import type { IconName } from "../elements/icons/shapes.tsx";
import type { AppLocalizations } from "../l10n/app-localizations.ts";
import type { FileModel } from "./store/file-model.ts";

/** Something that can be done to documents, as it is offered to the user. */
export interface Tool {
  readonly label: (tr: AppLocalizations) => string;
  /** How it looks among all tools, and in a document's sheet. */
  readonly picture: ComponentType;
  readonly icon: IconName;
  /** Where it stands in the sheet: with what makes or changes documents, or pictures of them. */
  readonly row: "documents" | "pictures";
  /** What a tap there is counted as. */
  readonly events: { readonly more: string; readonly sheet: string };
  /** Whether a document's sheet offers it. */
  readonly isFor: (document: FileModel) => boolean;
  /** Begins, with a document or by letting the user pick some. */
  readonly open: (document?: FileModel) => void;
}

/** The application's tools. Whoever offers them needs to know none of them. */
export const ToolsContext = createContext<readonly Tool[]>([]);
