import { formatMetricValue } from '../../contract/figure-format'
import { withOtherSlice, zeroOmissionNote } from '../../series/categories/category-cuts'
import type { CategorySeries, CategorySlice } from '../../series/categories/category-series'
import { formatCategoryMeasureValue } from '../../series/categories/category-value-text'
import type { ChartHover } from '../plot/chip-position'
import { totalOf } from './category-values'

export interface ShareSlice {
  readonly label: string
  readonly value: number
  readonly display: string
  /** "12.5%". */
  readonly share: string
  readonly readout: string
}

export interface SharesView {
  readonly slices: readonly ShareSlice[]
  readonly total: number
  readonly notes: readonly string[]
}

export function sharesView(series: CategorySeries): SharesView {
  const { shown, aggregated, zerosOmitted } = withOtherSlice(series.slices)
  const total = totalOf(shown)
  return {
    slices: shareSlices(shown, series, total),
    total,
    notes: [
      ...(aggregated > 0 ? [`${aggregated} smaller categories grouped into Other`] : []),
      ...(zerosOmitted > 0 ? [zeroOmissionNote(zerosOmitted)] : []),
    ],
  }
}

function shareSlices(shown: readonly CategorySlice[], series: CategorySeries, total: number): ShareSlice[] {
  return shown.map(({ label, value }) => {
    const display = formatCategoryMeasureValue(series, value)
    const share = formatMetricValue(total > 0 ? Math.round((value / total) * 1000) / 10 : 0, 'percent')
    return { label, value, display, share, readout: `${label}: ${display} (${share})` }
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
