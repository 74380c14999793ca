import { Button, ButtonRow } from "../../elements/button.tsx";
import { Dialog } from "../../elements/dialog.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import styles from "./image-preview-dialog.module.css";

interface ImagePreview {
  address: string;
  isSelected: boolean;
  /** What a screen reader calls it. */
  label: string;
}

/** Shows a page large. Completes with whether it is to be selected, when the user wants a change. */
export function showImagePreviewDialog(preview: ImagePreview): Promise<boolean | undefined> {
  return appRouter.show<boolean>((close) => <ImagePreviewDialog {...preview} close={close} />);
}

interface ImagePreviewDialogProps extends ImagePreview {
  close: (isSelected?: boolean) => void;
}

function ImagePreviewDialog({ address, isSelected, label, close }: ImagePreviewDialogProps) {
  const tr = useL10n();
  return (
    <Dialog label={label} isDark className={styles.preview}>
      <img src={address} alt={label} draggable={false} />
      <ButtonRow>
        <Button look="outlined" onClick={() => close()}>
          {tr.cancel}
        </Button>
        <Button onClick={() => close(!isSelected)}>{isSelected ? tr.unSelect : tr.select}</Button>
      </ButtonRow>
    </Dialog>
  );
}
