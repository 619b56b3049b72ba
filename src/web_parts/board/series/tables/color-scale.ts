import { normalised } from '../../data/datasets/dataset-cells'

/** How cells are shaded by their value. */

export const TABLE_COLOR_SCALE_STEP_COUNT = 5

export type ColorScaleRange = { readonly min: number; readonly max: number }

export function tableColorScaleNamesColumn(
  colorScale: readonly string[] | null | undefined,
  key: string,
  label?: string,
): boolean {
  const names = [normalised(key), ...(label === undefined ? [] : [normalised(label)])]
  return (colorScale ?? []).some((name) => names.includes(normalised(name)))
}

/** Nothing for a column whose values are all the same. */
export function tableColorScaleRange(values: readonly unknown[]): ColorScaleRange | null {
  let min = Number.POSITIVE_INFINITY
  let max = Number.NEGATIVE_INFINITY
  for (const value of values) {
    if (typeof value !== 'number' || !Number.isFinite(value)) continue
    min = Math.min(min, value)
    max = Math.max(max, value)
  }
  return min < max ? { min, max } : null
}

/** By rank: the steps are spread evenly, whatever the gaps between the values. Nothing but zeros is the lightest. */
export function tableColorScaleRankSteps(values: readonly unknown[]): ReadonlyMap<number, number> {
  const finite = values.filter((value): value is number => typeof value === 'number' && Number.isFinite(value))
  const distinct = [...new Set(finite)].sort((a, b) => a - b)
  const top = TABLE_COLOR_SCALE_STEP_COUNT - 1
  const only = distinct[0] === 0 ? 0 : top
  return new Map(
    distinct.map((value, index) => [
      value,
      distinct.length === 1 ? only : Math.floor((index * top) / (distinct.length - 1)),
    ]),
  )
}
