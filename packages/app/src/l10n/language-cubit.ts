import { commonSettings } from "@paperlon/platform";
import { SavedCubit } from "../state/saved-cubit.ts";
import { findDeviceLanguage, type Language, Languages } from "./languages.ts";

export interface LanguageState {
  readonly language: Language;
  /** It is the device's own, and not one chosen from the list. */
  readonly isSystem: boolean;
}

/** The language that the user has chosen, or else that of the device. */
export class LanguageCubit extends SavedCubit<LanguageState> {
  constructor() {
    super({
      name: "LanguageCubit",
      store: commonSettings,
      initial: stateOf(findDeviceLanguage() ?? Languages.english),
      toJson: ({ language: { languageCode, countryCode } }) => ({ languageCode, countryCode }),
      fromJson: (json) => {
        const { languageCode, countryCode } = json as Partial<Language>;
        const language = Object.values(Languages).find(
          (one) => one.languageCode === languageCode && one.countryCode === countryCode,
        );
        return language && stateOf(language);
      },
    });
  }
}

function stateOf(language: Language): LanguageState {
  return { language, isSystem: language === findDeviceLanguage() };
}
