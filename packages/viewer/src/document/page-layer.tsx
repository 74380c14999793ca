import { type ReactNode, useEffect, useState } from "react";
import type { PageGeometry } from "../layout/page-geometry.ts";
import type { Viewer } from "../viewer.ts";
import type { PageAnswers } from "./page-answers.ts";
import styles from "./page-layer.module.css";
import type { AnnotationPlaces } from "./pdf-viewer-plugin.ts";

/** What every layer gets beside its own models. */
export interface PageLayerProps {
  readonly viewer: Viewer;
  readonly geometry: PageGeometry;
  /** The annotations that the page's bitmap leaves out: what shows them shows them from now on. */
  readonly hidden: AnnotationPlaces;
  /** The layers below. */
  readonly children: ReactNode;
}

/** What the document's worker says of a page: nothing yet, or nothing at all when it can't read that. */
export function usePageAnswer<Answer>(
  answers: PageAnswers<Answer>,
  pageNumber: number,
): Answer | undefined {
  const [answer, setAnswer] = useState<Answer>();
  useEffect(() => {
    answers.get(pageNumber).then(setAnswer, () => undefined);
  }, [answers, pageNumber]);
  return answer;
}

interface PointsBoxProps {
  readonly geometry: PageGeometry;
  readonly children: ReactNode;
}

/**
 * Holds what has its place in the document: a CSS pixel in it is a point of the unturned page.
 * Pointers go through to the layers below, except on what has `pointer-events: auto`.
 */
export function PointsBox({ geometry, children }: PointsBoxProps) {
  const { width, height } = geometry.size;
  const transform = `matrix(${geometry.toPixels.elements})`;
  return (
    <div className={styles.points} style={{ width, height, transform }}>
      {children}
    </div>
  );
}
