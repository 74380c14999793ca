import type { Translation } from "./app-localizations.ts";

export const localeNames = [
  "ar",
  "bn",
  "de",
  "en",
  "es",
  "fr",
  "hi",
  "id",
  "ja",
  "ko",
  "pt",
  "pt_BR",
  "ru",
  "tr",
  "zh",
  "zh_Hans",
] as const;

export type LocaleName = (typeof localeNames)[number];

/** Every locale by its name, loaded when it is needed. */
export const locales: Record<LocaleName, () => Promise<Partial<Translation>>> = {
  ar: async () => (await import("./locales/ar.ts")).ar,
  bn: async () => (await import("./locales/bn.ts")).bn,
  de: async () => (await import("./locales/de.ts")).de,
  en: async () => ({}),
  es: async () => (await import("./locales/es.ts")).es,
  fr: async () => (await import("./locales/fr.ts")).fr,
  hi: async () => (await import("./locales/hi.ts")).hi,
  id: async () => (await import("./locales/id.ts")).id,
  ja: async () => (await import("./locales/ja.ts")).ja,
  ko: async () => (await import("./locales/ko.ts")).ko,
  pt: async () => (await import("./locales/pt.ts")).pt,
  pt_BR: async () => ({ ...(await locales.pt()), ...(await import("./locales/pt-br.ts")).ptBr }),
  ru: async () => (await import("./locales/ru.ts")).ru,
  tr: async () => (await import("./locales/tr.ts")).tr,
  zh: async () => (await import("./locales/zh.ts")).zh,
  zh_Hans: async () => ({
    ...(await locales.zh()),
    ...(await import("./locales/zh-hans.ts")).zhHans,
  }),
};

/** What `Intl` and the page call a locale. */
export function toLanguageTag(localeName: string): string {
  // Chinese without a script is the traditional one here, and the simplified one elsewhere.
  return localeName === "zh" ? "zh-Hant" : localeName.replace("_", "-");
}

/** The first of the wanted languages that there are messages in, if there is one. */
export function findLocale(wanted: readonly string[]): LocaleName | undefined {
  for (const tag of wanted) {
    const name = toLocale(tag);
    if (name) return name;
  }
  return undefined;
}

function toLocale(tag: string): LocaleName | undefined {
  try {
    // Fills in what the tag leaves open: "zh-TW" is written in Hant, and "pt" is at home in Brazil.
    const { language, script, region } = new Intl.Locale(tag).maximize();
    if (language === "zh") return script === "Hans" ? "zh_Hans" : "zh";
    if (language === "pt") return region === "BR" ? "pt_BR" : "pt";
    return language in locales ? (language as LocaleName) : undefined;
  } catch {
    // Some browsers pass on what the system is set to, which may be "C".
    return undefined;
  }
}
