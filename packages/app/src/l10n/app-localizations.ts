import { en } from "./locales/en.ts";
import { toLanguageTag } from "./locales.ts";

type English = typeof en;

/** The texts of a message by count, each used where its form is the right one. */
export interface PluralForms {
  zero?: string;
  one?: string;
  two?: string;
  few?: string;
  many?: string;
  other: string;
}

/** What a locale's file holds: every message but the kinds of files, which are named alike. */
export type Translation = {
  [Key in Exclude<keyof English, "pdf" | "word" | "excel" | "ppt">]: English[Key] extends string
    ? string
    : PluralForms;
};

type Names<Text> = Text extends `${string}{${infer Name}}${infer Rest}`
  ? [Name, ...Names<Rest>]
  : [];
type Value<Name> = Name extends "count" | "first" | "last" ? number : string;
type Values<Names> = { [Index in keyof Names]: Value<Names[Index]> };
type Message<Text> = Text extends string
  ? Names<Text> extends []
    ? string
    : (...values: Values<Names<Text>>) => string
  : (count: number) => string;

/** The messages of one locale. Those with arguments are functions. */
export type AppLocalizations = { readonly [Key in keyof English]: Message<English[Key]> } & {
  /** Such as "pt_BR". */
  readonly localeName: string;
  /** The same for `Intl` and the page. */
  readonly languageTag: string;
  readonly isRightToLeft: boolean;
};

export function createLocalizations(
  localeName: string,
  translation: Partial<Translation> = {},
): AppLocalizations {
  const languageTag = toLanguageTag(localeName);
  const plurals = new Intl.PluralRules(languageTag);
  const messages = Object.entries(en).map(([key, english]) => {
    const text = translation[key as keyof Translation] ?? english;
    return [key, toMessage(text, english, plurals)];
  });
  return {
    ...(Object.fromEntries(messages) as AppLocalizations),
    localeName,
    languageTag,
    isRightToLeft: localeName === "ar",
  };
}

function toMessage(
  text: string | PluralForms,
  english: string | PluralForms,
  plurals: Intl.PluralRules,
) {
  if (typeof text !== "string") {
    return (count: number) => fill(chooseForm(text, count, plurals), { count });
  }
  // A translation may place the arguments differently, but callers give them in English order.
  const names = argumentNames(english as string);
  if (names.length === 0) return text;
  return (...values: unknown[]) =>
    fill(text, Object.fromEntries(names.map((name, index) => [name, values[index]])));
}

function chooseForm(forms: PluralForms, count: number, plurals: Intl.PluralRules): string {
  const exact = [forms.zero, forms.one, forms.two][count];
  if (exact !== undefined) return exact;
  const category = plurals.select(count);
  return forms[category] ?? (category === "two" ? forms.few : undefined) ?? forms.other;
}

function argumentNames(text: string): string[] {
  return Array.from(text.matchAll(/\{(\w+)\}/g), ([, name]) => name);
}

function fill(text: string, values: Record<string, unknown>): string {
  return text.replace(/\{(\w+)\}/g, (_, name) => String(values[name]));
}
