import { keyboard } from "@paperlon/platform";
import { memo, useEffect, useEffectEvent, useLayoutEffect, useSyncExternalStore } from "react";
import { type PageLayerProps, PointsBox } from "../document/page-layer.tsx";
import { toRectangle } from "../layout/box.ts";
import { ButtonView } from "./button-view.tsx";
import { ChoiceView } from "./choice-view.tsx";
import type { DocumentForm } from "./document-form.ts";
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
    if (focused) viewer.reveal(toRectangle(focused.facts), geometry);
  };
  const onKeyboard = useEffectEvent(reveal);
  useEffect(() => keyboard.subscribe(() => onKeyboard()), []);
  useLayoutEffect(() => {
    if (!form.awaited || !widgets.includes(form.awaited)) return;
    document.getElementById(form.awaited.id)?.focus({ preventScroll: true });
    form.awaited = undefined;
  }, [form, widgets]);
  return (
    <PointsBox geometry={geometry}>
      {/* In a form, the phone's keyboard has a key that leads to the next field. */}
      <form
        noValidate
        autoComplete="off"
        onFocus={() => {
          if (!viewer.hands.isDown) reveal();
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
