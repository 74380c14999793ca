// ISO 32000-2, 7.3.7: dictionary objects.

import type { PdfRectangle } from "../geometry.ts";
import { maxNesting } from "../limits.ts";
import { isChanged, PdfArray } from "./pdf-array.ts";
import { PdfBoolean } from "./pdf-boolean.ts";
import { formatPdfDate, parsePdfDate } from "./pdf-date.ts";
import { PdfName } from "./pdf-name.ts";
import { PdfNull } from "./pdf-null.ts";
import { PdfNumber } from "./pdf-number.ts";
import {
  type IPdfObjectTable,
  type IPdfPrimitive,
  type IPdfWrapper,
  type IPdfWriter,
  toElement,
} from "./pdf-primitive.ts";
import { dereference } from "./pdf-reference-holder.ts";
import { PdfString } from "./pdf-string.ts";

/** Prepares objects just before a document is saved. It may change any object and writes nothing. */
export type PdfSaveHook = () => void;

type Key = string | PdfName;

const keyText = (key: Key) => (typeof key === "string" ? key : key.value);

export class PdfDictionary implements IPdfPrimitive {
  readonly #items = new Map<string, IPdfPrimitive>();
  /** The written forms of keys that a file spells in an unusual way. */
  #writtenKeys: Map<string, string> | undefined;
  #changed = false;

  /** False keeps the dictionary out of object streams. */
  archive = true;
  /** False keeps the strings written inside this dictionary unencrypted. */
  encrypt = true;
  /** True leaves the dictionary out of the file. */
  isSkip = false;

  /** Hooks that run before each save; those of `finalSaveHooks` once all others are done. */
  readonly beginSaveHooks: PdfSaveHook[] = [];
  readonly finalSaveHooks: PdfSaveHook[] = [];

  constructor(source?: PdfDictionary) {
    if (source) this.copyDictionary(source);
  }

  get count(): number {
    return this.#items.size;
  }

  /** The entries in order, references not followed. */
  entries(): IterableIterator<[string, IPdfPrimitive]> {
    return this.#items.entries();
  }

  containsKey(key: Key): boolean {
    return this.#items.has(keyText(key));
  }

  /** The value as it is stored. */
  get(key: Key): IPdfPrimitive | undefined {
    return this.#items.get(keyText(key));
  }

  /** The value behind a reference. */
  resolve(key: Key): IPdfPrimitive | undefined {
    return dereference(this.#items.get(keyText(key)));
  }

  /** The value of this dictionary or of the nearest /Parent that has one. */
  getValue(key: Key): IPdfPrimitive | undefined {
    let node: PdfDictionary | undefined = this;
    for (let depth = 0; node && depth < maxNesting; depth++) {
      const value = node.resolve(key);
      if (value && !(value instanceof PdfNull)) return value;
      node = node.getDictionary("Parent");
    }
    return undefined;
  }

  getDictionary(key: Key): PdfDictionary | undefined {
    const value = this.resolve(key);
    return value instanceof PdfDictionary ? value : undefined;
  }

  getArray(key: Key): PdfArray | undefined {
    const value = this.resolve(key);
    return value instanceof PdfArray ? value : undefined;
  }

  /** The canonical text of a name. */
  getName(key: Key): string | undefined {
    const value = this.resolve(key);
    return value instanceof PdfName ? value.value : undefined;
  }

  getNumber(key: Key): number | undefined {
    const value = this.resolve(key);
    return value instanceof PdfNumber ? value.value : undefined;
  }

  /** A number truncated toward zero; 0 when there is none. */
  getInt(key: Key): number {
    return Math.trunc(this.getNumber(key) ?? 0);
  }

  /** In the file's own coordinates; undefined unless the entry holds four numbers at least. */
  getRectangle(key: Key): PdfRectangle | undefined {
    const corners = this.getArray(key);
    return corners?.toNumbers(4)?.length === 4 ? corners.toRectangle() : undefined;
  }

  getBoolean(key: Key): boolean | undefined {
    const value = this.resolve(key);
    return value instanceof PdfBoolean ? value.value : undefined;
  }

  getString(key: Key): PdfString | undefined {
    const value = this.resolve(key);
    return value instanceof PdfString ? value : undefined;
  }

  /** The wall-clock time of a date entry; undefined without one. */
  getDateTime(key: Key): Date | undefined {
    const value = this.getString(key);
    return value && parsePdfDate(value.value);
  }

  /** Stores a value: a known key keeps its place, a new one goes last. */
  addItems<T extends IPdfPrimitive>(key: Key, value: T): T {
    this.#items.set(keyText(key), value);
    this.#changed = true;
    return value;
  }

  /** Stores a value or the one behind a wrapper; undefined removes the entry. */
  setProperty(key: Key, value: IPdfPrimitive | IPdfWrapper | undefined): void {
    if (value) this.addItems(key, toElement(value));
    else this.remove(key);
  }

  setName(key: Key, value: string): void {
    this.addItems(key, new PdfName(value));
  }

  setNumber(key: Key, value: number): void {
    this.addItems(key, new PdfNumber(value));
  }

  setBoolean(key: Key, value: boolean): void {
    this.addItems(key, new PdfBoolean(value));
  }

  setString(key: Key, value: string): void {
    this.addItems(key, new PdfString(value));
  }

  setArray(key: Key, items: readonly (number | IPdfPrimitive)[]): void {
    this.addItems(key, new PdfArray(items));
  }

  setDateTime(key: Key, value: Date): void {
    this.setString(key, formatPdfDate(value));
  }

  remove(key: Key): void {
    if (this.#items.delete(keyText(key))) this.#changed = true;
  }

  /** An entry as a file has it: the key's spelling is kept, and nothing counts as changed. */
  addSource(key: PdfName, value: IPdfPrimitive): void {
    this.#items.set(key.value, value);
    if (key.written !== key.value) {
      this.#writtenKeys ??= new Map();
      this.#writtenKeys.set(key.value, key.written);
    }
  }

  /** Takes over another dictionary's entries without counting as changed. */
  copyDictionary(source: PdfDictionary): void {
    for (const [key, value] of source.#items) this.#items.set(key, value);
    if (source.#writtenKeys) this.#writtenKeys = new Map(source.#writtenKeys);
  }

  /** Whether the dictionary, or a container held directly in it, changed since it was read. */
  get changed(): boolean {
    if (this.#changed) return true;
    for (const value of this.#items.values()) if (isChanged(value)) return true;
    return false;
  }

  modify(): void {
    this.#changed = true;
  }

  /** Counts the present entries as unchanged. */
  freezeChanges(): void {
    this.#changed = false;
  }

  save(writer: IPdfWriter): void {
    this.saveDictionary(writer);
  }

  /** Whether an entry stands in clear in encrypted files, as the value of a signature does. */
  isPlain(key: Key): boolean {
    return keyText(key) === "Contents" && this.containsKey("ByteRange");
  }

  /** Writes the entries; those in `replaced` stand in for the dictionary's own. */
  protected saveDictionary(
    writer: IPdfWriter,
    replaced?: ReadonlyMap<string, IPdfPrimitive>,
  ): void {
    const { encryption } = writer;
    writer.write("<<");
    const entries = replaced ? new Map([...this.#items, ...replaced]) : this.#items;
    if (entries.size > 0) writer.write("\r\n");
    for (const [key, value] of entries) {
      writer.write(`/${this.#writtenKeys?.get(key) ?? key} `);
      writer.encryption = this.encrypt && !this.isPlain(key) ? encryption : undefined;
      value.save(writer);
      writer.write("\r\n");
    }
    writer.write(">>\r\n");
    writer.encryption = encryption;
  }

  /** Pages are copied through templates only: elsewhere a reference to one becomes null. */
  cloneObject(target: IPdfObjectTable): IPdfPrimitive {
    if (this.isPage) return new PdfNull();
    const copy = this.createCopy();
    this.fillCopy(copy, target);
    return copy;
  }

  get isPage(): boolean {
    return this.getName("Type") === "Page";
  }

  /** Copying has two steps, so that a copy is known before what it refers to is copied. */
  createCopy(): PdfDictionary {
    return new PdfDictionary();
  }

  fillCopy(copy: PdfDictionary, target: IPdfObjectTable): void {
    copy.archive = this.archive;
    for (const [key, value] of this.#items) {
      const clone = value.cloneObject(target);
      if (!(clone instanceof PdfNull)) copy.#items.set(key, clone);
    }
    if (this.#writtenKeys) copy.#writtenKeys = new Map(this.#writtenKeys);
  }
}
