/*
 * Lays one button per link over the page's content, positioned in points of the page. A click
 * moves the focus off the button and then follows the target: places move the viewer, mail
 * addresses open directly, and web addresses are left with the shared links object for the dialog
 * to ask about.
 */
import type { MouseEvent } from "react";
import { type PageLayerProps, PointsBox, usePageAnswer } from "../document/page-layer.tsx";
import { styleBox } from "../layout/box.ts";
import type { Viewer } from "../viewer.ts";
import { useTexts } from "../viewer-texts.ts";
import type { DocumentLinks } from "./document-links.ts";
import { goToPlace } from "./go-to-place.ts";
import styles from "./link-layer.module.css";
import type { LinkTarget, PageLink } from "./read-links.ts";

interface LinkLayerProps extends PageLayerProps {
  readonly links: DocumentLinks;
}

/** Lets people follow a page's links. */
export function LinkLayer({ links, viewer, geometry, children }: LinkLayerProps) {
  // While there is no answer, the children are drawn without links.
  const found = usePageAnswer(links.pages, geometry.pageNumber) ?? [];
  return (
    <>
      {children}
      <PointsBox geometry={geometry}>
        {found.map((link, index) => (
          // Of several at one place the first one counts.
          <Link
            key={index}
            link={link}
            zIndex={found.length - index}
            onFollow={() => follow(link.target, links, viewer)}
          />
        ))}
      </PointsBox>
    </>
  );
}

interface LinkProps {
  readonly link: PageLink;
  /**
   * Falls with the index: three links get 3, 2 and 1, which puts the first on top where they
   * overlap.
   */
  readonly zIndex: number;
  readonly onFollow: () => void;
}

function Link({ link, zIndex, onFollow }: LinkProps) {
  const { target } = link;
  const texts = useTexts();
  // The button has no tabindex attribute of its own, so the search ends at an ancestor; without
  // one, the click would throw before following.
  const click = ({ currentTarget }: MouseEvent) => {
    // Keys scroll on from there.
    currentTarget.closest<HTMLElement>("[tabindex]")!.focus({ preventScroll: true });
    onFollow();
  };
  return (
    // biome-ignore lint/a11y/useSemanticElements: an anchor brings the browser's menu at a long press.
    <button
      type="button"
      role="link"
      aria-label={"address" in target ? target.address : texts.page(target.pageNumber)}
      className={styles.link}
      style={{ ...styleBox(link.bounds), zIndex }}
      onClick={click}
    />
  );
}

function follow(target: LinkTarget, links: DocumentLinks, viewer: Viewer): void {
  // Only the address form has this key, so its absence marks a place.
  if (!("address" in target)) goToPlace(target, viewer);
  else if (target.address.startsWith("mailto:")) open(target.address, "_blank", "noopener");
  else links.offered = target.address;
}
