/**
 * Letters that change with their neighbours in ways that only the tables of their fonts tell, which nobody reads here.
 * Most Arabic ones have joined forms among the characters, and so are others by the time they are drawn.
 */
const changing =
  "\\u0620-\\u063f\\u0641-\\u064a\\u066e-\\u06d3\\u06d5\\u06ee\\u06ef\\u06fa-\\u06ff\\u0700-\\u077f\\u0780-\\u08ff" +
  "\\u0900-\\u0dff\\u0f00-\\u109f\\u1780-\\u18af\\u1900-\\u1cff\\ua800-\\uabff";
export const changingLetters = new RegExp(`[${changing}]`);

const joined = `\\u0600-\\u06ff\\ufb50-\\ufdff\\ufe70-\\ufefc${changing}`;
const joinedWords = new RegExp(`([${joined}][${joined}\\u200c\\u200d]*)`);

let segmenter: Intl.Segmenter | undefined;

/** Parts a text into what has to be drawn by one font: letters with their marks, and words that are joined. */
export function splitLetters(text: string): string[] {
  segmenter ??= new Intl.Segmenter();
  return text.split(joinedWords).flatMap((part, index) => {
    const isJoined = index % 2 === 1;
    return isJoined ? part : Array.from(segmenter!.segment(part), ({ segment }) => segment);
  });
}
