import { office, PdfViewerPlatform } from "@paperlon/platform";
import { showToast } from "../../elements/toast.tsx";
import { explainOutage } from "../../l10n/failures.ts";
import { L10n } from "../../l10n/l10n.ts";
import { logger } from "../../logger.ts";
import { registry } from "../../state/holders.ts";
import { ValueCubit } from "../../state/value-cubit.ts";
import { AllFileCubit } from "./all-file-cubit.ts";
import { DocsCubit, ExcelCubit, PptCubit } from "./file-cubits.ts";

/** Whether the phone was searched in this run. Until then an empty list doesn't mean "none". */
export class HasScannedCubit extends ValueCubit<boolean> {
  constructor() {
    super(false);
  }
}

/** Calls back once the phone was searched, or at once where it already was. */
export function afterFirstScan(act: () => void): void {
  const hasScanned = registry.get(HasScannedCubit);
  if (hasScanned.state) act();
  else hasScanned.listen(act);
}

/** Searches the phone for documents when the application has just started. */
export async function scanDocuments(): Promise<void> {
  await report(registry.get(AllFileCubit).initAll());
  registry.get(HasScannedCubit).update(true);
  // The page renderer takes a moment to start, which the first tap on a document needn't wait for.
  void PdfViewerPlatform.instance;
  prepareOffice();
}

/** Searches it again because the user wants to. Right after another search that waits a moment. */
export async function reloadDocuments(): Promise<void> {
  await report(registry.get(AllFileCubit).reloadFile());
  prepareOffice();
}

/** What shows other documents takes longer to start, and much memory. */
function prepareOffice(): void {
  const cubits = [DocsCubit, ExcelCubit, PptCubit];
  const isListed = cubits.some((cubit) => registry.get(cubit).state.length > 0);
  if (isListed) office.prepare().catch((error) => logger.error("A start failed", error));
}

async function report(scan: Promise<void>): Promise<void> {
  try {
    await scan;
  } catch (error) {
    logger.error("The search for documents failed", error);
    showToast(explainOutage(error) ?? L10n.tr.unableToReceiveFiles);
  }
}
