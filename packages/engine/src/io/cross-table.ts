// ISO 32000-2, 7.5: file structure.

import { latin1Text } from "../bytes.ts";
import { PdfArgumentError } from "../errors.ts";
import {
  entryAllowance,
  maxObjectNumber,
  maxObjectStreamBytes,
  maxOlderSectionBytes,
} from "../limits.ts";
import {
  type IPdfObjectTable,
  type IPdfPrimitive,
  PdfDictionary,
  PdfNumber,
  PdfReferenceHolder,
  PdfStream,
} from "../primitives/index.ts";
import { CrossReferenceEntries } from "./cross-reference-entries.ts";
import { type CrossReferenceSection, readSection } from "./cross-reference-section.ts";
import { ObjectStream } from "./object-stream.ts";
import { type EntryRoom, PdfParser } from "./pdf-parser.ts";
import { PdfReader } from "./pdf-reader.ts";
import {
  areObjectsEncrypted,
  type FoundObjects,
  headerStart,
  rebuildXrefTable,
} from "./repair-scan.ts";

const endMark = "%%EOF";

/** How far behind the stated offset the newest table may begin. */
const nearby = 64;

/** Where an object that is a number ends at the latest. */
const numberRange = 64;

/** Where a file says that it is made for the web. */
const webMarkRange = 1024;

/** What reading needs of a document's encryption. */
export interface IPdfDecryptor {
  encryptsStreams(type: string): boolean;
  encryptData(
    objectNumber: number,
    generation: number,
    data: Uint8Array,
    isEncryption: boolean,
  ): Uint8Array;
}

interface NewestSection {
  readonly position: number;
  readonly section: CrossReferenceSection;
  readonly entries: CrossReferenceEntries;
  /** Whether it stands elsewhere than the file says. */
  readonly isGuess: boolean;
  /** Where the part of the file ends that it was looked for in. */
  readonly end: number;
}

/** An entry that was cut short is no reference, but may look like a dictionary. */
function namesEncryption({ section: { trailer, isClosed } }: NewestSection): boolean {
  const value = trailer.get("Encrypt");
  return value instanceof PdfReferenceHolder || (isClosed && value instanceof PdfDictionary);
}

/** Whether a section has the name of that entry in it: damage may keep the entry itself from being read. */
function mentionsEncryption(data: Uint8Array, start: number): boolean {
  const end = new PdfReader(data, start).searchForward("startxref");
  return new PdfReader(data.subarray(start, end)).searchForward("/Encrypt") >= 0;
}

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

  #data: Uint8Array;
  readonly #table: IPdfObjectTable;
  readonly #parser: PdfParser;
  /** What offsets may count from, the likeliest first. */
  #origins: readonly number[];
  #entries = new CrossReferenceEntries();
  /** Whether a section could not be read, or not to its end, so that entries are missing. */
  #isIncomplete = false;
  #isCompleted = false;
  #found: FoundObjects | undefined;
  #isSearching = false;

  readonly #objects = new Map<number, IPdfPrimitive | undefined>();
  readonly #objectStreams = new Map<number, ObjectStream | undefined>();
  #objectStreamBytes = 0;
  readonly #maxObjectStreamBytes: number;
  /** What all object streams may have in them. */
  readonly #packedRoom: EntryRoom;
  #isFindingLength = false;
  /** What streams name as their length, -1 for anything but a number: any number of them may name one large object. */
  readonly #lengths = new Map<number, number>();
  #cipher: IPdfDecryptor | undefined;
  /** Whether the file may be encrypted with a key that isn't known yet: its object streams stay closed until then. */
  #isLocked = false;

  constructor(data: Uint8Array, table: IPdfObjectTable) {
    const header = new PdfReader(data).searchForward("%PDF-");
    if (header < 0) {
      throw new PdfArgumentError("Could not find valid signature (%PDF-)", {
        code: "damaged",
        value: -1,
      });
    }
    this.#data = data;
    this.#maxObjectStreamBytes = maxObjectStreamBytes(data.length);
    this.#packedRoom = { entries: entryAllowance(data.length) };
    this.#table = table;
    this.#parser = this.#createParser();
    this.#origins = header > 0 ? [header, 0] : [0];

    const newest = this.#readNewestSection();
    if (!newest) throw new PdfArgumentError("Invalid cross reference table.", { code: "damaged" });
    const { position, section } = newest;
    this.#entries = newest.entries;
    this.#isIncomplete = newest.isGuess || !section.isWhole;
    // What follows is of use only where something is missing.
    if (!this.#isIncomplete) this.#data = data.subarray(0, newest.end);
    this.trailer = section.trailer;
    this.#isLocked = section.trailer.containsKey("Encrypt");
    this.isCrossReferenceStream = section.isStream;
    this.headerOffset = this.#findOrigin(position);
    this.#origins = [...new Set([this.headerOffset, ...this.#origins])];
    this.startCrossReference = position - this.headerOffset;
    this.#readOlderSections(newest);
  }

  /** Set once the password was checked; undefined when the file turned out to need none. */
  set cipher(cipher: IPdfDecryptor | undefined) {
    this.#cipher = cipher;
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
    if (this.#packedRoom.entries < 0 || this.#objectStreamBytes > this.#maxObjectStreamBytes) {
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

  #createParser(): PdfParser {
    return new PdfParser(this.#data, this.#table, (number) => this.#findLength(number));
  }

  /**
   * An update that was cut short stands behind the last end mark. If it can't be read, the file is as it was before; also
   * if the file is encrypted and the update breaks off before it tells of that.
   */
  #readNewestSection(): NewestSection | undefined {
    const data = this.#data;
    const mark = new PdfReader(data, data.length).searchBack(endMark);
    const end = mark < 0 ? data.length : mark + endMark.length;
    const update = this.#readNewestSectionIn(end, data.length);
    if (update?.section.isClosed && namesEncryption(update)) return update;
    const before = this.#readNewestSectionIn(0, end);
    if (!update && !before) return undefined;
    const isProtected = before !== undefined && namesEncryption(before);
    const isSound =
      before?.isGuess === false &&
      before.section.isClosed &&
      before.section.trailer.containsKey("Root") &&
      mentionsEncryption(data, before.position) === isProtected;
    const parser = new PdfParser(data, this.#table, (objectNumber) =>
      this.#readNumber(before?.entries.offset(objectNumber)),
    );
    // A sound file tells itself. Where its trailer is damaged, only the objects know.
    if (isSound ? isProtected : areObjectsEncrypted(parser)) {
      return isProtected ? before : undefined;
    }
    return update ?? before;
  }

  /** The length that a stream names, while no objects can be read. An attached file would count as a part of this one. */
  #readNumber(offset = -1): number | undefined {
    const start = this.#origins[0] + offset;
    const [, number] = /obj\s+(\d+)/.exec(latin1Text(this.#data, start, start + numberRange)) ?? [];
    return number ? Number(number) : undefined;
  }

  #readNewestSectionIn(start: number, end: number): NewestSection | undefined {
    for (const { position, isGuess } of this.#newestSectionPositions(start, end)) {
      const entries = new CrossReferenceEntries();
      const section = this.#readSection(position, entries);
      if (!section) continue;
      // The last table of a file made for the web is no update, but lists what the first one leaves out.
      if (start > 0 && isGuess && !section.trailer.containsKey("Root")) continue;
      return { position, section, entries, isGuess, end };
    }
    return undefined;
  }

  /** Where the last "startxref" in a part of the file leads; then the places that it most likely means. */
  *#newestSectionPositions(
    start: number,
    end: number,
  ): Generator<{ position: number; isGuess: boolean }> {
    const { lexer } = this.#parser;
    const part = this.#data.subarray(start, end);
    const reader = new PdfReader(part, part.length);
    const keyword = reader.searchBack("startxref");
    if (keyword >= 0) {
      lexer.position = start + keyword + "startxref".length;
      if (lexer.getNextToken() === "number") {
        const offset = lexer.number;
        for (const origin of this.#origins) {
          const position = origin + offset;
          // The first end of a file made for the web may lead anywhere.
          yield { position, isGuess: position >= end };
        }
        const near = this.#data.subarray(offset, offset + nearby);
        const next = new PdfReader(near).searchForward("xref");
        if (next >= 0) yield { position: offset + next, isGuess: true };
      }
    }
    const before = reader.position;
    const lastTable = reader.searchBack("xref");
    if (lastTable >= 0) yield { position: start + lastTable, isGuess: true };
    reader.position = before;
    if (reader.searchBack("/XRef") >= 0 && reader.searchBack("obj") >= 0) {
      yield { position: headerStart(this.#data, start + reader.position), isGuess: true };
    }
    // A file made for the web has its newest section at its beginning.
    const head = new PdfReader(part.subarray(0, webMarkRange));
    if (head.searchForward("/Linearized") < 0) return;
    reader.position = 0;
    if (reader.searchForward("/XRef") >= 0 && reader.searchBack("obj") >= 0) {
      yield { position: headerStart(this.#data, start + reader.position), isGuess: true };
    }
  }

  #readSection(position: number, entries = this.#entries): CrossReferenceSection | undefined {
    try {
      return readSection(this.#parser, position, entries, (offset) => {
        for (const origin of this.#origins) {
          const header = this.#parser.readHeader(origin + offset);
          if (header) return header.objectNumber;
        }
        return undefined;
      });
    } catch (error) {
      // Its data decode to too much, or name a predictor that does not exist.
      if (error instanceof PdfArgumentError) return undefined;
      throw error;
    }
  }

  /** An object that stands where its entry says tells what the entries count from. No offset is below 0. */
  #findOrigin(sectionPosition: number): number {
    if (this.#origins.length === 1 || sectionPosition < this.#origins[0]) return 0;
    for (const objectNumber of this.#entries.objectNumbers()) {
      const offset = this.#entries.offset(objectNumber);
      for (const origin of offset < 0 ? [] : this.#origins) {
        const header = this.#parser.readHeader(origin + offset);
        if (header?.objectNumber === objectNumber) return origin;
      }
    }
    return this.#origins[0];
  }

  #readOlderSections(newest: NewestSection): void {
    const visited = new Set([newest.position]);
    const readAt = (offset: IPdfPrimitive | undefined): CrossReferenceSection | undefined => {
      if (!(offset instanceof PdfNumber)) return undefined;
      for (const origin of this.#origins) {
        const position = origin + offset.value;
        const section = visited.has(position) ? undefined : this.#readSection(position);
        if (!section) continue;
        if (!section.isWhole) this.#isIncomplete = true;
        visited.add(position);
        return section;
      }
      this.#isIncomplete = true;
      return undefined;
    };
    let decodedBytes = 0;
    let section: CrossReferenceSection | undefined = newest.section;
    // What is missing in one may be newer than what those before it have.
    while (section?.isWhole) {
      const { trailer } = section;
      const hybrid = readAt(trailer.get("XRefStm"));
      section = readAt(trailer.get("Prev"));
      decodedBytes += (hybrid?.decodedBytes ?? 0) + (section?.decodedBytes ?? 0);
      if (decodedBytes > maxOlderSectionBytes) {
        // What only the sections before tell of is searched for.
        this.#isIncomplete = true;
        return;
      }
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
      this.#entries.copy(this.#findOwnObjects().entries, objectNumber);
      stream = this.#readOwn(objectNumber);
    }
    if (!(stream instanceof PdfStream)) {
      // The search that runs may still come to it.
      if (this.#isSearching) this.#objectStreams.delete(objectNumber);
      return undefined;
    }
    const objectStream = this.#decodeObjectStream(stream, objectNumber);
    this.#objectStreams.set(objectNumber, objectStream);
    return objectStream;
  }

  #decodeObjectStream(stream: PdfStream, objectNumber: number): ObjectStream | undefined {
    if (this.#objectStreamBytes > this.#maxObjectStreamBytes) return undefined;
    const cipher = this.#cipher;
    if (cipher?.encryptsStreams("ObjStm")) {
      const generation = this.generation(objectNumber);
      stream.decryptWith((data) => cipher.encryptData(objectNumber, generation, data, false));
    }
    try {
      const data = stream.getDecompressedData();
      this.#objectStreamBytes += data.length;
      if (this.#objectStreamBytes > this.#maxObjectStreamBytes) return undefined;
      return new ObjectStream(stream, data, this.#table, this.#packedRoom);
    } catch (error) {
      if (error instanceof PdfArgumentError) return undefined;
      throw error;
    }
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

  /** What a scan of the whole file finds; it runs once, when an object is not where it should be. */
  #findOwnObjects(): FoundObjects {
    if (!this.#found) {
      this.#found = { entries: new CrossReferenceEntries(), objectStreams: [] };
      this.#isSearching = true;
      this.#found = rebuildXrefTable(this.#createParser(), this.headerOffset);
      this.#isSearching = false;
    }
    return this.#found;
  }

  /** The same with the members of object streams, as soon as those can be read. */
  #findAllObjects(): CrossReferenceEntries {
    const { entries, objectStreams } = this.#findOwnObjects();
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
