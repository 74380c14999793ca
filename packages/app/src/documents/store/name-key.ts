import type { FileInfo } from "@paperlon/platform";
import { baseName, fold } from "./file-name.ts";

/** First letters that are sorted like others. */
const letters = new Map<string, string>();
for (const [letter, ...variants] of [
  "aàáảãạăắằẳẵặâấầẩẫậ",
  "dđ",
  "eèéẻẽẹêếềểễệ",
  "iìíỉĩị",
  "oòóỏõọôốồổỗộơớờởỡợ",
  "uùúủũụưứừửữự",
  "yỳýỷỹỵ",
]) {
  for (const variant of variants) letters.set(variant, letter);
}
const cyrillic =
  "а-a б-b в-v г-g д-d е-e ё-e ж-zh з-z и-i й-i к-k л-l м-m н-n о-o п-p р-r с-s т-t у-u ф-f " +
  "х-kh ц-ts ч-ch ш-sh щ-shch ъ- ы-y ь- э-e ю-yu я-ya";
for (const pair of cyrillic.split(" ")) letters.set(pair[0], pair.slice(2));

const segmenter = new Intl.Segmenter();

/** The first character as the user sees it, in lower case, or what it stands for. */
function normalizeFirstChar(text: string): string {
  // Only characters beyond these join others.
  const isSingle = /^[\u0020-\u02ff]{2}/.test(text);
  const first = isSingle ? text[0] : [...segmenter.segment(text)][0]?.segment;
  const letter = fold(first ?? "");
  return letters.get(letter) ?? letter;
}

const keys = new WeakMap<FileInfo, string>();

/** What to compare for an order by name: the first letter, and only then the whole name. */
export function nameKeyOf(file: FileInfo): string {
  let key = keys.get(file);
  if (key === undefined) {
    const name = baseName(file.path).toLowerCase();
    key = `${normalizeFirstChar(name)}\0${name}`;
    keys.set(file, key);
  }
  return key;
}
