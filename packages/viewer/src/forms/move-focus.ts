import type { KeyboardEvent } from "react";
import { flushSync } from "react-dom";
import { takers } from "../hands.ts";
import { toRectangle } from "../layout/box.ts";
import type { Viewer } from "../viewer.ts";
import type { DocumentForm } from "./document-form.ts";
import type { FormWidget } from "./form-fields.ts";

/**
 * Lets the Tab key lead from the viewer to what is in sight, and from there to the next field also
 * when its page has no elements yet. All else is the browser's.
 */
export function moveFocus(
  event: KeyboardEvent<HTMLElement>,
  form: DocumentForm,
  viewer: Viewer,
): void {
  if (event.key !== "Tab" || event.altKey || event.ctrlKey || event.metaKey) return;
  const target = event.target as HTMLElement;
  const isBack = event.shiftKey;
  const isStart = target === event.currentTarget;
  if (isStart && isBack) return;

  const elements = Array.from(event.currentTarget.querySelectorAll<HTMLElement>(takers));
  const present = elements.filter((each) => each.tabIndex >= 0 && !each.matches(":disabled"));
  if (isBack) present.reverse();
  /** How many pages further on something is. */
  const distance = (pageNumber: number) => {
    const ahead = pageNumber - (isStart ? viewer.pageNumber : pageOf(target));
    return isBack ? -ahead : ahead;
  };
  const next = isStart
    ? present.find((element) => distance(pageOf(element)) >= 0)
    : present[present.indexOf(target) + 1];

  const isAbsent = ({ facts, id }: FormWidget) =>
    distance(facts.pageNumber) >= (isBack ? 1 : 0) && !document.getElementById(id);
  const absent = isBack ? form.order.findLast(isAbsent) : form.order.find(isAbsent);
  const isNearer = absent && (!next || distance(absent.facts.pageNumber) < distance(pageOf(next)));
  if (isNearer) {
    event.preventDefault();
    const { pageNumber, pageRotation } = absent.facts;
    const geometry = viewer.findPageGeometry(pageNumber, pageRotation);
    // The next key is meant for that field, however long its page takes.
    flushSync(() => {
      viewer.reveal(toRectangle(absent.facts), geometry);
      viewer.cover(geometry);
    });
    enter(document.getElementById(absent.id));
  } else if (isStart && next) {
    event.preventDefault();
    enter(next);
  }
}

/** Moves the focus as the key does by itself: what is typed then takes the place of a whole line. */
function enter(element: HTMLElement | null): void {
  element?.focus({ preventScroll: true });
  if (element instanceof HTMLInputElement) element.select();
}

function pageOf(element: HTMLElement): number {
  return Number(element.closest<HTMLElement>("[data-page]")?.dataset.page);
}
