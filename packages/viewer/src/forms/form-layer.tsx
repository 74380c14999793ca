import { PdfRectangle } from "@paperlon/engine";
import { keyboard } from "@paperlon/platform";
import { memo, useEffect, useEffectEvent, useRef, useSyncExternalStore } from "react";
import { type PageLayerProps, PointsBox } from "../document/page-layer.tsx";
import { toRectangle } from "../layout/box.ts";
import type { PageGeometry } from "../layout/page-geometry.ts";
import type { Viewer } from "../viewer.ts";
import { ButtonView } from "./button-view.tsx";
import { ChoiceView } from "./choice-view.tsx";
import type { DocumentForm } from "./document-form.ts";
import { findCaret } from "./find-caret.ts";
import { type FormWidget, PdfButtonFormField, PdfTextFormField } from "./form-fields.ts";
import { TextView } from "./text-view.tsx";

interface FormLayerProps extends PageLayerProps {
  readonly form: DocumentForm;
}

/** The fields of one page, to be filled in over it. */
export function FormLayer(props: FormLayerProps) {
  const { form, geometry, hidden, children } = props;
  useEffect(() => form.load(), [form]);
  const widgets = useSyncExternalStore(form.subscribe, () => form.widgetsOn(geometry.pageNumber));
  return (
    <>
      {children}
      {widgets.length > 0 && hidden.includes(widgets[0].facts.place) && (
        <Fields {...props} widgets={widgets} />
      )}
    </>
  );
}

function Fields(props: FormLayerProps & { readonly widgets: readonly FormWidget[] }) {
  const { form, viewer, geometry, widgets } = props;
  /** Keeps what has the focus in sight, also above the phone's keyboard. */
  const reveal = () => {
    const focused = widgets.find(({ id }) => id === document.activeElement?.id);
    if (!focused) return;
    // The field first: its text may have room beside what it shows.
    const revealCaret = locateCaret(viewer, geometry);
    viewer.reveal(toRectangle(focused.facts), geometry);
    revealCaret?.();
  };
  const onCovered = useEffectEvent(() => {
    // Who has left the field to read elsewhere stays there.
    const { top, bottom } = document.activeElement!.getBoundingClientRect();
    if (bottom > 0 && top < innerHeight) reveal();
  });
  useEffect(() => {
    const measure = () => innerHeight - keyboard.getHeight();
    let room = measure();
    return keyboard.subscribe(() => {
      const before = room;
      room = measure();
      if (room < before) onCovered();
    });
  }, []);
  /** Whether the window has lost the focus, and not the field in it. */
  const isElsewhere = useRef(false);
  /** Where the caret was last: any key may tell of it once more. */
  const caret = useRef("");
  return (
    <PointsBox geometry={geometry}>
      {/* In a form, the phone's keyboard has a key that leads to the next field. */}
      <form
        noValidate
        autoComplete="off"
        onBlur={({ target }) => {
          isElsewhere.current = target === document.activeElement;
        }}
        onFocus={() => {
          // Who comes back from another window or a list reads on where that was.
          const isBack = isElsewhere.current || form.openList !== undefined;
          if (!isBack && !viewer.hands.isDown) reveal();
          isElsewhere.current = false;
        }}
        onInput={({ nativeEvent }) => {
          // A tap on a button is no typing.
          if (nativeEvent instanceof InputEvent) reveal();
        }}
        onSelect={({ target }) => {
          const { id, selectionStart, selectionEnd } = target as HTMLInputElement;
          const place = `${id} ${selectionStart} ${selectionEnd}`;
          const isMoved = place !== caret.current;
          caret.current = place;
          if (isMoved && !viewer.hands.isDown) locateCaret(viewer, geometry)?.();
        }}
        onSubmit={(event) => event.preventDefault()}
      >
        {widgets.map((widget) => (
          <FieldView key={widget.id} widget={widget} form={form} />
        ))}
      </form>
    </PointsBox>
  );
}

/**
 * Finds the caret of the text that has the focus, as long as nothing has moved the pages. Returns how to bring
 * it into sight, with some of the text before it.
 */
function locateCaret(viewer: Viewer, geometry: PageGeometry): (() => void) | undefined {
  const field = document.activeElement;
  const isText = field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement;
  if (!isText || field.selectionEnd === null) return undefined;
  const { left, right, top, bottom } = findCaret(field);
  const locate = (start: number) => {
    const corner = new MouseEvent("", { clientX: start, clientY: top });
    const opposite = new MouseEvent("", { clientX: right, clientY: bottom });
    return PdfRectangle.around([corner, opposite].map((event) => viewer.locate(event, geometry)));
  };
  const { width } = viewer.viewportSize;
  const [caret, surroundings] = [locate(left), locate(left - width / 3)];
  return () => {
    const place = viewer.find(caret, geometry);
    const isAside = place.x < 0 || place.right > width;
    viewer.reveal(isAside ? surroundings : caret, geometry);
  };
}

interface FieldViewProps {
  readonly widget: FormWidget;
  readonly form: DocumentForm;
}

/** Each shows its own field's changes, so that typing costs as much on a page of thousands. */
const FieldView = memo(function FieldView(props: FieldViewProps) {
  const { widget, form } = props;
  const { field } = widget;
  if (field instanceof PdfTextFormField) return <TextView field={field} widget={widget} />;
  if (field instanceof PdfButtonFormField) return <ButtonView field={field} widget={widget} />;
  return <ChoiceView field={field} widget={widget} form={form} />;
});
