/*
 * Turns raw data into a card of grouped bars, sideways or upright. GroupedChart normalizes the
 * data and shows the given table if that yields no result. Otherwise GroupedBarCard takes over and
 * decides between a refusal, an empty state and the bars. The card is exported by itself, so a
 * finished result can be drawn without the first step. Both layouts share one view from
 * groupedBars and differ only in the component that draws it and in how dates are ordered.
 */
import { type ReactNode, useMemo } from 'react'
import type { MeasureAxisSeries, SeriesRefusal } from '../../series/categories/category-series'
import { normalizeGroupedBarSeries } from '../../series/measures/grouped-bar-series'
import { groupedChartFallbackNoteText } from '../../series/series-fallback-notes'
import type { ShopifyPeriodComparison, ShopifyPeriodOrder } from '../../series/shopify/shopify-periods'
import { inProgressWeekOf } from '../../series/weeks/whole-weeks'
import { ChartNote } from '../card/card-notes'
import { ChartCard } from '../card/chart-card'
import { ChartFallback } from '../card/chart-fallback'
import { ChartFootnotes } from '../card/chart-footnotes'
import { categoryEmptyStateMessage } from './category-values'
import { groupedBars, groupedBarsDraw } from './grouped-bars'
import { SidewaysGroups } from './sideways-groups'
import { UprightGroups } from './upright-groups'

export interface GroupedBarChartProps {
  readonly title: string
  readonly source: string
  readonly data: unknown
  readonly measures: readonly string[]
  readonly groupBy?: string | undefined
  readonly compare?: ShopifyPeriodComparison | undefined
  readonly periodOrder?: ShopifyPeriodOrder | undefined
  /** The board compares with nothing. */
  readonly compareOff: boolean
  /** Shown when the data can't be drawn as groups. */
  readonly table: ReactNode
}

type Layout = 'sideways' | 'upright'

/** Several measures side by side for each category, or two periods for each measure. */
export function GroupedBarChart(props: GroupedBarChartProps) {
  return <GroupedChart {...props} layout="sideways" />
}

export function UprightGroupedBarChart(props: GroupedBarChartProps) {
  return <GroupedChart {...props} layout="upright" />
}

function GroupedChart(props: GroupedBarChartProps & { readonly layout: Layout }) {
  const { title, source, data, measures, groupBy, compare, periodOrder, compareOff, table, layout } = props
  // Listed prop by prop, so a parent's render alone doesn't repeat the work. A measures array
  // built anew on each render would.
  const result = useMemo(
    () =>
      normalizeGroupedBarSeries(source, data, measures, groupBy, compare, {
        datesInOrder: layout === 'upright',
        off: compareOff,
        order: periodOrder,
      }),
    [source, data, measures, groupBy, compare, compareOff, periodOrder, layout],
  )
  // No result at all differs from a refusal, which is a result with a reason and goes on to the
  // card.
  if (!result) return <ChartFallback note={groupedChartFallbackNoteText()}>{table}</ChartFallback>
  const inProgressWeek = inProgressWeekOf(data)
  return (
    <GroupedBarCard
      title={title}
      result={result}
      layout={layout}
      inProgressWeek={inProgressWeek}
      isComparison={compare !== undefined}
    />
  )
}

interface GroupedBarCardProps {
  readonly title: string
  readonly result: MeasureAxisSeries | SeriesRefusal
  readonly layout: Layout
  readonly inProgressWeek?: string | null
  readonly isComparison?: boolean
}

export function GroupedBarCard({
  title,
  result,
  layout,
  inProgressWeek = null,
  isComparison = false,
}: GroupedBarCardProps) {
  // Hooks have to run in the same order on each render, so this stands above the returns and gives
  // null for a refusal.
  const view = useMemo(
    () => (result.kind === 'series' ? groupedBars(result, { inProgressWeek, isComparison }) : null),
    [result, inProgressWeek, isComparison],
  )
  if (result.kind === 'refusal') return <ChartNote title={title} message={result.reason} />
  // Only a refusal has no view, and it has returned by now, so that half is for the type checker.
  // The other half catches results whose values are all zero or missing.
  if (!view || !groupedBarsDraw(result)) {
    const { labels, series } = result
    // Just the number of slices matters to the message, so zeros will do: no labels means nothing
    // to break down, and some labels mean nothing recorded.
    const probe = { unit: series[0]?.unit ?? null, slices: labels.map((label) => ({ label, value: 0 })) }
    return <ChartNote title={title} message={categoryEmptyStateMessage(probe)} notes={result.barNotes ?? []} />
  }
  // A note that is also a bar note becomes a caption inside the card. The filter below keeps it
  // from appearing again as a footnote.
  const { notes = [], barNotes = [] } = result
  const Groups = layout === 'upright' ? UprightGroups : SidewaysGroups
  return (
    <ChartFootnotes lines={notes.filter((note) => !barNotes.includes(note))}>
      <ChartCard title={title} captions={[...barNotes, ...view.cutNotes]}>
        <Groups view={view} />
      </ChartCard>
    </ChartFootnotes>
  )
}
