import type { AppLocalizations } from "../../l10n/app-localizations.ts";
import { L10n } from "../../l10n/l10n.ts";
import { registry } from "../../state/holders.ts";
import { SavedCubit } from "../../state/saved-cubit.ts";
import type { FileModel } from "./file-model.ts";
import { sortByName } from "./sort-by-name.ts";

interface SortOrder {
  /** The message for what is compared. */
  title: keyof AppLocalizations;
  /** The message for the direction. */
  labelString: keyof AppLocalizations;
  /** What to compare. Names are compared as the language does it. */
  keyOf?: (document: FileModel) => number;
  isDescending?: boolean;
}

const name = { title: "name" } as const;
const time = { title: "lastModified", keyOf: ({ file }: FileModel) => file.modified } as const;
const size = { title: "fileSize", keyOf: ({ file }: FileModel) => file.size } as const;

/** The orders in which documents are shown, as the user is offered them. */
export const sortOrders = {
  nameAsc: { ...name, labelString: "aToz" },
  nameDesc: { ...name, labelString: "zToa", isDescending: true },
  timeNewOld: { ...time, labelString: "newToOld", isDescending: true },
  timeOldNew: { ...time, labelString: "oldToNew" },
  sizeSmallBig: { ...size, labelString: "smallToLarge" },
  sizeBigSmall: { ...size, labelString: "largeToSmall", isDescending: true },
} as const satisfies Record<string, SortOrder>;

export type SortType = keyof typeof sortOrders;

export function sortFiles(
  list: readonly FileModel[],
  sortType: SortType,
  language: string,
): FileModel[] {
  const { keyOf, isDescending }: SortOrder = sortOrders[sortType];
  if (!keyOf) {
    const sorted = sortByName(list, language);
    return isDescending ? sorted.reverse() : sorted;
  }
  const rise = isDescending ? -1 : 1;
  return list.toSorted((a, b) => rise * (keyOf(a) - keyOf(b)));
}

/** Puts documents into the order that the user chose for the lists. */
export function sortAsChosen(list: readonly FileModel[]): FileModel[] {
  return sortFiles(list, registry.get(SortCubit).state, L10n.tr.languageTag);
}

/** The order that the user chose. */
export class SortCubit extends SavedCubit<SortType> {
  constructor() {
    super({
      name: "SortCubit",
      initial: "timeNewOld",
      toJson: (code) => ({ code }),
      fromJson: (json) => {
        const { code } = json as { code?: unknown };
        return (Object.keys(sortOrders) as SortType[]).find((sortType) => sortType === code);
      },
    });
  }
}
