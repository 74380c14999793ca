/** What viewers choose from when a field leaves the size of its text to them. */
export const commonFontSizes = [4, 6, 8, 9, 10, 12, 14, 18, 20, 25, 30, 35, 40, 45, 50];

/** No text gets smaller than this. */
const smallestFontSize = 0.248;

/**
 * The largest size at which a line fits, given its measures at a size of 1. One that fits at none of the common sizes
 * gets as small as it takes.
 */
export function fitFontSize(line: Measures, area: Measures): number {
  const limit = Math.min(
    line.width > 0 ? area.width / line.width : Number.POSITIVE_INFINITY,
    area.height / line.height,
  );
  const common = commonFontSizes.findLast((size) => size <= limit);
  return common ?? Math.max(smallestFontSize, Math.floor(limit * 1000) / 1000);
}

interface Measures {
  readonly width: number;
  readonly height: number;
}
