/*
 * Shows a sales forecast payload either as one projected-revenue figure or as a table of buckets.
 * The raw data is first narrowed to a typed reading, and both views work from that reading alone.
 * When the narrowing gives null, the untouched props go to the generic view for unread payloads.
 * The reading's horizon picks the wording in both views, its currency goes into their money
 * formatting, and both take the caution about low confidence from the same helper.
 */
import { useMemo } from 'react'
import { ChartCaption } from '../../charts/card/card-notes'
import { isRecord } from '../../contract/bound-answer'
import { formatMoneyMetric, moneyFigure, NO_FIGURE } from '../../contract/figure-format'
import { numberOrNull, recordsOf, textOrNull, wordOf } from '../../contract/payload-readers'
import { FigureCard } from '../figure-card'
import { figureColumn, textColumn } from '../rows/columns'
import { UnreadPayloadView } from '../rows/generic-data-view'
import { type RowsColumn, RowsTableCard } from '../rows/rows-table-card'
import type { SourceViewProps, TableOptions } from '../source-view-props'

/**
 * The runtime list and the type come from this one place. A horizon added here fails to compile
 * until the label record below has wording for it.
 */
const HORIZONS = ['monthly', 'quarterly', 'annual'] as const
type Horizon = (typeof HORIZONS)[number]

/** The line under the figure, and the header of the periods. */
const SALES_FORECAST_HORIZON_LABEL: Readonly<Record<Horizon, { readonly figure: string; readonly period: string }>> = {
  monthly: { figure: 'Projected revenue by month', period: 'Month' },
  quarterly: { figure: 'Projected revenue by quarter', period: 'Quarter' },
  annual: { figure: 'Projected revenue by year', period: 'Year' },
}

/**
 * Null stands for a number that couldn't be read and is kept apart from 0: a projected revenue of
 * 0 is still formatted as money, while null shows the no-figure mark.
 */
export type SalesForecastReading = {
  readonly horizon: Horizon
  readonly projectedRevenue: number | null
  readonly currency: string | null
  readonly lowConfidence: boolean
  readonly confidenceNote: string | null
  readonly buckets: readonly ForecastBucket[]
}
type ForecastBucket = {
  readonly period: string
  readonly label: string
  readonly pipelineValue: number | null
  readonly forecastValue: number | null
  readonly dealCount: number | null
}

/** "hubspot.sales_forecast" */
export function SalesForecastSource(props: SourceViewProps) {
  const { kind, title, data, format, colorScale, changeColumns, shape } = props
  // Runs before the early return, as a hook must on each render.
  const forecast = useMemo(() => extractSalesForecast(data), [data])
  if (!forecast) return <UnreadPayloadView {...props} />
  if (kind === 'metric') return <SalesForecastMetricView {...{ title, format }} data={forecast} />
  return <SalesForecastView {...{ title, colorScale, changeColumns, shape }} data={forecast} />
}

function extractSalesForecast(data: unknown): SalesForecastReading | null {
  if (!isRecord(data) || data.source !== 'hubspot.sales_forecast') return null
  // A bucket needs a text period and a text label or it is dropped; one whose numbers can't be
  // read stays, with nulls in their place. Low confidence needs a literal true, so 1 or "true"
  // counts as false.
  return {
    horizon: wordOf(data.horizon, HORIZONS),
    projectedRevenue: numberOrNull(data.projected_revenue),
    currency: textOrNull(data.currency_code),
    lowConfidence: data.low_confidence === true,
    confidenceNote: textOrNull(data.confidence_note),
    buckets: recordsOf(data.buckets).flatMap(({ period, label, pipelineValue, forecastValue, dealCount }) =>
      typeof period === 'string' && typeof label === 'string'
        ? [
            {
              ...{ period, label },
              pipelineValue: numberOrNull(pipelineValue),
              forecastValue: numberOrNull(forecastValue),
              dealCount: numberOrNull(dealCount),
            },
          ]
        : [],
    ),
  }
}

type ViewProps = { readonly title: string; readonly data: SalesForecastReading }

function SalesForecastMetricView({ title, data, format }: ViewProps & { readonly format?: string | undefined }) {
  const { projectedRevenue, currency, horizon } = data
  const note = confidenceNoteOf(data)
  return (
    <FigureCard
      title={title}
      figure={projectedRevenue === null ? NO_FIGURE : moneyFigure(projectedRevenue, currency, format)}
      subLabel={SALES_FORECAST_HORIZON_LABEL[horizon].figure}
    >
      {note && <ChartCaption>{note}</ChartCaption>}
    </FigureCard>
  )
}

/** The open deals by when they are expected to close. */
function SalesForecastView({ data, ...table }: ViewProps & TableOptions) {
  const { buckets, horizon, currency } = data
  // Depends on the two values and not on the reading, so a fresh payload with the same horizon and
  // currency keeps the same columns.
  const columns = useMemo(() => forecastColumns(horizon, currency), [horizon, currency])
  const note = confidenceNoteOf(data)
  return (
    <RowsTableCard
      {...{ ...table, columns }}
      rows={buckets}
      above={note && <p className="mb-2 text-muted type-caption">{note}</p>}
      emptyText="No open deals with a future close date to forecast."
    />
  )
}

/**
 * Gives the note only when the flag is set and the text isn't empty. The final null also replaces
 * the false or "" that the && can leave.
 */
function confidenceNoteOf({ lowConfidence, confidenceNote }: SalesForecastReading): string | null {
  return (lowConfidence && confidenceNote) || null
}

function forecastColumns(horizon: Horizon, currency: string | null): RowsColumn<ForecastBucket>[] {
  // The charts of a forecast take money without a currency for the default one, too.
  const formatForecastMoney = (value: number) => formatMoneyMetric(value, currency ?? undefined)
  return [
    {
      ...textColumn<ForecastBucket>('period', SALES_FORECAST_HORIZON_LABEL[horizon].period, ({ label }) => label),
      // Has to stay after the spread, because the later property wins. For a bucket with period
      // "2025-03" and label "Mar 2025", the column's value is "2025-03" and not the label.
      value: ({ period }) => period,
    },
    figureColumn('pipelineValue', 'Pipeline', ({ pipelineValue }) => pipelineValue, formatForecastMoney),
    figureColumn('forecastValue', 'Forecast', ({ forecastValue }) => forecastValue, formatForecastMoney),
    figureColumn('dealCount', 'Deals', ({ dealCount }) => dealCount),
  ]
}
