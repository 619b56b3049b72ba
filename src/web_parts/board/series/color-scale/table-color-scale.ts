/** The shades of a colour scale, from the lowest value to the highest. */
export const TABLE_COLOR_SCALE_CLASSES = [
  'bg-[rgb(var(--chart-series-0)/0.1)]',
  'bg-[rgb(var(--chart-series-0)/0.21)]',
  'bg-[rgb(var(--chart-series-0)/0.32)]',
  'bg-[rgb(var(--chart-series-0)/0.43)]',
  'bg-[rgb(var(--chart-series-0)/0.54)]',
] as const
export const TABLE_COLOR_SCALE_STEP_COUNT = TABLE_COLOR_SCALE_CLASSES.length

/** The step of each value by its rank, whatever the distances between the values. */
export function tableColorScaleRankSteps(values: readonly number[]): ReadonlyMap<number, number> {
  const ranked = [...new Set(values.filter(Number.isFinite))].sort((a, b) => a - b)
  const top = TABLE_COLOR_SCALE_STEP_COUNT - 1
  const last = ranked.length - 1
  return new Map(ranked.map((value, rank) => [value, last === 0 ? top : Math.floor((rank * top) / last)]))
}
