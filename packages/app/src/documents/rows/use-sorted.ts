/*
 * Sorts documents by the shared sort type and the current language, and keeps the result while all
 * three inputs stay the same, so a new but equal array is sorted again.
 */
import { useMemo } from "react";
import { useL10n } from "../../l10n/l10n.ts";
import { registry } from "../../state/holders.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import type { FileModel } from "../store/file-model.ts";
import { SortCubit, sortFiles } from "../store/sort-type.ts";

/** The documents in the order that the user chose. */
export function useSorted(files: readonly FileModel[]): readonly FileModel[] {
  const { languageTag } = useL10n();
  const sortType = useStateOf(registry.get(SortCubit));
  return useMemo(() => sortFiles(files, sortType, languageTag), [files, sortType, languageTag]);
}
