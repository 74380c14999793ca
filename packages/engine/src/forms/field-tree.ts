// ISO 32000-2, 12.7: field dictionaries.

import { maxNesting } from "../limits.ts";
import {
  dereference,
  type IPdfPrimitive,
  type PdfArray,
  PdfDictionary,
  PdfName,
  PdfNull,
  PdfNumber,
} from "../primitives/index.ts";
import { FieldFlags } from "./field-flags.ts";

export type PdfFieldType =
  | "textField"
  | "pushButton"
  | "checkBox"
  | "radioButton"
  | "signatureField"
  | "listBox"
  | "comboBox";

/** One field as the file has it. */
export interface FieldNode {
  readonly dictionary: PdfDictionary;
  /** The nodes above it, the nearest first. */
  readonly parents: readonly PdfDictionary[];
  /** Where it shows; the dictionary itself if it is its own and only widget. */
  readonly widgets: readonly PdfDictionary[];
}

interface FoundNode extends FieldNode {
  readonly widgets: PdfDictionary[];
}

/** Finds the fields below a form. What leads back into itself, or is listed twice, counts once. */
export class FieldTree {
  readonly #nodes = new Map<PdfDictionary, FoundNode>();
  readonly #visited = new Set<PdfDictionary>();
  /** Nodes may share a list of kids, which is walked for the first of them. */
  readonly #kids = new Map<PdfArray, PdfDictionary[]>();
  readonly #walked = new Set<PdfDictionary[]>();

  /** Without the nodes that only group others. */
  get fields(): FieldNode[] {
    return [...this.#nodes.values()].filter(({ widgets }) => widgets.length > 0);
  }

  /** Adds what an entry of /Fields, or a widget on a page, belongs to. */
  add(entry: PdfDictionary): void {
    if (this.#visited.has(entry)) return;
    const parents = parentsOf(entry);
    const root = parents.at(-1);
    if (root) this.#visit(root, []);
    const field = this.#nodes.get(parents[0]);
    if (!field) this.#visit(entry, parents);
    else if (!this.#visited.has(entry)) this.#addUnlisted(entry, parents, field);
  }

  /** Some files have widgets that name their field, which doesn't name them and so looked like its own widget. */
  #addUnlisted(kid: PdfDictionary, parents: readonly PdfDictionary[], field: FoundNode): void {
    const { dictionary, widgets } = field;
    if (widgets[0] === dictionary && !dictionary.containsKey("Rect")) widgets.shift();
    this.#addKid(kid, parents, widgets);
  }

  #visit(dictionary: PdfDictionary, parents: readonly PdfDictionary[]): void {
    if (this.#visited.has(dictionary) || parents.length >= maxNesting) return;
    this.#visited.add(dictionary);
    const kids = this.#readKids(dictionary);
    const widgets: PdfDictionary[] = kids.length > 0 ? [] : [dictionary];
    this.#nodes.set(dictionary, { dictionary, parents, widgets });
    const chain = [dictionary, ...parents];
    for (const kid of this.#takeOnce(kids)) this.#addKid(kid, chain, widgets);
  }

  #addKid(kid: PdfDictionary, parents: readonly PdfDictionary[], widgets: PdfDictionary[]): void {
    if (this.#visited.has(kid) || parents.length >= maxNesting) return;
    const kids = this.#readKids(kid);
    if (isField(kid, parents, kids.length > 0)) {
      this.#visit(kid, parents);
      return;
    }
    this.#visited.add(kid);
    if (kids.length === 0) widgets.push(kid);
    else for (const each of this.#takeOnce(kids)) this.#addKid(each, [kid, ...parents], widgets);
  }

  #readKids(dictionary: PdfDictionary): PdfDictionary[] {
    const list = dictionary.getArray("Kids");
    if (!list) return [];
    const kids = this.#kids.get(list) ?? dictionariesIn(list);
    this.#kids.set(list, kids);
    return kids;
  }

  #takeOnce(kids: PdfDictionary[]): PdfDictionary[] {
    if (this.#walked.has(kids)) return [];
    this.#walked.add(kids);
    return kids;
  }
}

/**
 * Whether a kid is a field of its own: one with a name, or with the type that those above it lack. The buttons of a
 * radio group may have names.
 */
function isField(kid: PdfDictionary, parents: readonly PdfDictionary[], hasKids: boolean): boolean {
  const type = getFieldType(parents);
  if (!type) return kid.containsKey("FT") || hasKids;
  return kid.getString("T") !== undefined && (type !== "radioButton" || hasKids);
}

export function dictionariesIn(array: PdfArray | undefined): PdfDictionary[] {
  const items = array?.elements.map(dereference) ?? [];
  return items.filter((item) => item instanceof PdfDictionary);
}

/** The nodes above a field or widget, the nearest first. */
export function parentsOf(entry: PdfDictionary): PdfDictionary[] {
  const parents = new Set<PdfDictionary>();
  let parent = entry.getDictionary("Parent");
  while (parent && parent !== entry && !parents.has(parent) && parents.size < maxNesting) {
    parents.add(parent);
    parent = parent.getDictionary("Parent");
  }
  return [...parents];
}

/** The value of the first dictionary that has one. */
export function findValue(
  dictionaries: readonly PdfDictionary[],
  key: string,
): IPdfPrimitive | undefined {
  for (const dictionary of dictionaries) {
    const value = dictionary.resolve(key);
    if (value && !(value instanceof PdfNull)) return value;
  }
  return undefined;
}

export function findFlags(dictionaries: readonly PdfDictionary[]): number {
  const flags = findValue(dictionaries, "Ff");
  return flags instanceof PdfNumber ? flags.intValue : 0;
}

/** The kind of field that shows in a widget. */
export function getWidgetType(widget: PdfDictionary): PdfFieldType | undefined {
  return getFieldType([widget, ...parentsOf(widget)]);
}

/** The kind of field that a dictionary is, given those above it as well. */
export function getFieldType(dictionaries: readonly PdfDictionary[]): PdfFieldType | undefined {
  const type = findValue(dictionaries, "FT");
  const flags = findFlags(dictionaries);
  switch (type instanceof PdfName && type.value.toLowerCase()) {
    case "tx":
      return "textField";
    case "sig":
      return "signatureField";
    case "ch":
      return flags & FieldFlags.combo ? "comboBox" : "listBox";
    case "btn":
      if (flags & FieldFlags.radio) return "radioButton";
      return flags & FieldFlags.pushButton ? "pushButton" : "checkBox";
    default:
      return undefined;
  }
}
