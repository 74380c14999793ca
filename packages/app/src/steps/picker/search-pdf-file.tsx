import { InputSearch } from "../../elements/input-search.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import styles from "./search-pdf-file.module.css";

interface SearchPdfFileProps {
  onChange: (text: string) => void;
  onSubmit: (text: string) => void;
}

/** The field above a list of PDFs that narrows it down. */
export function SearchPdfFile(props: SearchPdfFileProps) {
  const tr = useL10n();
  return (
    <div className={styles.band}>
      <InputSearch look="soft" placeholder={`${tr.searchYourFile}...`} {...props} />
    </div>
  );
}
