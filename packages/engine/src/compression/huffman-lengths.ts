/**
 * The code length of each symbol that makes the whole shortest, none above `maxLength`.
 * At least two symbols get a code, since some decoders refuse a lone one.
 */
export function huffmanLengths(counts: Uint32Array, maxLength: number): Uint8Array {
  // Leaves from light to heavy, each its count and its symbol in one number.
  const sorted = new Uint32Array(counts.length);
  let leafCount = 0;
  for (let symbol = 0; symbol < counts.length; symbol++) {
    if (counts[symbol] > 0) sorted[leafCount++] = (counts[symbol] << 9) | symbol;
  }
  for (let symbol = 0; leafCount < 2; symbol++) {
    if (counts[symbol] === 0) sorted[leafCount++] = symbol;
  }
  const leaves = sorted.subarray(0, leafCount).sort();

  // Joined nodes come out in order of their weight, so the two lightest are always next in one of two queues.
  const root = leafCount * 2 - 2;
  const weights = new Uint32Array(root + 1);
  const parents = new Uint16Array(root + 1);
  for (let i = 0; i < leafCount; i++) weights[i] = leaves[i] >> 9;
  for (let node = leafCount, leaf = 0, inner = leafCount; node <= root; node++) {
    for (let child = 0; child < 2; child++) {
      const takeLeaf = leaf < leafCount && (inner === node || weights[leaf] <= weights[inner]);
      const lightest = takeLeaf ? leaf++ : inner++;
      weights[node] += weights[lightest];
      parents[lightest] = node;
    }
  }

  const depths = new Uint16Array(root + 1);
  const perLength = new Uint16Array(maxLength + 1);
  let used = 0;
  for (let node = root - 1; node >= 0; node--) {
    depths[node] = depths[parents[node]] + 1;
    if (node >= leafCount) continue;
    const length = Math.min(depths[node], maxLength);
    perLength[length]++;
    used += 1 << (maxLength - length);
  }
  // Cutting long codes short asks for more codes than there are. Each step frees one of the longest:
  // a shorter code becomes the prefix of two, which hold its symbol and one of the longest.
  for (; used > 1 << maxLength; used--) {
    let length = maxLength - 1;
    while (perLength[length] === 0) length--;
    perLength[length]--;
    perLength[length + 1] += 2;
    perLength[maxLength]--;
  }

  const lengths = new Uint8Array(counts.length);
  for (let length = maxLength, leaf = 0; length > 0; length--) {
    for (let i = 0; i < perLength[length]; i++) lengths[leaves[leaf++] & 511] = length;
  }
  return lengths;
}
