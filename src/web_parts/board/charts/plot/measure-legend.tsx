/*
 * Draws a plot's legend as a wrapping list with one entry for each series. The position of an
 * entry picks its colour slot, its swatch shape and its key, so the optional lists run parallel to
 * the series. The swatch turns its slot into a fill and picks size and corners by shape and
 * presentation.
 */
import { cx } from '../../../../renderer/shared/cx'
import { useShopifyCroPresentation } from '../../contract/card-surroundings'
import { chartSeriesFill } from '../chart-series-fill'
import { CHART_TOTAL_SERIES_STROKE } from './chart-constants'

export type SwatchShape = 'dot' | 'square' | 'ring' | 'dash'

interface ChartMeasureLegendProps {
  readonly series: readonly { readonly measure: string }[]
  /** Each entry's place in the colours of the series. Without them they are taken in order. */
  readonly colourSlots?: readonly number[] | undefined
  /**
   * Without this list swatches are small. With a list that is too short, the missing entries
   * become dots, which are larger outside the Cro presentation.
   */
  readonly swatchShapes?: readonly SwatchShape[] | undefined
  readonly className?: string
}

export function ChartMeasureLegend({ series, colourSlots, swatchShapes, className = 'mt-3' }: ChartMeasureLegendProps) {
  return (
    <ul className={cx('flex flex-wrap gap-x-4 gap-y-1', className)}>
      {series.map(({ measure }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two series can have one name, as two stores do.
        <li key={index} className="flex min-w-0 items-center gap-1.5 text-secondary type-caption">
          <Swatch slot={colourSlots?.[index] ?? index} shape={swatchShapes && (swatchShapes[index] ?? 'dot')} />
          <span className="min-w-0 wrap-anywhere">{measure}</span>
        </li>
      ))}
    </ul>
  )
}

interface SwatchProps {
  readonly slot: number
  readonly shape: SwatchShape | undefined
}

function Swatch({ slot, shape }: SwatchProps) {
  const isCro = useShopifyCroPresentation()
  const { fill, fillOpacity } = chartSeriesFill(slot)
  // A dash ignores its slot's fill, yet still uses up a position: without colour slots, the entry
  // after it at index 2 takes slot 2.
  if (shape === 'dash') {
    return (
      <span
        aria-hidden
        className="w-4 shrink-0 border-t-2 border-dashed"
        style={{ color: CHART_TOTAL_SERIES_STROKE }}
      />
    )
  }
  if (shape === 'ring') {
    return (
      <span
        aria-hidden
        className="size-2.5 shrink-0 rounded-full border-2"
        style={{ borderColor: fill, opacity: fillOpacity }}
      />
    )
  }
  const isSmall = !shape || (isCro && shape === 'dot')
  // Ring and dash have returned by now, so this presentation squares only what is left.
  const isSquare = shape === 'square' || isCro
  return (
    <span
      aria-hidden
      className={cx('shrink-0', isSmall ? 'size-2' : 'size-2.5', isSquare ? 'rounded-[2px]' : 'rounded-full')}
      style={{ backgroundColor: fill, opacity: fillOpacity }}
    />
  )
}
