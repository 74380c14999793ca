import { findLocale, type LocaleName } from "./locales.ts";

export interface Language {
  /** Names its messages. */
  readonly locale: LocaleName;
  readonly languageCode: string;
  readonly countryCode: string;
  /** What those call it who speak it. */
  readonly nativeName: string;
  /** What tells it from others, or what the rest of the world calls it. */
  readonly caption: string;
}

/** The languages on offer, in the order of their list. */
export const Languages = {
  french: define("fr", "FR", "Français", "French"),
  brazilianPortuguese: define("pt_BR", "BR", "Português", "Brasil"),
  spanish: define("es", "ES", "Español", "Spanish"),
  english: define("en", "EN", "English", "English"),
  hindi: define("hi", "IN", "हिन्दी", "Hindi"),
  indonesian: define("id", "ID", "Bahasa Indonesia", "Indonesian"),
  korean: define("ko", "KR", "한국어", "Korean"),
  japanese: define("ja", "JP", "日本語", "Japanese"),
  german: define("de", "DE", "Deutsch", "German"),
  portuguese: define("pt", "PT", "Português", "Portugal"),
  arabic: define("ar", "SA", "العربية", "Arabic"),
  bengal: define("bn", "BD", "বাংলা", "Bengali"),
  russian: define("ru", "RU", "Русский", "Russian"),
  turkish: define("tr", "TR", "Türkçe", "Turkish"),
  chineseSimplified: define("zh_Hans", "CN", "简体中文", "Chinese Simplified"),
  chineseTraditional: define("zh", "TW", "中文 (繁體)", "Chinese Traditional"),
};

/** The first of the device's languages that is on offer, if one is. */
export function findDeviceLanguage(): Language | undefined {
  const locale = findLocale(navigator.languages);
  return Object.values(Languages).find((language) => language.locale === locale);
}

function define(
  locale: LocaleName,
  countryCode: string,
  nativeName: string,
  caption: string,
): Language {
  return { locale, languageCode: locale.slice(0, 2), countryCode, nativeName, caption };
}
