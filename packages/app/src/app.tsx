/*
 * Shows a fixed welcome page, without props or state.
 */
import styles from "./app.module.css";

export function App() {
  return (
    <main className={styles.welcome}>
      <h1>Paperlon</h1>
      <p>The document library is on its way.</p>
    </main>
  );
}
