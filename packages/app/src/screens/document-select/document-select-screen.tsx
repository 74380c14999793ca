/*
 * Draws an app bar alone, titled with the localized text for a count of zero.
 */
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { CustomAppBar } from "../../elements/custom-app-bar.tsx";
import { useL10n } from "../../l10n/l10n.ts";

export function DocumentSelectScreen() {
  useScreenView("DocumentSelectScreen");
  const tr = useL10n();
  return <CustomAppBar title={tr.selected(0)} />;
}
