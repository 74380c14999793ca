import { maxObjectNumber } from "../limits.ts";

/** Room for an index in its object stream below the stream's number. */
const indexRange = 2 ** 24;

/** Where the objects of a file stand, by object number. Numbers beyond the limit are left out. */
export class CrossReferenceEntries {
  /** 0 for none, the offset plus 1 for an object of its own, below 0 for a member of an object stream. */
  #places = new Float64Array(256);
  #generations = new Uint16Array(256);
  #size = 1;

  /** One above the highest number seen, free ones included. */
  get size(): number {
    return this.#size;
  }

  has(objectNumber: number): boolean {
    return this.#place(objectNumber) !== 0;
  }

  /** The offset of an object of its own, -1 for any other. */
  offset(objectNumber: number): number {
    return Math.max(-1, this.#place(objectNumber) - 1);
  }

  /** The number of the object stream that holds an object, 0 for none. */
  objectStream(objectNumber: number): number {
    return Math.max(0, Math.floor(-this.#place(objectNumber) / indexRange));
  }

  /** A member's place in its object stream. */
  index(objectNumber: number): number {
    return -this.#place(objectNumber) % indexRange;
  }

  generation(objectNumber: number): number {
    return this.#generations[objectNumber] ?? 0;
  }

  setOffset(objectNumber: number, offset: number, generation: number): void {
    if (!this.reserve(objectNumber)) return;
    this.#places[objectNumber] = offset + 1;
    this.#generations[objectNumber] = generation;
  }

  setMember(objectNumber: number, objectStream: number, index: number): void {
    if (!(objectStream > 0 && objectStream <= maxObjectNumber && index < indexRange)) return;
    if (!this.reserve(objectNumber)) return;
    this.#places[objectNumber] = -(objectStream * indexRange + index);
    this.#generations[objectNumber] = 0;
  }

  /** Counts a number as taken; false when it is no object number, as 0 is none. */
  reserve(objectNumber: number): boolean {
    if (!(objectNumber > 0 && objectNumber <= maxObjectNumber)) return false;
    if (objectNumber < this.#size) return true;
    this.#size = objectNumber + 1;
    if (this.#size > this.#places.length) {
      const places = new Float64Array(Math.max(this.#size, 2 * this.#places.length));
      places.set(this.#places);
      this.#places = places;
      const generations = new Uint16Array(places.length);
      generations.set(this.#generations);
      this.#generations = generations;
    }
    return true;
  }

  /** Takes over an entry of another table. */
  copy(source: CrossReferenceEntries, objectNumber: number): void {
    if (!source.has(objectNumber) || !this.reserve(objectNumber)) return;
    this.#places[objectNumber] = source.#places[objectNumber];
    this.#generations[objectNumber] = source.#generations[objectNumber];
  }

  #place(objectNumber: number): number {
    return this.#places[objectNumber] ?? 0;
  }

  *objectNumbers(): Generator<number> {
    for (let objectNumber = 0; objectNumber < this.#size; objectNumber++) {
      if (this.#places[objectNumber] !== 0) yield objectNumber;
    }
  }
}
