import {
  type IPdfPrimitive,
  PdfArray,
  PdfDictionary,
  PdfNull,
  PdfReference,
  PdfReferenceHolder,
  type PdfSaveHook,
  PdfStream,
} from "../primitives/index.ts";
import type { PdfCrossTable } from "./pdf-cross-table.ts";

/** Which indirect objects a save writes, and the numbers they are written with. */
export interface SavedObjects {
  readonly references: ReadonlyMap<IPdfPrimitive, PdfReference>;
  /** One above the highest number in use. */
  readonly size: number;
  /** The first number from a given one on that a further object may have. */
  freeNumber(from: number): number;
  getReference(holder: PdfReferenceHolder): PdfReference;
}

/** Everything that the trailer leads to, numbered from 1 in the order it is met. */
export function reachableObjects(trailer: PdfDictionary): SavedObjects {
  const references = new Map<IPdfPrimitive, PdfReference>();
  const missing = new PdfNull();
  const target = ({ object }: PdfReferenceHolder) =>
    !object || (object instanceof PdfDictionary && object.isSkip) ? missing : object;
  const add = (holder: PdfReferenceHolder) => {
    const object = target(holder);
    if (!references.has(object)) {
      references.set(object, new PdfReference(references.size + 1, 0));
    }
  };
  eachHolder(trailer, add);
  // The loop also meets what is added while it runs.
  for (const object of references.keys()) eachHolder(object, add);
  return {
    references,
    size: references.size + 1,
    freeNumber: (from) => from,
    getReference: (holder) => references.get(target(holder))!,
  };
}

/** What an update has to write: the changed objects of the file, and the new ones they lead to. */
export function changedObjects(table: PdfCrossTable): SavedObjects {
  const { objects } = table;
  const references = new Map<IPdfPrimitive, PdfReference>();
  for (const { object, reference, isNew } of objects.values()) {
    if (!isNew && isContainer(object) && object.changed) references.set(object, reference);
  }
  const addNew = (holder: PdfReferenceHolder) => {
    const { reference } = holder;
    const info = reference ? objects.withNumber(reference.objNum) : objects.lookFor(holder.object!);
    if (info ? info.isNew : !reference) {
      const object = info?.object ?? holder.object!;
      references.set(object, table.getReference(object));
    }
  };
  eachHolder(table.trailer, addNew);
  for (const object of references.keys()) eachHolder(object, addNew);
  for (const object of references.keys()) {
    if (object instanceof PdfDictionary && object.isSkip) references.delete(object);
  }
  return {
    references,
    size: table.nextObjectNumber,
    freeNumber: (from) => table.freeNumber(from),
    getReference: (holder) => holder.reference ?? table.getReference(holder.object!),
  };
}

/**
 * Lets the objects that will be written prepare themselves, and returns them. Hooks may change any
 * object and bring new ones, so the selection is made again until it holds none whose hooks have not
 * run. The final hooks come last, and once more if they brought in others.
 */
export function prepareObjects(select: () => SavedObjects, catalog: PdfDictionary): SavedObjects {
  const done = new Set<PdfSaveHook>();
  for (let isFinished = false; ; ) {
    const saved = select();
    const hooks = new Set<PdfSaveHook>();
    const finalHooks = new Set<PdfSaveHook>();
    const collect = (dictionary: PdfDictionary) => {
      for (const hook of dictionary.beginSaveHooks) if (!done.has(hook)) hooks.add(hook);
      for (const hook of dictionary.finalSaveHooks) finalHooks.add(hook);
    };
    eachDictionary(catalog, collect);
    for (const object of saved.references.keys()) eachDictionary(object, collect);
    if (hooks.size > 0) isFinished = false;
    else if (isFinished || finalHooks.size === 0) return saved;
    else isFinished = true;
    for (const hook of isFinished ? finalHooks : hooks) {
      done.add(hook);
      hook();
    }
  }
}

function isContainer(value: IPdfPrimitive): value is PdfArray | PdfDictionary {
  return value instanceof PdfDictionary || value instanceof PdfArray;
}

/** Meets the references held anywhere in an object, without following them. */
function eachHolder(value: IPdfPrimitive, visit: (holder: PdfReferenceHolder) => void): void {
  if (value instanceof PdfReferenceHolder) visit(value);
  else if (value instanceof PdfArray) for (const item of value.elements) eachHolder(item, visit);
  else if (value instanceof PdfDictionary) {
    for (const [key, item] of value.entries()) {
      // A stream is written with a length of its own.
      if (key !== "Length" || !(value instanceof PdfStream)) eachHolder(item, visit);
    }
  }
}

function eachDictionary(value: IPdfPrimitive, visit: (dictionary: PdfDictionary) => void): void {
  if (value instanceof PdfArray) for (const item of value.elements) eachDictionary(item, visit);
  else if (value instanceof PdfDictionary) {
    visit(value);
    for (const [, item] of value.entries()) eachDictionary(item, visit);
  }
}
