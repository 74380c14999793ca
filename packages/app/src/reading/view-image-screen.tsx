/*
 * Reads a picture and shows it in a zoomable frame. `useAddress` turns the path into an object
 * URL; the image appears once that exists, and its load event starts the recording of the view,
 * which unmounting ends. A file that can't be read and one that can't be decoded both go to
 * `refuse`, which tells the user before it leaves.
 */
import { files } from "@paperlon/platform";
import { useEffect, useEffectEvent, useState } from "react";
import { useScreenView } from "../analytics/use-screen-view.ts";
import type { FileModel } from "../documents/store/file-model.ts";
import { baseName, shortenFileName } from "../documents/store/file-name.ts";
import { CustomAppBar } from "../elements/custom-app-bar.tsx";
import { explainError, explainFailure } from "../l10n/failures.ts";
import { useBackGuard } from "../navigation/route-context.ts";
import type { Routes } from "../navigation/routes.ts";
import { Advertisement } from "../placements/advertisement.tsx";
import { leaveFile } from "./leave-document.ts";
import { recordView } from "./record-opening.ts";
import { useRefusal } from "./use-refusal.ts";
import styles from "./view-image-screen.module.css";
import { ZoomView } from "./zoom-view.tsx";

declare module "../navigation/routes.ts" {
  interface Routes {
    ViewImageRoute: {
      fileModel: FileModel;
      /** The screen took the place of another one, so that leaving it leads to the shell. */
      fromReload: boolean;
    };
  }
}

/** Shows a picture that came from outside. */
export function ViewImageScreen({ fileModel, fromReload }: Routes["ViewImageRoute"]) {
  useScreenView("ViewImageScreen");
  const { path } = fileModel.file;
  const name = baseName(path);
  const leave = () => leaveFile(fromReload);
  useBackGuard(leave);
  const refuse = useRefusal(path, leave);
  const address = useAddress(path, (error) => refuse(explainError(error)));
  const [isShown, setShown] = useState(false);
  // A picture that fails to load never sets `isShown`, so it isn't counted as viewed.
  useEffect(() => (isShown ? recordView() : undefined), [isShown]);
  return (
    <main className={styles.screen} aria-label={name}>
      <CustomAppBar title={<bdi>{shortenFileName(name)}</bdi>} />
      <div className={styles.frame}>
        <ZoomView label={name}>
          {address && (
            <img
              src={address}
              alt={name}
              className={styles.picture}
              onLoad={() => setShown(true)}
              onError={() => refuse(explainFailure("unreadable"))}
            />
          )}
        </ZoomView>
      </div>
      <Advertisement place="bannerViewFile" />
    </main>
  );
}

/** Where the page finds a file of the phone, once it was read. */
function useAddress(path: string, onFailure: (error: unknown) => void): string | undefined {
  const [file, setFile] = useState<File>();
  const [address, setAddress] = useState<string>();
  // The callback is new at each render; as an effect event it doesn't make the effect read the
  // file again.
  const onError = useEffectEvent(onFailure);
  useEffect(() => {
    files.readBlob(path).then(setFile, (error) => onError(error));
  }, [path]);
  // The object URL must last as long as the image uses it, so it is revoked only when another file
  // replaces this one or the screen goes. Without that the browser would hold on to the file until
  // the page is unloaded.
  useEffect(() => {
    if (!file) return;
    const fresh = URL.createObjectURL(file);
    setAddress(fresh);
    return () => URL.revokeObjectURL(fresh);
  }, [file]);
  return address;
}
