// ISO 32000-2, 7.3.10: indirect objects.

/** The number of an indirect object: what stands before "R" in a file. */
export class PdfReference {
  readonly objNum: number;
  readonly genNum: number;

  constructor(objNum: number, genNum: number) {
    this.objNum = objNum;
    this.genNum = genNum;
  }

  toString(): string {
    return `${this.objNum} ${this.genNum} R`;
  }
}
