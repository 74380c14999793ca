import { type ComponentType, createContext } from "react";
import type { AppEvent } from "../analytics/app-event.ts";
import type { IconName } from "../elements/icons/shapes.tsx";
import type { AppLocalizations } from "../l10n/app-localizations.ts";
import type { FileModel } from "./store/file-model.ts";

/** Something that can be done with documents, as it is offered to the user. */
export interface Tool {
  readonly label: (tr: AppLocalizations) => string;
  /** How it looks among all tools. */
  readonly picture: ComponentType;
  /** What a tap there is counted as, if it is. */
  readonly event?: string;
  /** No advertisement comes before it. */
  readonly startsAtOnce?: boolean;
  /** How the sheets of documents offer it, unless it begins without one. */
  readonly sheet?: ToolInSheet;
  /** Begins, with a document or by letting the user pick what it needs. */
  readonly open: (document?: FileModel) => void;
}

export interface ToolInSheet {
  readonly icon: IconName;
  /** Where it stands: with what makes or changes documents, or pictures of them. */
  readonly row: "documents" | "pictures";
  /** What a tap is counted as. */
  readonly event: string;
  readonly isFor: (document: FileModel) => boolean;
}

/** Something that the user sets, or that concerns the whole application. */
export interface Setting {
  readonly label: (tr: AppLocalizations) => string;
  readonly icon: IconName;
  /** What a tap is counted as. */
  readonly event: AppEvent;
  readonly open: () => void;
}

export interface AssistantButtonProps {
  /** Gives the document that is open, or nothing when the user stays there. Without it one is picked. */
  getDocument?: (() => Promise<FileModel | undefined>) | undefined;
}

/** What the application does beside showing documents, each group in the order of the More page. */
export interface Offers {
  readonly assistant: readonly Tool[];
  /** Floats over lists and documents, and offers the assistant there. */
  readonly AssistantButton: ComponentType<AssistantButtonProps>;
  readonly tools: readonly Tool[];
  readonly settings: readonly Setting[];
}

/** Whoever offers them needs to know none of them. */
export const OffersContext = createContext<Offers>({
  assistant: [],
  AssistantButton: () => null,
  tools: [],
  settings: [],
});
