import type { AppLocalizations } from "../../l10n/app-localizations.ts";
import { SavedCubit } from "../../state/saved-cubit.ts";
import type { FileModel } from "./file-model.ts";
import { nameKeyOf } from "./name-key.ts";

interface SortOrder {
  /** The message for what is compared. */
  title: keyof AppLocalizations;
  /** The message for the direction. */
  labelString: keyof AppLocalizations;
  keyOf: (document: FileModel) => string | number;
  isDescending?: boolean;
}

const name = { title: "name", keyOf: ({ file }: FileModel) => nameKeyOf(file) } as const;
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

export function sortFiles(list: readonly FileModel[], sortType: SortType): FileModel[] {
  const { keyOf, isDescending }: SortOrder = sortOrders[sortType];
  const rise = isDescending ? -1 : 1;
  return list
    .map((document) => ({ document, key: keyOf(document) }))
    .sort((a, b) => (a.key === b.key ? 0 : a.key < b.key ? -rise : rise))
    .map(({ document }) => document);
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
