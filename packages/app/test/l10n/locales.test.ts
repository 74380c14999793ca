/*
 * Holds each translation to the English messages, then checks the helpers that build messages,
 * choose a locale for a list of wanted languages and give a locale its language tag. The names
 * come from localeNames when the module loads, so a locale added there is tested without a change
 * here. The plural rules of a locale's tag limit which forms its messages may have, while formsOf
 * says which ones they must have.
 */
import { describe, expect, test } from "vitest";
import { texts } from "../../../platform/src/policy/texts.ts";
import { hasSpecialCharacter } from "../../src/documents/store/file-name.ts";
import { createLocalizations, type PluralForms } from "../../src/l10n/app-localizations.ts";
import { en } from "../../src/l10n/locales/en.ts";
import { findLocale, localeNames, locales } from "../../src/l10n/locales.ts";

const translated = localeNames.filter((name) => name !== "en");

/** The forms that a language has for counts from 1 on, as far as anybody counts files. */
function findForms(name: string): (keyof PluralForms)[] {
  // The tag is used because a name such as zh_Hans has an underscore, which Intl rejects. For
  // Russian, 1, 2 and 5 select one, few and many; other is for fractions there, so it is not
  // demanded.
  const plurals = new Intl.PluralRules(createLocalizations(name).languageTag);
  return [...new Set(Array.from({ length: 125 }, (_, index) => plurals.select(index + 1)))];
}

/** The forms that a message by count has at least. A language may use more of its own. */
const simple: (keyof PluralForms)[] = ["zero", "one", "other"];
/**
 * Looked up by message, then by locale. What is not listed falls back to the three simple forms.
 */
const formsOf: Record<string, Record<string, (keyof PluralForms)[]>> = {
  deleteFiles: Object.fromEntries(translated.map((name) => [name, findForms(name)])),
  file: { ru: [...simple, "few", "many"] },
  imagesSaved: {
    ar: [...simple, "two", "few", "many"],
    ru: [...simple, "few", "many"],
    ...Object.fromEntries(
      ["bn", "hi", "id", "ja", "ko", "tr", "zh", "zh_Hans"].map((name) => [name, ["other"]]),
    ),
  },
};

/** What the code finds in a message: its arguments and the markup. */
const findParts = (text: string) => (text.match(/\{\w+\}|<[^>]+>/g) ?? []).sort();

describe.each(translated)("%s", (name) => {
  test("keeps the arguments and the markup, and has the forms of its language", async () => {
    const messages = await locales[name]();
    const localizations = createLocalizations(name, messages);
    const plurals = new Intl.PluralRules(localizations.languageTag);
    const { pluralCategories } = plurals.resolvedOptions();
    // Zero, one and two are admitted in every language: for 0 Intl selects other in English, yet a
    // message may have its own text for zero. Few and many pass only where the language has them.
    const possible = [...simple, "two", ...pluralCategories];

    for (const [key, text] of Object.entries(messages)) {
      const english = en[key as keyof typeof en];
      if (typeof text === "string") {
        // Sorting lets a translation change the order of its arguments, but each has to occur as
        // often as in English.
        expect(findParts(text), key).toEqual(findParts(english as string));
        continue;
      }
      const forms = Object.keys(text);
      expect(forms, key).toEqual(expect.arrayContaining(formsOf[key]?.[name] ?? simple));
      expect(possible, key).toEqual(expect.arrayContaining(forms));
      // "21 files" takes the form for one in some languages, so that form has to name the number.
      const say = localizations[key as "file"];
      // Starts at 3 because the texts for 0, 1 and 2 may do without digits, as "No file" does.
      for (let count = 3; count <= 125; count++) expect(say(count), key).toContain(`${count}`);
    }
  });

  test("proposes names that a file can have", async () => {
    const { mergePDF, scanPDF, splitPDF } = createLocalizations(name, await locales[name]());
    expect([mergePDF, scanPDF, splitPDF].filter(hasSpecialCharacter)).toEqual([]);
  });
});

test("messages take their arguments and the form for the count", () => {
  const english = createLocalizations("en");
  expect(english.enterPageNumber(1, 12)).toBe("Enter page number (1 - 12)");
  // The function is passed without its object and also receives the index from map, so it may
  // depend on neither.
  expect([0, 1, 2, 1000].map(english.file)).toEqual(["No file", "1 file", "2 files", "1000 files"]);

  const forms = { zero: "0", one: "1", two: "2", few: "few", many: "many", other: "other" };
  const arabic = createLocalizations("ar", {
    imagesSaved: forms,
    shareMessage: "{link} {appName}",
  });
  expect([0, 2, 3, 11, 100].map(arabic.imagesSaved)).toEqual(["0", "2", "few", "many", "other"]);
  expect(arabic.shareMessage("Paperlon", "link")).toBe("link Paperlon");
  // There is no form for many here, which 5 selects in Russian, so the text of other has to step
  // in.
  const russian = createLocalizations("ru", { file: { one: "1", few: "few", other: "other" } });
  expect([21, 3, 5].map(russian.file)).toEqual(["1", "few", "other"]);
});

// The first wanted language that can be served wins: sv is passed over, and fr-CA leads to fr
// before en is considered. An entry that is no language tag, such as en_US.UTF-8, is skipped and
// must not throw.
test.each([
  [["de-AT"], "de"],
  [["sv", "fr-CA", "en"], "fr"],
  [["sv"], undefined],
  [["C"], undefined],
  [["en_US.UTF-8", "", "fr"], "fr"],
  [["in"], "id"],
  [["pt-PT"], "pt"],
  [["pt"], "pt_BR"],
  [["zh-TW"], "zh"],
  [["zh-CN"], "zh_Hans"],
])("the browser's languages %j are served in %s", (wanted, name) => {
  expect(findLocale(wanted)).toBe(name);
});

test("every locale's name is one that Intl knows, and the privacy policy has it", () => {
  const tags = localeNames.map((name) => createLocalizations(name).languageTag);
  // Intl throws on a malformed tag, corrects its case and drops duplicates, so equality proves the
  // tags well-formed, canonical and distinct.
  expect(Intl.getCanonicalLocales(tags)).toEqual(tags);
  expect([...texts.keys()].sort()).toEqual(tags.toSorted());
  expect(createLocalizations("zh").languageTag).toBe("zh-Hant");
});
