interface KnownPassword {
  readonly path: string;
  readonly password: string;
}

const known = new Set<KnownPassword>();

/** Notes what opened a document, until the returned function is called. Nothing else keeps it. */
export function notePassword(path: string, password: string): () => void {
  const entry = { path, password };
  known.add(entry);
  return () => known.delete(entry);
}

/** The password of a document that is open. Whoever gave it needn't give it again. */
export function findPassword(path: string): string | undefined {
  return [...known].findLast((entry) => entry.path === path)?.password;
}
