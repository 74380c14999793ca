import { baseName } from "../store/file-name.ts";
import styles from "./file-name.module.css";

/** A file's name on one line. It reads in its own direction, and is cut at its own end. */
export function FileName({ path }: { path: string }) {
  return <bdi className={styles.name}>{baseName(path)}</bdi>;
}
