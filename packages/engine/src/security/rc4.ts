/** RC4 over the data; applied twice with the same key it gives the data back. */
export function rc4(data: Uint8Array, key: Uint8Array): Uint8Array {
  const state = new Uint8Array(256);
  for (let i = 0; i < 256; i++) {
    state[i] = i;
  }
  for (let i = 0, j = 0; i < 256; i++) {
    const s = state[i];
    j = (j + s + key[i % key.length]) & 0xff;
    state[i] = state[j];
    state[j] = s;
  }
  const result = new Uint8Array(data.length);
  for (let at = 0, i = 0, j = 0; at < data.length; at++) {
    i = (i + 1) & 0xff;
    const a = state[i];
    j = (j + a) & 0xff;
    const b = state[j];
    state[i] = b;
    state[j] = a;
    result[at] = data[at] ^ state[(a + b) & 0xff];
  }
  return result;
}
