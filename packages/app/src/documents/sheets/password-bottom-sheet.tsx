import { files } from "@paperlon/platform";
import { type FormEvent, useEffect, useRef, useState } from "react";
import { Heading } from "react-aria-components";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { Button, ButtonRow } from "../../elements/button.tsx";
import { Dialog } from "../../elements/dialog.tsx";
import dialogStyles from "../../elements/dialogs.module.css";
import { IconButton } from "../../elements/icon-button.tsx";
import { selectField, TextField } from "../../elements/text-field.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { logger } from "../../logger.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { withoutAdvertisements } from "../../placements/ad-visibility-cubit.ts";
import { checkPdf } from "../store/check-pdf.ts";
import { baseName, isolate } from "../store/file-name.ts";
import styles from "./password-bottom-sheet.module.css";

/** Whether a password is asked for to open a file, to unlock it for good or to lock it. */
export type TypePassword = "enter" | "remove" | "set";

export interface PasswordRequest {
  type: TypePassword;
  /** The path of the file that the password has to open. A new password needs none. */
  pdfFile?: string;
  /** What is in it, for callers who have read it. */
  content?: Blob;
  /** The user picks the file among others for a tool. */
  isSelecting?: boolean;
}

/** Asks for a PDF's password. Completes with nothing when the user gives up. */
export function showPasswordBottomSheet(request: PasswordRequest): Promise<string | undefined> {
  return withoutAdvertisements(() =>
    appRouter.show<string>((close) => <PasswordBottomSheet {...request} close={close} />),
  );
}

interface PasswordBottomSheetProps extends PasswordRequest {
  close: (password?: string) => void;
}

function PasswordBottomSheet(props: PasswordBottomSheetProps) {
  const { type, pdfFile, content, isSelecting, close } = props;
  useScreenView("PasswordBottomSheet");
  const tr = useL10n();
  const [password, setPassword] = useState("");
  // With a slip in a new password that nobody saw, the document would never open again.
  const [isHidden, setHidden] = useState(type !== "set");
  const [error, setError] = useState<string>();
  const isWrong = usePasswordCheck(pdfFile, content);

  const title = { enter: tr.enterPassword, remove: tr.removePassword, set: tr.setPassword };
  const purpose = { enter: tr.enterThePassword, remove: tr.removePwTo, set: tr.setPwTo };

  const confirm = async (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault();
    if (!password) return;
    const form = event.currentTarget;
    try {
      if (!(await isWrong(password))) return close(password);
      setError(tr.wrongPassword);
    } catch (failure) {
      logger.error("The password could not be checked", failure);
      setError(tr.cannotOpenText);
    }
    selectField(form, password);
  };
  return (
    <Dialog isDismissable={false}>
      <form className={dialogStyles.form} onSubmit={confirm}>
        <Heading slot="title" className={dialogStyles.heading}>
          {title[type]}
        </Heading>
        <div className={styles.texts}>
          {type === "enter" && (
            <p className={styles.file}>{tr.passwordProtected(isolate(baseName(pdfFile ?? "")))}</p>
          )}
          <p>{isSelecting ? tr.enterPassSelect : purpose[type]}</p>
        </div>
        <TextField
          label={tr.password}
          placeholder={tr.password}
          type={isHidden ? "password" : "text"}
          // Browsers offer to keep what is in any other password field.
          autoComplete="one-time-code"
          autoCapitalize="none"
          // A keyboard may correct what is typed as late as at the tap on the button.
          autoCorrect="off"
          value={password}
          onChange={setPassword}
          error={error}
          action={
            <IconButton
              icon={isHidden ? "eyeLock" : "eyeOpen"}
              label={tr.showPassword}
              aria-pressed={!isHidden}
              onClick={() => setHidden(!isHidden)}
            />
          }
        />
        <ButtonRow>
          <Button look="outlined" onClick={() => close()}>
            {tr.cancel}
          </Button>
          <Button type="submit" look={password ? "filled" : "faint"}>
            {tr.confirm}
          </Button>
        </ButtonRow>
      </form>
    </Dialog>
  );
}

/** Tells whether the file refuses a password. Without a file none is wrong. */
function usePasswordCheck(
  path: string | undefined,
  content: Blob | undefined,
): (password: string) => Promise<boolean> {
  const file = useRef<Promise<Blob | undefined>>(undefined);
  useEffect(() => {
    const read = async () => content ?? (path === undefined ? undefined : files.readBlob(path));
    // It is read while the user types. One that can't be read refuses none.
    file.current = read().catch(() => undefined);
  }, [path, content]);
  return async (password) => {
    const read = await file.current;
    return read !== undefined && (await checkPdf(read, password)) === "protected";
  };
}
