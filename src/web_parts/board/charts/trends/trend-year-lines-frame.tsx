import { type ReactNode, type RefObject, useRef } from 'react'
import { Skeleton } from '../../../kit/controls/skeleton'
import { ChartMeasureLegend } from '../plot/measure-legend'
import { useMockProportionHeight } from '../plot/use-mock-proportion-height'
import { TREND_YEAR_DEFAULT_NAMES, type TrendYearNames } from './trend-year-lines'

/** The plot's least height. It grows with the card. */
export const TREND_YEAR_LINES_HEIGHT = 180
/** Their places among the colours of the series: the first one, and the gray. */
export const TREND_YEAR_SLOTS = { thisYear: 0, lastYear: 6 } as const
export const TREND_YEAR_SHAPES = { thisYear: 'dot', lastYear: 'ring' } as const
/** Last year is drawn over this year where they cross. */
export const TREND_YEAR_LINES = ['thisYear', 'lastYear'] as const

/** Holds the chart's place while its code loads. */
export function TrendYearLinesLoading() {
  const ref = useRef<HTMLDivElement>(null)
  const height = useMockProportionHeight(ref, true, TREND_YEAR_LINES_HEIGHT)
  return (
    <TrendYearLinesFrame names={null} plotWrapRef={ref}>
      <div style={{ height }} className="grid">
        <Skeleton className="h-full" />
      </div>
    </TrendYearLinesFrame>
  )
}

interface TrendYearLinesFrameProps {
  /** Nothing yet: the legend then keeps its place unseen. */
  readonly names: TrendYearNames | null
  readonly plotWrapRef: RefObject<HTMLDivElement | null>
  readonly children: ReactNode
}

export function TrendYearLinesFrame({ names, plotWrapRef, children }: TrendYearLinesFrameProps) {
  return (
    <div className="flex flex-col gap-2">
      <div aria-hidden={!names} className={names ? undefined : 'invisible'}>
        <TrendYearLegend names={names ?? TREND_YEAR_DEFAULT_NAMES} />
      </div>
      <div ref={plotWrapRef} className="relative">
        {children}
      </div>
    </div>
  )
}

function TrendYearLegend({ names }: { readonly names: TrendYearNames }) {
  return (
    <ChartMeasureLegend
      series={[{ measure: names.current }, { measure: names.prior }]}
      colourSlots={TREND_YEAR_LINES.map((key) => TREND_YEAR_SLOTS[key])}
      swatchShapes={TREND_YEAR_LINES.map((key) => TREND_YEAR_SHAPES[key])}
      className=""
    />
  )
}
