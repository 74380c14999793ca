/*
 * Checks without a browser how annotations are read from a PDF, changed, undone and written back.
 * For each test a small file with seven odd annotations is read through a worker and a plugin that
 * are plain objects: the first does the reading in place, the second notes which annotations it is
 * told to hide. The tests change annotations and compare the places hidden, the objects that a
 * save writes and the entries read back from it. `save` applies the collected changes to a fresh
 * copy of the file, so it can be called at any point of a test.
 */
import { PdfDocument, PdfPoint, PdfRectangle } from "@paperlon/engine";
import { beforeEach, expect, test } from "vitest";
import { buildFile } from "../../../tools/testing/build-file.ts";
import type { Annotation } from "../src/annotations/annotation.ts";
import { DocumentAnnotations } from "../src/annotations/document-annotations.ts";
import { readAnnotations, writeAnnotations } from "../src/annotations/file-annotations.ts";
import { StickyNoteAnnotation } from "../src/annotations/sticky-note-annotation.ts";
import { TextMarkupAnnotation } from "../src/annotations/text-markup-annotation.ts";
import type { DocumentWorker } from "../src/document/document-worker.ts";
import type { PdfViewerPlugin } from "../src/document/pdf-viewer-plugin.ts";
import { ChangeTracker } from "../src/history.ts";

/** The objects from 5 on. */
const odd = [
  "/Subtype/Link/Rect[0 0 9 9]",
  "/Subtype/Highlight/Rect[10 70 60 80]/CA 7/Contents(why?)/T(Ann)",
  "/Subtype/Underline/Rect[10 50 60 60]/F 644/C[0 0 1]",
  "/Subtype/Text/Rect[70 80 70 80]/Contents(old)/F 540/Name/Help",
  "/Subtype/Text/Rect[70 20 90 40]/F 2",
  "/Subtype/Squiggly/Rect[70 20 90 40]/F 32",
  "/Subtype/Text/Rect[70 80 90 100]/IRT 8 0 R",
];

/**
 * The odd entries become objects 5 to 11 and stand in the page's /Annots in the same order, so a
 * place in that array is the object number less 5. The tests use both: the first note is object 8
 * and place 3.
 */
const file = buildFile([
  "<</Type/Catalog/Pages 2 0 R>>",
  "<</Type/Pages/Kids[3 0 R 4 0 R]/Count 2/MediaBox[0 0 100 100]>>",
  `<</Type/Page/Parent 2 0 R/Annots[${odd.map((_, index) => `${index + 5} 0 R`).join(" ")}]>>`,
  "<</Type/Page/Parent 2 0 R>>",
  ...odd.map((entries) => `<</Type/Annot${entries}>>`),
]);

let history: ChangeTracker;
let annotations: DocumentAnnotations;
let hiddenPlaces: readonly number[];

beforeEach(async () => {
  const held = new PdfDocument({ inputBytes: file });
  // Whatever task is asked for, this reads the annotations. The clone stands for the way between
  // threads: it throws on a function and drops classes, as posting a message would.
  const worker = {
    call: async (_: string, pageNumber: number) => {
      return structuredClone(readAnnotations(held, pageNumber));
    },
  };
  const plugin = {
    hideAnnotations: (_: object, __: number, places: readonly number[]) => {
      hiddenPlaces = places;
    },
  };
  history = new ChangeTracker();
  // The 2 agrees with the file's two pages; a note for page 3 is refused further down.
  annotations = new DocumentAnnotations(
    history,
    { ask: (question: (worker: unknown) => unknown) => question(worker) } as DocumentWorker,
    plugin as PdfViewerPlugin,
    2,
  );
  await annotations.read(1);
});

function save(): Uint8Array {
  const document = new PdfDocument({ inputBytes: file });
  writeAnnotations(document, structuredClone(annotations.changes));
  return document.saveSync();
}

/** The numbers of the file's objects that a save has written anew. */
function writtenObjects(): number[] {
  // A save leaves the file's bytes as they are and appends to them, so only what follows the old
  // length is searched. Latin-1 gives one character per byte and fails on none.
  const update = new TextDecoder("latin1").decode(save().subarray(file.length));
  const numbers = Array.from(update.matchAll(/(\d+) 0 obj/g), ([, number]) => Number(number));
  // Objects from 12 on are new to the file, such as those of added annotations, and are left out.
  return numbers.filter((number) => number < 5 + odd.length);
}

function shownEntries(document = new PdfDocument({ inputBytes: save() })) {
  return readAnnotations(document, 1).map(({ entries }) => entries);
}

test("reads what is to be seen, however odd it is, and writes none of it", () => {
  const common = { opacity: 1, text: "", author: "", subject: "" };
  // Boxes are measured from the top of the page, PDF rectangles from its bottom: on a page 100
  // high, Rect[10 70 60 80] gives y = 100 - 80 = 20 and a height of 10.
  const box = (...[x, y, width, height]: number[]) => ({ boxes: [{ x, y, width, height }] });
  // Three of the seven are seen: the link, the two with the flags 2 and 32, and the reply are
  // passed over. Flags of 644 contain the bit 128 that locks an annotation, 540 doesn't. An
  // opacity of 7 becomes 1, and the note's empty rectangle a box of 20 by 20.
  expect(annotations.on(1).map(({ isLocked, state }) => ({ isLocked, ...state.entries }))).toEqual([
    {
      ...common,
      type: "highlight",
      ...box(10, 20, 50, 10),
      color: "#ffff00",
      isLocked: false,
      text: "why?",
      author: "Ann",
    },
    { ...common, type: "underline", ...box(10, 40, 50, 10), color: "#0000ff", isLocked: true },
    {
      ...common,
      type: "stickyNote",
      ...box(70, 20, 20, 20),
      color: "#ffd700",
      isLocked: false,
      text: "old",
      icon: "help",
      isHanging: true,
    },
  ]);
  // The plugin is told to hide the note from the start; a mark joins it only when it is changed or
  // removed.
  expect(hiddenPlaces).toEqual([3]);
  expect(save()).toEqual(file);
});

const line = { pageNumber: 1, bounds: new PdfRectangle(10, 60, 50, 12) };
const newMark = new TextMarkupAnnotation("squiggly", [line]);
newMark.color = "#ff0000";
newMark.opacity = 0.4;
newMark.text = "look";
newMark.subject = "draft";
const newNote = new StickyNoteAnnotation("key", 1, new PdfPoint(9, 8), "hello");
newNote.color = "#00ff00";
newNote.author = "Zoë";

test.each<{
  what: string;
  change: (mark: Annotation, locked: Annotation, note: Annotation) => void;
  hidden: number[];
  written: number[];
  seen: object;
}>([
  {
    what: "a mark's colour",
    change: (mark) => {
      mark.color = "#00ff00";
    },
    hidden: [1, 3],
    written: [6],
    seen: { 0: { color: "#00ff00", opacity: 1 } },
  },
  {
    what: "an opacity out of range",
    // Opacity is kept within 0 and 1, so -1 ends up as 0.
    change: (mark) => {
      mark.opacity = -1;
    },
    hidden: [1, 3],
    written: [6],
    seen: { 0: { color: "#ffff00", opacity: 0 } },
  },
  {
    what: "what is said about a mark",
    change: (mark) => {
      mark.text = "because";
      mark.author = "Ben";
      mark.subject = "final";
    },
    hidden: [1, 3],
    written: [6],
    seen: { 0: { text: "because", author: "Ben", subject: "final", color: "#ffff00" } },
  },
  {
    what: "a note's place and text",
    change: (_, __, note) => {
      note.position = new PdfPoint(5, 6);
      note.text = "new";
    },
    hidden: [3],
    written: [8],
    seen: { 2: { boxes: [{ x: 5, y: 6, width: 20, height: 20 }], text: "new", isHanging: true } },
  },
  {
    what: "nothing of a locked one",
    change: (_, locked) => {
      locked.color = "#00ff00";
      annotations.remove(locked);
    },
    hidden: [3],
    written: [],
    seen: { length: 3 },
  },
  {
    what: "two removed ones",
    // The reply at place 6 goes with its note, object 8. Only the page, object 3, is written, as
    // its /Annots is what gets shorter.
    change: (mark, _, note) => {
      annotations.remove(mark);
      annotations.remove(note);
    },
    hidden: [1, 3, 6],
    written: [3],
    seen: { length: 1, 0: { type: "underline" } },
  },
  {
    what: "new ones",
    // New annotations have no place in the file yet, so nothing more is hidden. The page is
    // written for its longer /Annots, and `writtenObjects` leaves the new objects out.
    change: () => {
      annotations.add(newMark);
      annotations.add(newNote);
    },
    hidden: [3],
    written: [3],
    seen: {
      length: 5,
      3: {
        type: "squiggly",
        boxes: [line.bounds],
        color: "#ff0000",
        opacity: 0.4,
        text: "look",
        subject: "draft",
      },
      4: {
        icon: "key",
        boxes: [{ x: 9, y: 8, width: 13, height: 18 }],
        text: "hello",
        author: "Zoë",
      },
    },
  },
])("writes $what, and nothing once it is undone", ({ change, hidden, written, seen }) => {
  const [mark, locked, note] = annotations.on(1);
  change(mark, locked, note);
  expect([hiddenPlaces, writtenObjects()]).toEqual([hidden, written]);
  const entries = shownEntries();
  // Spreading the array gives an object with the keys 0, 1 and so on, so that `seen` can name a
  // few entries and the length and say nothing of the rest.
  expect({ ...entries, length: entries.length }).toMatchObject(seen);
  // A change may have made several steps, such as two removals, so this undoes until nothing is
  // left. The save must then equal the file to the byte.
  while (history.canUndo) history.undo();
  expect([hiddenPlaces, save()]).toEqual([[3], file]);
  while (history.canRedo) history.redo();
  expect(shownEntries()).toEqual(entries);
});

test("takes nothing that would have every save fail", () => {
  const nowhere = new PdfPoint(Number.NaN, 0);
  annotations.add(new StickyNoteAnnotation("key", 3, new PdfPoint(9, 8)));
  annotations.add(new StickyNoteAnnotation("key", 1, nowhere));
  const [mark, , note] = annotations.on(1);
  note.position = nowhere;
  mark.opacity = Number.NaN;
  // None of the four attempts has entered the history, and the save still works and adds nothing.
  expect([history.canUndo, save()]).toEqual([false, file]);
});

test("brings a new note back that was still dragged when it was undone", () => {
  const note = new StickyNoteAnnotation("key", 1, new PdfPoint(9, 8));
  annotations.add(note);
  history.undo();
  // The note is out of the document here, so this move is no step of the history. Redo restores
  // the place that the note had when it was added.
  note.position = new PdfPoint(20, 20);
  history.redo();
  expect([annotations.changes.length, note.position]).toEqual([1, new PdfPoint(9, 8)]);
});

test("tells an application of what readers do to its note, and of what they undo", () => {
  const note = new StickyNoteAnnotation("key", 1, new PdfPoint(9, 8), "hello");
  annotations.add(note);
  const heard: string[] = [];
  note.addListener(() => heard.push(`${note.icon} ${note.text} ${note.position.x}`));
  // The change is made through what `on` returns, where the new note comes last, and must reach
  // the listener on the application's object.
  annotations.on(1).at(-1)!.text = "bye";
  note.position = new PdfPoint(20, 8);
  // Undo takes back the move alone, so the text is still "bye" in the third message.
  history.undo();
  expect(heard).toEqual(["key bye 9", "key bye 20", "key bye 9"]);
});
