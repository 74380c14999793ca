/*
 * Shows a floating button and, when it is tapped, a menu laid over the same spot. The button
 * measures its own position and passes it to the menu, which appRouter shows as a route of its
 * own. Choosing an entry closes the menu first and then opens a tool or the feedback screen. The
 * entries come from OffersContext, so this code doesn't depend on particular tools.
 */
import { type CSSProperties, type ReactNode, useContext, useRef } from "react";
import { Dialog, Modal, ModalOverlay } from "react-aria-components";
import { RemoteConfigManager } from "../configuration/remote-config-manager.ts";
import { StoragePermissionCubit } from "../documents/permission/storage-permission-cubit.ts";
import { type AssistantButtonProps, OffersContext } from "../documents/tool.ts";
import { IconButton } from "../elements/icon-button.tsx";
import overlay from "../elements/overlay.module.css";
import { useL10n } from "../l10n/l10n.ts";
import { appRouter } from "../navigation/app-router.ts";
import { useRoute } from "../navigation/route-context.ts";
import { registry } from "../state/holders.ts";
import { useStateOf } from "../state/use-state-of.ts";
import styles from "./assistant-button.module.css";
import { AssistantPicture, FeedbackPicture } from "./pictures.tsx";

/** Floats over lists and documents, and opens the menu of the assistant. */
export function AssistantButton({ getDocument }: AssistantButtonProps) {
  const tr = useL10n();
  const button = useRef<HTMLButtonElement>(null);
  const isGranted = useStateOf(registry.get(StoragePermissionCubit));
  // Without permission for the storage there is no button. The hooks stand above this line so that
  // their order stays the same when the permission changes.
  if (!isGranted) return null;
  const showMenu = () => {
    // Measured on each tap, so a resized window or a moved button is taken into account. The ref
    // is set by then, since the tap comes from the button itself.
    const place = findPlace(button.current!);
    appRouter.show((close) => (
      <AssistantMenu place={place} close={() => close()} getDocument={getDocument} />
    ));
  };
  return (
    <button
      ref={button}
      type="button"
      className={styles.button}
      aria-label={tr.aIAssistant}
      aria-haspopup="dialog"
      onClick={showMenu}
    >
      <AssistantPicture />
    </button>
  );
}

/** How far a button is from the corner of the screen that it stands in, whatever becomes of the window. */
function findPlace(button: HTMLElement): CSSProperties {
  // With a body 400 wide and 800 high and a button whose right edge is at 384 and bottom edge at
  // 776, the result is 16 from the inline end and 24 from the bottom. In right-to-left layouts the
  // inline end is the left side, so the left edges are compared instead.
  const { left, right, bottom } = button.getBoundingClientRect();
  const screen = document.body.getBoundingClientRect();
  const isRightToLeft = document.documentElement.dir === "rtl";
  return {
    insetInlineEnd: isRightToLeft ? left - screen.left : screen.right - right,
    bottom: screen.bottom - bottom,
  };
}

interface AssistantMenuProps extends AssistantButtonProps {
  /**
   * Becomes the inline style of the menu, so it must hold distances and not coordinates.
   */
  place: CSSProperties;
  close: () => void;
}

/** What the assistant can do, above the button, in the place of which there is one to close the menu. */
function AssistantMenu({ place, close, getDocument }: AssistantMenuProps) {
  const tr = useL10n();
  const { route, isLeaving } = useRoute();
  const { assistant } = useContext(OffersContext);
  // The menu closes before the document is awaited, so it doesn't stay open meanwhile. Without
  // getDocument the tool opens with no document and has to find one itself. If getDocument yields
  // nothing, no tool is opened.
  const start = async (open: (typeof assistant)[number]["open"]) => {
    close();
    if (!getDocument) return open();
    const document = await getDocument();
    if (document) open(document);
  };
  const giveFeedback = () => {
    close();
    appRouter.push("FeedbackRoute");
  };
  // The overlay counts as open until the route is leaving, and a tap outside goes through close
  // like the button does. The entry for feedback needs an address in the configuration, since its
  // screen writes a mail to it.
  return (
    <ModalOverlay
      className={`${overlay.overlay} ${styles.overlay}`}
      style={{ zIndex: route.key }}
      isOpen={!isLeaving}
      onOpenChange={close}
      isDismissable
    >
      <Modal className={styles.menu} style={place}>
        <Dialog aria-label={tr.aIAssistant}>
          {assistant.map(({ label, picture: Picture, open }) => (
            <MenuItem key={label(tr)} label={label(tr)} onTap={() => start(open)}>
              <Picture />
            </MenuItem>
          ))}
          {RemoteConfigManager.appConfig.email && (
            <MenuItem label={tr.giveFeedback} onTap={giveFeedback}>
              <FeedbackPicture />
            </MenuItem>
          )}
          <IconButton icon="close" label={tr.close} className={styles.close} onClick={close} />
        </Dialog>
      </Modal>
    </ModalOverlay>
  );
}

interface MenuItemProps {
  label: string;
  onTap: () => void;
  /** Its picture. */
  children: ReactNode;
}

function MenuItem({ label, onTap, children }: MenuItemProps) {
  return (
    <button type="button" className={styles.item} onClick={onTap}>
      <span>{label}</span>
      {children}
    </button>
  );
}
