import { switchButtons } from "@paperlon/engine";
import { ChangeNotifier } from "../change-notifier.ts";
import type { ChangeTracker } from "../history.ts";
import { toRectangle } from "../layout/box.ts";
import type {
  ButtonFacts,
  ChoiceFacts,
  FieldChange,
  FieldFacts,
  TextFacts,
  WidgetFacts,
} from "./field-facts.ts";
import { findChange } from "./find-change.ts";

/** A form field and its value, which is the same wherever the field shows. */
abstract class PdfFormFieldBase<Facts extends FieldFacts, Value> extends ChangeNotifier {
  readonly facts: Facts;
  readonly #history: ChangeTracker;
  readonly #original: Value;
  #value: Value;

  constructor(facts: Facts, value: Value, history: ChangeTracker) {
    super();
    this.facts = facts;
    this.#history = history;
    this.#original = value;
    this.#value = value;
  }

  readonly getValue = (): Value => this.#value;

  /** What a save has to write; undefined while the field has the value of its file. */
  get change(): FieldChange | undefined {
    if (this.#value === this.#original) return undefined;
    return { index: this.facts.index, value: this.describe(this.#value) };
  }

  protected abstract describe(value: Value): FieldChange["value"];

  /** Changes the value at one of the places where the field shows, as one step that can be undone. */
  protected setValue(value: Value, widget: number): void {
    const before = this.#value;
    if (this.facts.readOnly || value === before) return;
    const apply = (each: Value) => {
      this.#value = each;
      this.notifyListeners();
    };
    apply(value);
    const place = this.facts.widgets[widget];
    this.#history.addChange({
      undo: () => apply(before),
      redo: () => apply(value),
      thing: { pageNumber: place.pageNumber, findBounds: () => toRectangle(place) },
    });
  }
}

export class PdfTextFormField extends PdfFormFieldBase<TextFacts, string> {
  constructor(facts: TextFacts, history: ChangeTracker) {
    // With line breaks as browsers give them back: any others would look like a change.
    super(facts, facts.text.replace(/\r\n?|\n/g, facts.isMultiline ? "\n" : ""), history);
  }

  /** Takes of what is new in the text as much as there is room for. What was there before stays. */
  setText(text: string, widget: number): void {
    const letters = Array.from(text);
    const { maxLength } = this.facts;
    if (maxLength > 0 && letters.length > maxLength) {
      const [start, end] = findChange(Array.from(this.getValue()), letters);
      const surplus = Math.min(end - start, letters.length - maxLength);
      letters.splice(end - surplus, surplus);
    }
    this.setValue(letters.join(""), widget);
  }

  protected override describe(text: string): string {
    return text;
  }
}

/** Check boxes or radio buttons of one name, and which of them are on. */
export class PdfButtonFormField extends PdfFormFieldBase<ButtonFacts, readonly boolean[]> {
  constructor(facts: ButtonFacts, history: ChangeTracker) {
    super(facts, facts.states, history);
  }

  /** Does what a tap on a button does: only a check box can be turned off that way. */
  press(button: number): void {
    const { kind, values, inUnison } = this.facts;
    const isOn = this.getValue()[button];
    if (isOn && kind === "radioButton") return;
    this.setValue(switchButtons(values, button, !isOn, inUnison), button);
  }

  protected override describe(states: readonly boolean[]): number {
    return states.indexOf(true);
  }
}

/** A combo or list box, and the positions of what is chosen in it. */
export class PdfChoiceFormField extends PdfFormFieldBase<ChoiceFacts, readonly number[]> {
  constructor(facts: ChoiceFacts, history: ChangeTracker) {
    super(facts, facts.selected, history);
  }

  select(options: readonly number[], widget: number): void {
    const present = this.getValue();
    const isSame =
      options.length === present.length && options.every((option) => present.includes(option));
    if (!isSame) this.setValue(options, widget);
  }

  protected override describe(options: readonly number[]): readonly number[] {
    return options;
  }
}

export type PdfFormField = PdfTextFormField | PdfButtonFormField | PdfChoiceFormField;

export function createField(facts: FieldFacts, history: ChangeTracker): PdfFormField {
  switch (facts.kind) {
    case "text":
      return new PdfTextFormField(facts, history);
    case "checkBox":
    case "radioButton":
      return new PdfButtonFormField(facts, history);
    default:
      return new PdfChoiceFormField(facts, history);
  }
}

/** One of the places where a field shows. */
export interface FormWidget {
  readonly field: PdfFormField;
  /** The position among the field's places. */
  readonly index: number;
  readonly facts: WidgetFacts;
  /** What its element is called in the page. */
  readonly id: string;
}
