// For money and ratio figures.

/** Halves round up, towards positive infinity. */
export function roundCents(value: number): number {
  return Math.round(value * 100) / 100
}

export function roundRatio(value: number): number {
  return Math.round(value * 10_000) / 10_000
}

/** A sum has no more decimals than its parts. Otherwise 0.1 and 0.2 make 0.30000000000000004. */
export function roundSum(sum: number, parts: readonly number[]): number {
  return Number(sum.toFixed(Math.min(mostDecimals(parts), 100)))
}

/** A sum like 0.1 + 0.2 is off in its last binary digits: 40.00000000000001 of 40 hours isn't over. */
export function isOver(load: number, limit: number): boolean {
  return load - limit > Math.max(Math.abs(load), Math.abs(limit)) * 1e-9
}

/** Whether a figure is the sum of others, as far as rounded amounts can tell. Counts are exact. */
export function isSumOf(figure: number, parts: readonly number[]): boolean {
  const sum = parts.reduce((total, part) => total + part, 0)
  // Rounding is off by less, and counting decimals takes long.
  if (Math.abs(figure - sum) > parts.length) return false
  const slack = roundingSlack([figure, ...parts])
  return !isOver(figure, sum + slack) && !isOver(sum, figure + slack)
}

/** How far a sum of rounded amounts can be off. */
export function roundingSlack(figures: readonly number[]): number {
  const digits = mostDecimals(figures)
  return digits === 0 ? 0 : figures.length / 2 / 10 ** digits
}

function mostDecimals(figures: readonly number[]): number {
  let [most, scale] = [0, 1]
  for (const figure of figures) {
    // Writing out every number takes many times as long.
    if (Math.round(figure * scale) / scale === figure) continue
    most = Math.max(most, decimalsOf(figure))
    scale = 10 ** most
  }
  return most
}

export function decimalsOf(value: number): number {
  const [digits = '', exponent = '0'] = String(value).split('e')
  return Math.max(0, (digits.split('.')[1]?.length ?? 0) - Number(exponent))
}
