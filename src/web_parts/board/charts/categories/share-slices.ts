/*
 * Turns a category series into what a chart of shares needs: slices with their texts, a total and
 * notes. The series first goes through withOtherSlice, and both the sum for the shares and the
 * slices come from that shortened list, while the printed total comes from categoryTotal.
 * Separately, sectorHoverAnchor finds the point on a sector where its hover chip stands.
 */
import { formatMetricValue } from '../../contract/figure-format'
import { categoryTotal, withOtherSlice, zeroOmissionNote } from '../../series/categories/category-cuts'
import type { CategorySeries, CategorySlice } from '../../series/categories/category-series'
import { formatCategoryMeasureValue } from '../../series/categories/category-value-text'
import type { ChartHover } from '../plot/chip-position'

export interface ShareSlice {
  readonly label: string
  readonly value: number
  readonly display: string
  /** "12.5%". Nothing where a part of the whole is missing. */
  readonly share: string | null
  readonly readout: string
}

export interface SharesView {
  readonly slices: readonly ShareSlice[]
  /** Nothing where the values have none. */
  readonly total: number | null
  readonly notes: readonly string[]
}

export function sharesView(series: CategorySeries): SharesView {
  const { shown, aggregated, zerosOmitted } = withOtherSlice(series.slices)
  // With anything aggregated, the last shown slice is taken to be the grouped one. shareSlices
  // finds it again by identity, so the slice objects must not be copied in between.
  const folded = aggregated > 0 ? shown.at(-1) : undefined
  const { value: total, hasShares, note } = categoryTotal(series)
  // Shares are taken of the sum of the shown slices, not of the total, which can be null. A null
  // here leaves out every share.
  const whole = hasShares ? shown.reduce((sum, { value }) => sum + value, 0) : null
  return {
    slices: shareSlices(shown, series, whole, folded),
    total,
    notes: [
      ...(note ? [note] : []),
      ...(aggregated > 0 ? [`${aggregated} smaller categories grouped into Other`] : []),
      ...(zerosOmitted > 0 ? [zeroOmissionNote(zerosOmitted)] : []),
    ],
  }
}

function shareSlices(
  shown: readonly CategorySlice[],
  series: CategorySeries,
  whole: number | null,
  folded: CategorySlice | undefined,
): ShareSlice[] {
  return shown.map((slice) => {
    const { label, value } = slice
    // People of several categories have no sum.
    const hasNoSum = slice === folded && series.adds === 'people'
    const display = hasNoSum ? '—' : formatCategoryMeasureValue(series, value)
    // Rounds to a tenth of a percent: 1 of 3 gives 333 / 10 = 33.3. Three such slices add up to
    // 99.9, not 100. A whole of zero gives 0 instead of dividing by it.
    const part = whole && whole > 0 ? Math.round((value / whole) * 1000) / 10 : 0
    const share = whole === null ? null : formatMetricValue(part, 'percent')
    return { label, value, display, share, readout: `${label}: ${display}${share === null ? '' : ` (${share})`}` }
  })
}

interface Sector {
  readonly cx: number
  readonly cy: number
  /** In radians, clockwise from the top. */
  readonly midAngle: number
  readonly outerRadius: number
  readonly readout: string
}

/** The chip of a slice stands at this part of its radius. */
export function sectorHoverAnchor(
  { cx, cy, midAngle, outerRadius, readout }: Sector,
  radiusFraction: number,
): ChartHover {
  const radius = outerRadius * radiusFraction
  return { readout, x: cx + radius * Math.sin(midAngle), y: cy - radius * Math.cos(midAngle) }
}
