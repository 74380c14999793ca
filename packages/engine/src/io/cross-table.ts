// ISO 32000-2, 7.5: file structure.

import { PdfArgumentError } from "../errors.ts";
import { maxObjectNumber } from "../limits.ts";
import {
  type IPdfObjectTable,
  type IPdfPrimitive,
  type PdfDictionary,
  PdfNumber,
  PdfStream,
} from "../primitives/index.ts";
import { CrossReferenceEntries } from "./cross-reference-entries.ts";
import { findOrigin, readNewestSection } from "./newest-section.ts";
import { type IPdfDecryptor, type ObjectStream, ObjectStreamUnpacker } from "./object-stream.ts";
import { readOlderSections } from "./older-sections.ts";
import { PdfParser } from "./pdf-parser.ts";
import { PdfReader } from "./pdf-reader.ts";
import { RepairScan } from "./repair-scan.ts";

/** The cross-reference data of a loaded file. Opening reads these alone; objects are read when asked for. */
export class CrossTable {
  /** The dictionary of the newest section. */
  readonly trailer: PdfDictionary;
  /** Whether the newest section is a stream. */
  readonly isCrossReferenceStream: boolean;
  /** Where the newest section stands, counted as the file counts: from `headerOffset`. */
  readonly startCrossReference: number;
  /** What the file's offsets count from: its start, or its header when other data precede that. */
  readonly headerOffset: number;

  readonly #parser: PdfParser;
  /** What offsets may count from, the likeliest first. */
  readonly #origins: readonly number[];
  #entries = new CrossReferenceEntries();
  /** Whether a section could not be read, or not to its end, so that entries are missing. */
  #isIncomplete: boolean;
  #isCompleted = false;
  readonly #scan: RepairScan;

  readonly #objects = new Map<number, IPdfPrimitive | undefined>();
  readonly #objectStreams = new Map<number, ObjectStream | undefined>();
  readonly #unpacker: ObjectStreamUnpacker;
  /** Whether the file may be encrypted with a key that isn't known yet: its object streams stay closed until then. */
  #isLocked: boolean;
  #isFindingLength = false;
  /** What streams name as their length, -1 for anything but a number: any number of them may name one large object. */
  readonly #lengths = new Map<number, number>();

  constructor(data: Uint8Array, table: IPdfObjectTable) {
    const header = new PdfReader(data).searchForward("%PDF-");
    if (header < 0) {
      throw new PdfArgumentError("Could not find valid signature (%PDF-)", {
        code: "damaged",
        value: -1,
      });
    }
    const createParser = (part: Uint8Array) =>
      new PdfParser(part, table, (objectNumber) => this.#findLength(objectNumber));
    this.#parser = createParser(data);
    this.#unpacker = new ObjectStreamUnpacker(data.length, table);
    const origins = header > 0 ? [header, 0] : [0];
    const newest = readNewestSection(this.#parser, origins, table);
    if (!newest) throw new PdfArgumentError("Invalid cross reference table.", { code: "damaged" });
    const { position, section } = newest;
    this.#entries = newest.entries;
    this.trailer = section.trailer;
    this.#isLocked = section.trailer.containsKey("Encrypt");
    this.isCrossReferenceStream = section.isStream;
    this.headerOffset = findOrigin(this.#parser, origins, newest);
    this.startCrossReference = position - this.headerOffset;
    this.#origins = [...new Set([this.headerOffset, ...origins])];
    const isSound = !newest.isGuess && section.isWhole;
    // What stands behind the last end mark is of use only where something is missing.
    const searched = isSound ? data.subarray(0, newest.end) : data;
    this.#scan = new RepairScan(createParser(searched), this.headerOffset);
    // Comes last: it may already look up lengths in this table.
    const isComplete = readOlderSections(this.#parser, this.#origins, newest);
    this.#isIncomplete = newest.isGuess || !isComplete;
  }

  /** Set once the password was checked; undefined when the file turned out to need none. */
  set cipher(cipher: IPdfDecryptor | undefined) {
    this.#unpacker.cipher = cipher;
    this.#isLocked = false;
  }

  /** One above the highest object number that the file uses or may refer to. */
  get size(): number {
    this.#complete();
    const stated = this.trailer.getInt("Size");
    // A mistaken size must leave room for new objects.
    return Math.max(this.#entries.size, stated <= maxObjectNumber / 2 ? stated : 0);
  }

  /** The same as far as the file's own sections tell. */
  get listedSize(): number {
    return this.#entries.size;
  }

  has(objectNumber: number): boolean {
    if (!this.#entries.has(objectNumber)) this.#complete();
    return this.#entries.has(objectNumber);
  }

  generation(objectNumber: number): number {
    return this.#entries.generation(objectNumber);
  }

  /** Whether an object is packed into a stream, whose encryption then covers it. */
  isInObjectStream(objectNumber: number): boolean {
    return this.#entries.objectStream(objectNumber) > 0;
  }

  objectNumbers(): Iterable<number> {
    this.#complete();
    return this.#entries.objectNumbers();
  }

  /** Where all objects stand, if the file's own sections don't say: then an update has to. */
  get completedEntries(): CrossReferenceEntries | undefined {
    this.#complete();
    if (!this.#isCompleted) return undefined;
    const found = this.#findAllObjects();
    const entries = new CrossReferenceEntries();
    for (const objectNumber of this.#entries.objectNumbers()) {
      const offset = this.#entries.offset(objectNumber);
      const isThere =
        offset < 0
          ? this.getObject(objectNumber) !== undefined
          : this.#parser.readHeader(this.headerOffset + offset)?.objectNumber === objectNumber;
      entries.copy(isThere ? this.#entries : found, objectNumber);
    }
    return entries;
  }

  /**
   * The same object at each call; undefined when the file has none that can be read. What was missing once stays so, even
   * if a later repair finds it: a save relies on that.
   */
  getObject(objectNumber: number): IPdfPrimitive | undefined {
    if (this.#objects.has(objectNumber)) return this.#objects.get(objectNumber);
    const isListed = this.has(objectNumber);
    if (this.#isLocked && (!isListed || this.isInObjectStream(objectNumber))) return undefined;
    let object = isListed ? this.#read(objectNumber) : undefined;
    if (isListed && !object) {
      // The other entries are in doubt as well.
      this.#isIncomplete = true;
      this.#entries.copy(this.#findAllObjects(), objectNumber);
      object = this.#read(objectNumber);
    }
    if (this.#unpacker.isFull) {
      // Whoever went on with a part of it might write that in place of the whole.
      throw new PdfArgumentError("The file unpacks to too much.", { code: "damaged" });
    }
    this.#objects.set(objectNumber, object);
    return object;
  }

  /** Something essential is missing: from now on the whole file is searched for what its sections don't tell of. */
  distrustSections(): void {
    this.#isIncomplete = true;
    for (const [objectNumber, object] of this.#objects) {
      if (!object) this.#objects.delete(objectNumber);
    }
  }

  /** Adds what a scan of the file finds, if the sections don't tell of everything. */
  #complete(): void {
    if (!this.#isIncomplete) return;
    this.#isCompleted = true;
    const found = this.#findAllObjects();
    for (const objectNumber of found.objectNumbers()) {
      if (!this.#entries.has(objectNumber)) this.#entries.copy(found, objectNumber);
    }
    // Once the password is known, object streams give more.
    this.#isIncomplete = this.#isLocked;
  }

  #read(objectNumber: number): IPdfPrimitive | undefined {
    const objectStream = this.#entries.objectStream(objectNumber);
    if (objectStream === 0) return this.#readOwn(objectNumber);
    const index = this.#entries.index(objectNumber);
    return this.#openObjectStream(objectStream)?.getObject(objectNumber, index);
  }

  /** Reads an object that stands by itself, if it is where its entry says. */
  #readOwn(objectNumber: number): IPdfPrimitive | undefined {
    const offset = this.#entries.offset(objectNumber);
    if (offset < 0) return undefined;
    for (const origin of this.#origins) {
      const position = origin + offset;
      const object = position < this.headerOffset ? undefined : this.#parser.parseOffset(position);
      if (object?.objectNumber !== objectNumber) continue;
      this.#entries.setOffset(objectNumber, position - this.headerOffset, object.generation);
      return object.value;
    }
    return undefined;
  }

  #openObjectStream(objectNumber: number): ObjectStream | undefined {
    if (this.#isLocked) return undefined;
    if (this.#objectStreams.has(objectNumber)) return this.#objectStreams.get(objectNumber);
    // While it is being opened it has no members: its own length may be listed as one.
    this.#objectStreams.set(objectNumber, undefined);
    let stream = this.#readOwn(objectNumber);
    if (!stream) {
      this.#entries.copy(this.#scan.findObjects().entries, objectNumber);
      stream = this.#readOwn(objectNumber);
    }
    if (!(stream instanceof PdfStream)) {
      // The search that runs may still come to it.
      if (this.#scan.isRunning) this.#objectStreams.delete(objectNumber);
      return undefined;
    }
    const objectStream = this.#unpacker.unpack(stream, objectNumber, this.generation(objectNumber));
    this.#objectStreams.set(objectNumber, objectStream);
    return objectStream;
  }

  /** A stream's length without any repair: the parser can measure the stream itself. */
  #findLength(objectNumber: number): number | undefined {
    const known = this.#lengths.get(objectNumber);
    if (known !== undefined || this.#isFindingLength) return known;
    this.#isFindingLength = true;
    try {
      const object = this.#read(objectNumber);
      if (!object) return undefined;
      const length = object instanceof PdfNumber ? object.intValue : -1;
      this.#lengths.set(objectNumber, length);
      return length;
    } finally {
      this.#isFindingLength = false;
    }
  }

  /** What a scan of the whole file finds, with the members of object streams as soon as those can be read. */
  #findAllObjects(): CrossReferenceEntries {
    const { entries, objectStreams } = this.#scan.findObjects();
    while (objectStreams.length > 0 && !this.#isLocked) {
      const objectStream = objectStreams.shift()!;
      const offset = entries.offset(objectStream);
      this.#openObjectStream(objectStream)?.objectNumbers.forEach((member, index) => {
        // Of two versions the one that stands later in the file is the newer.
        if (entries.offset(member) < offset) entries.setMember(member, objectStream, index);
      });
    }
    return entries;
  }
}
