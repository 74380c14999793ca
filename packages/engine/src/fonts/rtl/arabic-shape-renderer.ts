// The Unicode Standard, 9.2: the joined forms of Arabic letters.

import { arabicForms } from "./unicode-tables.ts";

const shadda = "\u0651";
const maddahAbove = "\u0653";
const hamzaAbove = "\u0654";
const hamzaBelow = "\u0655";

/** What a letter becomes with a mark that Unicode has a letter of its own for. */
const composed = new Map([
  ["\u0627\u0653", "\u0622"],
  ["\u0627\u0654", "\u0623"],
  ["\u0627\u0655", "\u0625"],
  ["\u0648\u0654", "\u0624"],
  ["\u0649\u0654", "\u0626"],
  ["\u064a\u0654", "\u0626"],
  ["\u06cc\u0654", "\u0626"],
  ["\ufefb\u0654", "\ufef7"],
  ["\ufefb\u0655", "\ufef9"],
]);

/** The isolated form of a lam with each alef; the final form is the next character. */
const lamAlef = new Map([
  ["\u0622", "\ufef5"],
  ["\u0623", "\ufef7"],
  ["\u0625", "\ufef9"],
  ["\u0627", "\ufefb"],
]);

/** A letter with the marks on it. */
interface ArabicShape {
  letter: string;
  mark: string;
  vowel: string;
  /** How many forms the letter has: 4 when it joins on both sides, 2 only to the letter before. */
  shapeCount: number;
}

/** Turns plain Arabic letters into the joined forms that pages are drawn with. */
export class ArabicShapeRenderer {
  /** Each letter's row: the letter, then its isolated, final, initial and medial form. */
  readonly formsMap: ReadonlyMap<string, string> = new Map(arabicForms.map((row) => [row[0], row]));

  shape(text: string): string {
    return text.replace(/[\u0600-\u06ff]+/g, (run) => this.#shapeRun(run));
  }

  #shapeRun(run: string): string {
    let result = "";
    let previous = createShape("", 1);
    let current = createShape("", 1);
    const finish = (joinsNext: boolean) => {
      const form = (joinsNext ? 2 : 0) + (previous.shapeCount > 2 ? 1 : 0);
      current.letter = this.#getForm(current.letter, form % current.shapeCount);
      result += previous.letter + previous.mark + previous.vowel;
      previous = current;
    };
    for (const character of run) {
      if (absorb(current, character)) continue;
      const shapeCount = this.#getShapeCount(character);
      finish(shapeCount > 1);
      current = createShape(character, shapeCount);
    }
    finish(false);
    return result + current.letter + current.mark + current.vowel;
  }

  #getShapeCount(character: string): number {
    return (this.formsMap.get(character)?.length ?? 2) - 1;
  }

  #getForm(letter: string, form: number): string {
    if (letter >= "\ufef5" && letter <= "\ufefb") {
      return String.fromCharCode(letter.charCodeAt(0) + form);
    }
    return this.formsMap.get(letter)?.[form + 1] ?? letter;
  }
}

function createShape(letter: string, shapeCount: number): ArabicShape {
  return { letter, mark: "", vowel: "", shapeCount };
}

function isMark(character: string): boolean {
  return (character >= "\u064b" && character <= "\u0655") || character === "\u0670";
}

/** Adds a mark to the letter before it, or an alef to a lam; false when it stands for itself. */
function absorb(shape: ArabicShape, character: string): boolean {
  if (shape.letter === "") return false;
  if (!isMark(character)) {
    const ligature = shape.letter === "\u0644" && !shape.vowel && lamAlef.get(character);
    if (!ligature) return false;
    shape.letter = ligature;
    shape.shapeCount = 2;
    return true;
  }
  const letter = composed.get(shape.letter + character);
  if (letter) {
    shape.letter = letter;
  } else if (character === shadda) {
    if (shape.mark) return false;
    shape.mark = shadda;
  } else if (character === hamzaAbove || character === hamzaBelow) {
    shape.mark = character;
  } else if (character !== maddahAbove) {
    shape.vowel = character;
  }
  return true;
}
