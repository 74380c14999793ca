/*
 * Paints the background colours of a page's fields as SVG shapes in a layer of their own, once the
 * renderer has stopped painting those fields.
 */
import { useSyncExternalStore } from "react";
import { type PageLayerProps, PointsBox } from "../document/page-layer.tsx";
import type { DocumentForm } from "./document-form.ts";

interface FieldBackgroundsProps extends PageLayerProps {
  readonly form: DocumentForm;
}

/** What a page's fields have behind their values. Drawings lie between the two, as they do in a saved file. */
export function FieldBackgrounds({ form, geometry, hidden, children }: FieldBackgroundsProps) {
  const widgets = useSyncExternalStore(form.subscribe, () => form.widgetsOn(geometry.pageNumber));
  // Testing the first of these for being hidden is enough below, as the form hides all its places
  // on a page in one call.
  const colored = widgets.filter(({ facts }) => facts.look.backColor);
  return (
    <>
      {children}
      {colored.length > 0 && hidden.includes(colored[0].facts.place) && (
        <PointsBox geometry={geometry}>
          <svg {...geometry.size} aria-hidden="true">
            {colored.map(({ id, field, facts: { x, y, width, height, look } }) => {
              const fill = look.backColor;
              if (field.facts.kind !== "radioButton") {
                return <rect key={id} {...{ x, y, width, height, fill }} />;
              }
              // At 10, 10 with a size of 30 by 20, the circle has its middle at 25, 20 and a
              // radius of 10, like the button above it.
              const [cx, cy] = [x + width / 2, y + height / 2];
              return <circle key={id} {...{ cx, cy, fill }} r={Math.min(width, height) / 2} />;
            })}
          </svg>
        </PointsBox>
      )}
    </>
  );
}
