/** Reads a text by lines and words. A word is told by its end, so that reading it makes no string. */
export class StringTokenizer {
  readonly text: string;
  position = 0;

  constructor(text: string) {
    this.text = text;
  }

  /** The spaces and tabs of a text. */
  static getCharacterCount(text: string): number {
    let count = 0;
    for (let i = 0; i < text.length; i++) {
      const unit = text.charCodeAt(i);
      if (unit === SPACE || unit === TAB) {
        count++;
      }
    }
    return count;
  }

  /** The next line without its line break; a text that ends with a line break has no empty last line. */
  readLine(): string | undefined {
    const { text, position: start } = this;
    if (start >= text.length) {
      return undefined;
    }
    let end = start;
    while (end < text.length && !isLineBreak(text.charCodeAt(end))) {
      end++;
    }
    this.position = end + (text.startsWith("\r\n", end) ? 2 : 1);
    return text.slice(start, end);
  }

  /** Where the word at the position ends; a space or tab is a word of its own. */
  get wordEnd(): number {
    const { text, position } = this;
    let end = position;
    while (end < text.length && !isBlank(text.charCodeAt(end))) {
      end++;
    }
    return end === position ? Math.min(position + 1, text.length) : end;
  }
}

const TAB = 0x09;
const SPACE = 0x20;

function isLineBreak(unit: number): boolean {
  return unit === 0x0a || unit === 0x0d;
}

function isBlank(unit: number): boolean {
  return unit === SPACE || unit === TAB || isLineBreak(unit);
}
