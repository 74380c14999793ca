import { registry } from "../state/holders.ts";
import { useStateOf } from "../state/use-state-of.ts";
import { ValueCubit } from "../state/value-cubit.ts";
import { type AppLocalizations, createLocalizations } from "./app-localizations.ts";
import { type LocaleName, locales } from "./locales.ts";

/** The messages in the language of the user. */
export class LocalizationsCubit extends ValueCubit<AppLocalizations> {
  constructor() {
    super(createLocalizations("en"));
  }

  async load(name: LocaleName): Promise<void> {
    const localizations = createLocalizations(name, await locales[name]());
    document.documentElement.lang = localizations.languageTag;
    document.documentElement.dir = localizations.isRightToLeft ? "rtl" : "ltr";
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
