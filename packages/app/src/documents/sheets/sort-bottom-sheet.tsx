/*
 * Shows a bottom sheet with one choice for each key of `sortOrders`. The user's pick stays a draft
 * in the component's state until Save hands it to the shared `SortCubit`; Cancel closes the sheet
 * and leaves the cubit as it was.
 */
import { useState } from "react";
import { Heading } from "react-aria-components";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { BottomSheet } from "../../elements/bottom-sheet.tsx";
import { Button, ButtonRow } from "../../elements/button.tsx";
import { Choice } from "../../elements/choice.tsx";
import { Icon } from "../../elements/icons/icon.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { registry } from "../../state/holders.ts";
import { SortCubit, type SortType, sortOrders } from "../store/sort-type.ts";
import headings from "./sheet-heading.module.css";
import styles from "./sort-bottom-sheet.module.css";

/**
 * `satisfies` makes a `SortType` without an icon a compile error, while `as const` keeps the names
 * literal instead of widening them to `string`.
 */
const icons = {
  nameAsc: "aToZ",
  nameDesc: "zToA",
  timeNewOld: "newToOld",
  timeOldNew: "oldToNew",
  sizeSmallBig: "smallToLarge",
  sizeBigSmall: "largeToSmall",
} as const satisfies Record<SortType, string>;

/** Lets the user choose the order of the lists. */
export function showSortBottomSheet(): void {
  // The wrapper takes no arguments, so the click event that Cancel's `onClick` passes along
  // doesn't reach the router's `close`.
  appRouter.show((close) => <SortBottomSheet close={() => close()} />);
}

function SortBottomSheet({ close }: { close: () => void }) {
  useScreenView("SortBottomSheet");
  const tr = useL10n();
  const sorting = registry.get(SortCubit);
  // Read from the cubit only on the first render: a change made there while the sheet is open
  // doesn't move the selection, and Save overwrites it.
  const [selectedSort, setSelectedSort] = useState(sorting.state);

  const save = () => {
    close();
    sorting.update(selectedSort);
  };
  const buttons = (
    <div className={styles.buttons}>
      <ButtonRow>
        <Button look="outlined" onClick={close}>
          {tr.cancel}
        </Button>
        <Button onClick={save}>{tr.save}</Button>
      </ButtonRow>
    </div>
  );
  return (
    <BottomSheet footer={buttons}>
      <Heading slot="title" className={headings.heading}>
        {tr.sortBy}
      </Heading>
      {(Object.keys(sortOrders) as SortType[]).map((sortType) => {
        // Both are keys into `tr`, not texts to show.
        const { title, labelString } = sortOrders[sortType];
        return (
          <Choice
            key={sortType}
            className={styles.order}
            group="sort"
            isChosen={sortType === selectedSort}
            onChoose={() => setSelectedSort(sortType)}
          >
            <Icon name={icons[sortType]} />
            <span>
              {tr[title]}
              <small>({tr[labelString]})</small>
            </span>
          </Choice>
        );
      })}
    </BottomSheet>
  );
}
