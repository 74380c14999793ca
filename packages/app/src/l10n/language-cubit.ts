import { commonSettings } from "@paperlon/platform";
import { SavedCubit } from "../state/saved-cubit.ts";
import { findDeviceLanguage, type Language, Languages } from "./languages.ts";

export interface LanguageState {
  readonly language: Language;
  /** It is the device's own, and not one chosen from the list. */
  readonly isSystem: boolean;
}

/** The language that the user has chosen, or else that of the device, whatever that is at each start. */
export class LanguageCubit extends SavedCubit<LanguageState> {
  constructor() {
    const initial = readDevice();
    super({
      name: "LanguageCubit",
      store: commonSettings,
      initial,
      toJson: ({ language: { languageCode, countryCode }, isSystem }) =>
        isSystem ? { languageCode: null, countryCode: null } : { languageCode, countryCode },
      fromJson: (json) => {
        const { languageCode, countryCode } = json as Partial<Language>;
        const language = Object.values(Languages).find(
          (one) => one.languageCode === languageCode && one.countryCode === countryCode,
        );
        return language ? { language, isSystem: false } : initial;
      },
    });
  }
}

function readDevice(): LanguageState {
  const language = findDeviceLanguage();
  return { language: language ?? Languages.english, isSystem: language !== undefined };
}
