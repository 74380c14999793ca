/*
 * Checks the undo history through a single text variable, whose writes record how to take them
 * back. Undoing and redoing call the same `write`, so changes reach the tracker while it is
 * replaying, and it must not count those as new ones. The later tests cover a controller that
 * switches between histories, and the keyboard shortcuts.
 */
import { beforeEach, expect, test } from "vitest";
import { ChangeTracker, UndoHistoryController } from "../src/history.ts";

let history: ChangeTracker;
let text: string;

beforeEach(() => {
  history = new ChangeTracker();
  text = "";
});

/** Changes the text, and records that, also while a change is taken back. */
function write(value: string): void {
  const old = text;
  text = value;
  history.addChange({ undo: () => write(old), redo: () => write(value) });
}

test("takes changes back and makes them again, until another one is made", () => {
  write("a");
  write("ab");
  history.undo();
  expect([text, history.canUndo, history.canRedo]).toEqual(["a", true, true]);
  history.undo();
  // Nothing is left to undo here, so this call must do nothing.
  history.undo();
  expect([text, history.canUndo, history.canRedo]).toEqual(["", false, true]);
  history.redo();
  // A new change drops the redo of "ab", so the next redo leaves "ac".
  write("ac");
  history.redo();
  expect([text, history.canRedo]).toEqual(["ac", false]);
});

test("goes on after a change that can't be taken back", () => {
  write("a");
  const fail = () => {
    throw new Error("gone");
  };
  history.addChange({ undo: fail, redo: fail });
  expect(() => history.undo()).toThrow("gone");
  // If the tracker still took itself to be undoing after the throw, this write would go unrecorded
  // and the text would stay "b".
  write("b");
  history.undo();
  expect([text, history.canUndo]).toEqual(["a", true]);
});

test("lets a controller follow one document after the other", () => {
  const controller = new UndoHistoryController();
  const seen: boolean[][] = [];
  controller.addListener(() => seen.push([controller.canUndo, controller.canRedo]));
  controller.follow(history);
  write("a");
  controller.undo();
  controller.follow(new ChangeTracker());
  // The controller has left this history, so its redo adds no fifth entry.
  history.redo();
  expect(seen).toEqual([
    [false, false],
    [true, false],
    [false, true],
    [false, false],
  ]);
});

const press = ([key, code]: string[]) => {
  const event = { key, code, ctrlKey: true, preventDefault() {} };
  history.keyDown(event as KeyboardEvent);
};

// The letter decides before the key's position, as German swaps Z and Y. The position counts where
// the key gives no Latin letter, as in Russian.
test.each([
  { keyboard: "English", undo: ["z", "KeyZ"], redo: ["y", "KeyY"] },
  { keyboard: "German", undo: ["z", "KeyY"], redo: ["y", "KeyZ"] },
  { keyboard: "Russian", undo: ["я", "KeyZ"], redo: ["н", "KeyY"] },
])("undoes and redoes by the keys of a keyboard that is $keyboard", ({ undo, redo }) => {
  write("a");
  press(undo);
  expect(text).toBe("");
  press(redo);
  expect(text).toBe("a");
});

test("undoes nothing where a keyboard has another sign in the place of the letter", () => {
  write("a");
  press([";", "KeyZ"]);
  expect(text).toBe("a");
});
