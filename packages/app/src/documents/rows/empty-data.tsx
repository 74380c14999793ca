/*
 * Fills the place of a list without documents, either with a loading sign or with a picture and
 * the words that nothing was found. The choice follows from the caller's `isLoading` and from two
 * cubits, one for access and one for the finished scan; a change in either renders it anew.
 */
import { EmptyPlace } from "../../elements/empty-place.tsx";
import { Picture } from "../../elements/icons/picture.tsx";
import { IndicatorLoading } from "../../elements/indicator-loading.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { registry } from "../../state/holders.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { StoragePermissionCubit } from "../permission/storage-permission-cubit.ts";
import { HasScannedCubit } from "../store/scans.ts";
import styles from "./empty-data.module.css";

/**
 * Stands where documents would be. It says that there are none only once the phone was searched, and
 * what the screen itself reads has come.
 */
export function EmptyData({ isLoading = false }) {
  const tr = useL10n();
  const hasAccess = useStateOf(registry.get(StoragePermissionCubit));
  const hasScanned = useStateOf(registry.get(HasScannedCubit));
  // A scan is waited for only with access, because `followDocuments` starts none without it and
  // the loading sign could stay for good. With access and no scan yet, the sign shows; without
  // access, the text shows at once, unless the caller itself is still loading.
  if (isLoading || (hasAccess && !hasScanned)) {
    return (
      <EmptyPlace>
        <IndicatorLoading />
      </EmptyPlace>
    );
  }
  return (
    <EmptyPlace text={tr.noDocumentFound}>
      <Picture width={120} height={120}>
        <rect x="30" y="16" width="60" height="84" rx="10" fill="#f2f2f2" />
        <path
          stroke="#d5d5d5"
          strokeWidth="5"
          strokeLinecap="round"
          d="M44 38h32M44 54h32M44 70h18"
        />
        <g className={styles.glass} strokeWidth="6" strokeLinecap="round">
          <circle cx="70" cy="58" r="17" fill="#fff" fillOpacity="0.75" stroke="var(--brand)" />
          <path stroke="var(--brand)" d="m83 71 13 13" />
        </g>
      </Picture>
    </EmptyPlace>
  );
}
