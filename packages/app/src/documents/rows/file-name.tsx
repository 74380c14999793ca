import { Spoken } from "../../elements/spoken.tsx";
import { baseName } from "../store/file-name.ts";
import styles from "./file-name.module.css";

/**
 * A file's name on one line. It reads in its own direction, and where it is too long it loses its middle,
 * since names often differ at the end.
 */
export function FileName({ path }: { path: string }) {
  // Names from a Mac have their syllables and accents in parts, which must not be parted.
  const name = baseName(path).normalize();
  const isWide = wideLetters.test(name);
  // Shorter ones fit in nearly every row.
  const end = name.length > (isWide ? 16 : 20) ? findEnd(name, isWide) : 0;
  if (end === 0) return <bdi className={styles.name}>{name}</bdi>;
  return (
    <bdi className={`${styles.name} ${styles.cut}`}>
      <span aria-hidden="true">{name.slice(0, end)}</span>
      <span aria-hidden="true">{name.slice(end)}</span>
      <Spoken>{name}</Spoken>
    </bdi>
  );
}

/** Those from Korean to Chinese, each as wide as two others. */
const wideLetters = /[\u1100-\u11ff\u2e80-\ua4cf\uac00-\ud7ff\uf900-\ufaff\uff00-\uff60]/;

const lastWords = /(?<=[\s_-]).{4,14}$/u;
/** Without those from Hebrew to Burmese, which join or carry marks. */
const lastLetters = /[^\u02ff-\u036f\u0590-\u109f\u200d]{12}$/u;

/**
 * Where the last words begin, or the last letters where there is no word. Letters that join aren't
 * parted, and what reads in two directions is cut at its end: 0 stands for both.
 */
function findEnd(name: string, isWide: boolean): number {
  const isMixed = /[\u0590-\u08ff]/.test(name) && /[a-z]/i.test(name.replace(/\.\w+$/, ""));
  if (isMixed) return 0;
  // A word in wide letters may need the whole row.
  const words = isWide ? 0 : name.search(lastWords);
  return words > 0 ? words : Math.max(0, name.search(lastLetters));
}
