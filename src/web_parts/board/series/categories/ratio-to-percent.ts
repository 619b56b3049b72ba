/** 0.285 is 28.5, without the last binary digits of the product. */
export function ratioToPercent(ratio: number): number {
  return Number((ratio * 100).toFixed(10))
}
