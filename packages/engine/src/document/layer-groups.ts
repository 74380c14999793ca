// ISO 32000-2, 8.11: optional content.

import {
  dereference,
  PdfArray,
  PdfBoolean,
  PdfDictionary,
  PdfName,
  PdfReferenceHolder,
  PdfString,
} from "../primitives/index.ts";
import type { PdfDocument } from "./pdf-document.ts";

/** Makes a group of content that readers can show and hide, and lists it in the document. */
export function createGroup(
  document: PdfDocument,
  name: string,
  layerId: string,
  isVisible: boolean,
): PdfDictionary {
  const print = new PdfDictionary();
  print.setName("Subtype", "Print");
  const usage = new PdfDictionary();
  usage.addItems("Print", print);
  const group = new PdfDictionary();
  group.addItems("Name", new PdfString(name));
  group.setName("Type", "OCG");
  group.addItems("LayerID", new PdfName(layerId));
  group.addItems("Visible", new PdfBoolean(isVisible));
  group.addItems("Usage", usage);

  listGroup(document, group, isVisible);
  // This comes after listGroup, which makes the default view if there is none, with its print
  // entry first in "AS". A view that the document brought along may have no "AS"; then the group
  // is listed without it.
  const printed = dereference(viewOf(document).getArray("AS")?.at(0));
  if (printed instanceof PdfDictionary) {
    printed.getArray("OCGs")?.add(new PdfReferenceHolder(group));
  }
  return group;
}

/** Groups that came with a copied page and are listed in its document. */
const listedCopies = new WeakSet<PdfDictionary>();

/** What a document hides stays hidden where its pages were copied to. */
export function copyGroupVisibility(source: PdfDocument, target: PdfDocument): void {
  const groups = source.helper.catalog.getDictionary("OCProperties")?.getArray("OCGs");
  const { crossTable } = target.helper;
  let isVisible: ((group: PdfDictionary) => boolean) | undefined;
  for (const element of groups?.elements ?? []) {
    const group = dereference(element);
    // Groups that the target has no copy of are passed over, so it lists none that its pages did
    // not bring.
    if (!(group instanceof PdfDictionary && crossTable.hasCopyOf(group))) continue;
    const copy = crossTable.copyOf(group) as PdfDictionary;
    // Without this, a second call for the same two documents would list the copy again, since
    // listGroup doesn't look for duplicates.
    if (listedCopies.has(copy)) continue;
    listedCopies.add(copy);
    isVisible ??= readVisibility(source);
    listGroup(target, copy, isVisible(group));
  }
}

export function isGroupVisible(document: PdfDocument, group: PdfDictionary): boolean {
  return readVisibility(document)(group);
}

/**
 * Reads the lists once and gives a test that works on this snapshot: later changes by showGroup
 * don't reach it. "OFF" wins over "ON". With "BaseState" OFF, a group in neither list is hidden;
 * without a view, every group is visible.
 */
function readVisibility({ helper }: PdfDocument): (group: PdfDictionary) => boolean {
  const view = helper.catalog.getDictionary("OCProperties")?.getDictionary("D");
  // The sets hold the dictionaries themselves, not the references, because groups are compared by
  // identity.
  const [on, off] = ["ON", "OFF"].map(
    (key) => new Set(view?.getArray(key)?.elements.map(dereference)),
  );
  const isOn = view?.getName("BaseState") !== "OFF";
  return (group) => !off.has(group) && (isOn || on.has(group));
}

/**
 * Takes the group out of both lists before adding it to one: left in "OFF", it would stay hidden
 * whatever "ON" says.
 */
export function showGroup(document: PdfDocument, group: PdfDictionary, isVisible: boolean): void {
  const view = viewOf(document);
  for (const key of ["ON", "OFF"]) {
    const listed = arrayOf(view, key);
    // Runs over a copy, as the loop removes from the list.
    for (const element of [...listed.elements]) {
      if (dereference(element) === group) listed.remove(element);
    }
  }
  arrayOf(view, isVisible ? "ON" : "OFF").add(new PdfReferenceHolder(group));
  group.setBoolean("Visible", isVisible);
}

/**
 * Appends without looking, so callers must pass a group only once.
 */
function listGroup(document: PdfDocument, group: PdfDictionary, isVisible: boolean): void {
  const view = viewOf(document);
  arrayOf(propertiesOf(document), "OCGs").add(new PdfReferenceHolder(group));
  arrayOf(view, "Order").add(new PdfReferenceHolder(group));
  arrayOf(view, isVisible ? "ON" : "OFF").add(new PdfReferenceHolder(group));
}

function propertiesOf({ helper: { catalog } }: PdfDocument): PdfDictionary {
  return (
    catalog.getDictionary("OCProperties") ?? catalog.addItems("OCProperties", new PdfDictionary())
  );
}

/** How readers show the groups when the document is opened. */
function viewOf(document: PdfDocument): PdfDictionary {
  const properties = propertiesOf(document);
  const present = properties.getDictionary("D");
  // A view that is there stays as it is; only a new one gets the print entry below.
  if (present) return present;
  const printed = new PdfDictionary();
  printed.addItems("Category", new PdfArray([new PdfName("Print")]));
  printed.addItems("OCGs", new PdfArray());
  printed.setName("Event", "Print");
  const view = properties.addItems("D", new PdfDictionary());
  view.setString("Name", "Layers");
  view.addItems("AS", new PdfArray([printed]));
  return view;
}

/**
 * Adds a missing list to the dictionary, so what callers append to it is kept there.
 */
function arrayOf(dictionary: PdfDictionary, key: string): PdfArray {
  return dictionary.getArray(key) ?? dictionary.addItems(key, new PdfArray());
}
