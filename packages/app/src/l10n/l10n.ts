import { registry } from "../state/holders.ts";
import { useStateOf } from "../state/use-state-of.ts";
import { ValueCubit } from "../state/value-cubit.ts";
import { type AppLocalizations, createLocalizations } from "./app-localizations.ts";
import { type LocaleName, locales } from "./locales.ts";

/** The messages in the language of the user. */
export class LocalizationsCubit extends ValueCubit<AppLocalizations> {
  #wanted: LocaleName = "en";

  constructor() {
    super(createLocalizations("en"));
  }

  /** Of several, the one that was asked for last holds, in whatever order they arrive. */
  async load(name: LocaleName): Promise<void> {
    this.#wanted = name;
    const translation = await locales[name]();
    if (name !== this.#wanted) return;
    const localizations = createLocalizations(name, translation);
    const { languageTag } = localizations;
    document.documentElement.lang = languageTag;
    document.documentElement.dir = localizations.isRightToLeft ? "rtl" : "ltr";
    // What the system shows of the installed application speaks it too.
    document
      .querySelector("link[rel=manifest]")
      ?.setAttribute("href", `/${languageTag}.webmanifest`);
    this.update(localizations);
  }
}

export const L10n = {
  /** The messages for code outside a view. A view takes them from `useL10n`. */
  get tr(): AppLocalizations {
    return registry.get(LocalizationsCubit).state;
  },
};

export function useL10n(): AppLocalizations {
  return useStateOf(registry.get(LocalizationsCubit));
}
