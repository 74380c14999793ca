/*
 * Shows a bottom sheet with radio buttons and reports each tap to the caller. The sheet keeps its
 * own copy of the choice, because it is rendered by appRouter with the props from the moment it
 * was opened. When it opens, it scrolls to the chosen entry.
 */
import { useLayoutEffect, useRef, useState } from "react";
import { Heading } from "react-aria-components";
import headings from "../../documents/sheets/sheet-heading.module.css";
import { BottomSheet } from "../../elements/bottom-sheet.tsx";
import { Icon } from "../../elements/icons/icon.tsx";
import { appRouter } from "../../navigation/app-router.ts";
import styles from "./choice-sheet.module.css";

/** What is chosen, and how it is shown. */
export type Choice = readonly [value: string, label: string];

interface ChoiceSheetProps {
  title: string;
  choices: readonly Choice[];
  chosen: string;
  /** Hears of each tap. The sheet stays until the user closes it. */
  onChange: (value: string) => void;
}

export function showChoiceSheet(props: ChoiceSheetProps): void {
  appRouter.show(() => <ChoiceSheet {...props} />);
}

function ChoiceSheet({ title, choices, onChange, ...props }: ChoiceSheetProps) {
  // Starts from the caller's value and then goes its own way. Later changes on the caller's side
  // don't reach an open sheet.
  const [chosen, setChosen] = useState(props.chosen);
  const heading = useRef<HTMLHeadingElement>(null);
  // Runs before the browser paints, so the list doesn't visibly jump. It takes the heading's
  // parent for the scrolling element, so the heading must stay a direct child of it.
  useLayoutEffect(() => showChosen(heading.current!.parentElement!), []);
  const choose = (value: string) => {
    setChosen(value);
    onChange(value);
  };
  return (
    <BottomSheet className={styles.sheet}>
      <Heading ref={heading} slot="title" className={`${headings.heading} ${styles.heading}`}>
        {title}
      </Heading>
      {choices.map(([value, label]) => (
        <label key={value} className={styles.choice}>
          <span>{label}</span>
          <input
            type="radio"
            name="choice"
            checked={value === chosen}
            onChange={() => choose(value)}
          />
          <Icon name="check" />
        </label>
      ))}
    </BottomSheet>
  );
}

/** Begins a long list where the choice is. */
function showChosen(list: HTMLElement): void {
  const chosen = list.querySelector("label:has(:checked)");
  if (!chosen) return;
  // Measured while the list is still at its top. An entry 900 below the top of a list 600 high
  // gives a scrollTop of 600, which puts its upper edge in the middle. One at 200 gives -100,
  // which the browser treats as 0.
  const distance = chosen.getBoundingClientRect().top - list.getBoundingClientRect().top;
  list.scrollTop = distance - list.clientHeight / 2;
}
