import { type ColorScaleRange, TABLE_COLOR_SCALE_STEP_COUNT } from '../series/tables/color-scale'

/** Faint enough for the figures on them to be read. */
export const TABLE_COLOR_SCALE_CLASSES = [
  'bg-[rgb(var(--chart-series-0)/0.1)]',
  'bg-[rgb(var(--chart-series-0)/0.21)]',
  'bg-[rgb(var(--chart-series-0)/0.32)]',
  'bg-[rgb(var(--chart-series-0)/0.43)]',
  'bg-[rgb(var(--chart-series-0)/0.54)]',
] as const

/** A cell's shade, by where its value lies between the smallest and the largest of its column. */
export function tableColorScaleShadeClassName(value: unknown, range: ColorScaleRange | null): string | null {
  if (!range || typeof value !== 'number' || !Number.isFinite(value)) return null
  const place = (value - range.min) / (range.max - range.min)
  const step = Math.min(Math.floor(place * TABLE_COLOR_SCALE_STEP_COUNT), TABLE_COLOR_SCALE_STEP_COUNT - 1)
  return TABLE_COLOR_SCALE_CLASSES[Math.max(0, step)] ?? null
}
