import { optionalText, record, requiredText, type Value } from "../../configuration/fields.ts";

/** A summary. */
export type DocumentModel = Value<typeof readDocumentModel>;

export const readDocumentModel = record(
  {
    title: optionalText,
    type: optionalText,
    summary: optionalText,
    /** One on each line. */
    keyPoints: optionalText,
    conclusion: optionalText,
  },
  (name) => (name === "keyPoints" ? "key_points" : name),
);

/** A translation: HTML by strangers. */
export type TranslateModel = Value<typeof readTranslateModel>;

export const readTranslateModel = record({ content: optionalText });

/** What a text can be translated into. */
export type PdfLanguage = Value<typeof readPdfLanguage>;

export const readPdfLanguage = record({
  code: requiredText,
  name: requiredText,
  flagUrl: optionalText,
  app: optionalText,
});
