declare const crypto: { getRandomValues(array: Uint8Array): Uint8Array };

/** Bytes from the platform's secure source, for keys, salts, vectors and identifiers. */
export function randomBytes(length: number): Uint8Array {
  return crypto.getRandomValues(new Uint8Array(length));
}
