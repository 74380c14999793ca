/*
 * Offers one language as a row of a choice group and applies it to the whole application as soon
 * as it is tapped. The chosen language lives in the shared LanguageCubit rather than in the row,
 * so a tap updates the holder and its change redraws the rows that listen to it. The text comes
 * either from the translations or from the language's own name.
 */
import { AnalyticLogger } from "../../analytics/analytic-logger.ts";
import { events } from "../../analytics/app-event.ts";
import { Choice } from "../../elements/choice.tsx";
import { Icon } from "../../elements/icons/icon.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { LanguageCubit } from "../../l10n/language-cubit.ts";
import { type Language, Languages } from "../../l10n/languages.ts";
import { toLanguageTag } from "../../l10n/locales.ts";
import { registry } from "../../state/holders.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { flags } from "./flags.tsx";
import styles from "./language-item.module.css";

export const LanguageEvent = events("Lang_Scr", ["Select_ITEM_Language", "Select_BTN_Select"]);

interface LanguageItemProps {
  language: Language;
  /** It stands for whatever the device speaks. */
  isSystem?: boolean;
}

/** A row with a language. A tap on it turns the whole application. */
export function LanguageItem({ language, isSystem = false }: LanguageItemProps) {
  const tr = useL10n();
  const languages = registry.get(LanguageCubit);
  const chosen = useStateOf(languages);
  // Both parts count, because the device's language has two rows in the list. If the device speaks
  // English and the top row is chosen, isSystem is true and the plain English row stays unmarked.
  // Languages are compared by identity, so callers must pass the shared objects.
  const isChosen = chosen.language === language && chosen.isSystem === isSystem;
  const choose = () => {
    AnalyticLogger.logEventWithScreen(LanguageEvent.Select_ITEM_Language);
    languages.update({ language, isSystem });
  };
  return (
    <Choice className={styles.item} group="language" isChosen={isChosen} onChoose={choose}>
      {isSystem ? (
        <span className={styles.system}>
          <Icon name="globe" size={20} />
        </span>
      ) : (
        <svg className={styles.flag} viewBox="0 0 32 32" fill="none" aria-hidden="true">
          {flags[language.locale]}
        </svg>
      )}
      <span className={styles.name}>
        {isSystem ? tr.systemLanguage : <NativeName language={language} />}
      </span>
    </Choice>
  );
}

function NativeName({ language }: { language: Language }) {
  const { locale, nativeName, caption } = language;
  // The bdi element keeps a name written from right to left from reordering the English caption in
  // brackets beside it.
  return (
    <>
      <bdi lang={toLanguageTag(locale)}>{nativeName}</bdi>
      {language !== Languages.english && (
        <>
          {" "}
          <small lang="en" dir="ltr">
            ({caption})
          </small>
        </>
      )}
    </>
  );
}
