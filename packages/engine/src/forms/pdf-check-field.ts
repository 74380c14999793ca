// ISO 32000-2, 12.7: check boxes and radio buttons.

import { PdfAppearance } from "../annotations/pdf-appearance.ts";
import { type PdfDictionary, PdfName } from "../primitives/index.ts";
import { nameSign, type PdfCheckBoxStyle, readSign } from "./check-sign.ts";
import { drawButtonState, hasAppearance, hasRoom, listStates } from "./field-appearance.ts";
import { switchButtons } from "./field-rules.ts";
import { type FieldState, PdfField } from "./pdf-field.ts";
import { PdfFieldItem } from "./pdf-field-item.ts";

/** A button that is on or off: a check box, or one of a radio group. */
export class PdfCheckFieldItem extends PdfFieldItem {
  readonly #fallbackState: string;

  /** @internal The fallback names the state of a button that has no appearance yet. */
  constructor(field: PdfField, dictionary: PdfDictionary, fallbackState: string) {
    super(field, dictionary);
    this.#fallbackState = fallbackState;
  }

  /** What the field's value is while the button is on. */
  get value(): string {
    return PdfName.decodeName(this.onState);
  }

  /** The sign that the button shows while it is on. */
  get sign(): PdfCheckBoxStyle {
    return nameSign(readSign(this.dictionary));
  }

  /** @internal The state's name as the file has it. */
  get onState(): string {
    return findOnState(this.dictionary) ?? this.#onlyState ?? this.#fallbackState;
  }

  /** @internal */
  get isOn(): boolean {
    const state = this.dictionary.getName("AS");
    if (state !== undefined) return state !== "Off";
    const value = this.field.getValue("V");
    return value instanceof PdfName && value.value === this.onState;
  }

  set isOn(isOn: boolean) {
    const state = isOn ? this.onState : "Off";
    if (this.dictionary.getName("AS") !== state) this.dictionary.setName("AS", state);
  }

  /** @internal Draws both states if the button has no appearance, none for being on, or one that is out of date. */
  updateAppearance({ isChanged, isOutdated }: FieldState): void {
    const { dictionary, onState, isOn } = this;
    const isDrawn = isChanged
      ? listStates(dictionary).includes(onState)
      : hasAppearance(dictionary);
    if ((isDrawn && !isOutdated) || !hasRoom(dictionary)) return;
    this.isOn = isOn;
    const { form } = this.field;
    new PdfAppearance(dictionary).normal = new Map([
      [onState, drawButtonState(dictionary, form, true)],
      ["Off", drawButtonState(dictionary, form, false)],
    ]);
  }

  /** Any value but "Off" means the button if the field has no other. */
  get #onlyState(): string | undefined {
    const value = this.field.widgets.length === 1 && this.field.getValue("V");
    return value instanceof PdfName && value.value !== "Off" ? value.value : undefined;
  }
}

function findOnState(widget: PdfDictionary): string | undefined {
  const shown = widget.getName("AS");
  const states = listStates(widget).filter((state) => state !== "Off");
  if (states.length > 0) return shown && states.includes(shown) ? shown : states[0];
  return shown === "Off" ? undefined : shown;
}

/** A field whose value is the name of the state that its buttons are in. */
export abstract class PdfCheckField extends PdfField {
  declare readonly widgets: readonly PdfCheckFieldItem[];

  /** The sign of the first button. */
  get style(): PdfCheckBoxStyle {
    return this.widgets[0].sign;
  }

  /** @internal */
  override updateAppearance(state: FieldState): boolean {
    for (const button of this.widgets) button.updateAppearance(state);
    return true;
  }

  /** Switches one button, and those that go with it. An index of -1 turns all off. */
  protected switchButton(index: number, isOn: boolean, inUnison: boolean): void {
    const values = this.widgets.map(({ onState }) => onState);
    const states = switchButtons(values, index, isOn, inUnison);
    for (const [each, button] of this.widgets.entries()) button.isOn = states[each];
    this.setValue("V", isOn ? new PdfName(values[index]) : undefined);
    // A node above the field may have a value too.
    if (!isOn && this.getValue("V")) this.setValue("V", new PdfName("Off"));
  }
}
