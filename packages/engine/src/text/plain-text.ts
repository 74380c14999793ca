/** The vowels of Hebrew and Arabic, which people mostly leave out, and what makes Arabic words longer. */
export const vowels =
  /[\u0591-\u05bd\u05bf\u05c1\u05c2\u05c4\u05c5\u05c7\u0640\u064b-\u0652\u0670]/g;

/** Letters of their own that people who lack the key, or are in a hurry, type like this. */
const plainLetters: Readonly<Record<string, string>> = {
  æ: "ae",
  đ: "d",
  ħ: "h",
  ı: "i",
  ł: "l",
  ø: "o",
  œ: "oe",
  ß: "ss",
  ς: "σ",
  ё: "е",
  أ: "ا",
  إ: "ا",
  آ: "ا",
  ٱ: "ا",
};

/**
 * A text as it is searched: in small letters, which are plain in Latin, Greek and Arabic. The marks of other
 * scripts stay, since they make other letters there: "й" is no "и".
 */
export function toPlainText(text: string): string {
  const small = text.toLowerCase();
  if (/^[ -~]*$/.test(small)) return small;
  return small
    .normalize("NFD")
    .replace(/([a-z\u00df-\u024f\u0370-\u03ff])[\u0300-\u036f]+/g, "$1")
    .normalize()
    .replace(vowels, "")
    .replace(/[æđħıłøœßςёأإآٱ]/g, (letter) => plainLetters[letter]);
}
