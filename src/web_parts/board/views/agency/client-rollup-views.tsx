/*
 * Turns the payload of one source into a single figure or a table with a row for each group that
 * is a known client status. The payload is first reduced to a typed reading, recomputed only when
 * `data` changes, and both views draw from that reading alone. A payload without a `rows` array
 * gives no reading and goes to the unread view with all its props. Amounts stay in cents
 * throughout the reading: the figure divides them itself, and the table leaves that to
 * `centsColumn`.
 */
import { useMemo } from 'react'
import { isRecord } from '../../contract/bound-answer'
import { type Figure, NO_FIGURE } from '../../contract/figure-format'
import { numberOrNull, recordsOf, textOrNull, wordOf } from '../../contract/payload-readers'
import { ClientCountLine } from '../../overview/cards/client-count-line'
import { FigureCard } from '../figure-card'
import { figureColumn } from '../rows/columns'
import { UnreadPayloadView } from '../rows/generic-data-view'
import { type RowsColumn, RowsTableCard } from '../rows/rows-table-card'
import type { SourceViewProps, TableOptions } from '../source-view-props'
import { centsColumn, clientStatusColumn, isAgencyClientStatus } from './clients-views'

/**
 * The type of `metric` and the keys of the label record both derive from this list, so a new word
 * fails to compile until it has a label. `agencyRollupFigure` would take it for an amount in
 * cents.
 */
const METRICS = ['mrr', 'ar', 'count'] as const

const AGENCY_ROLLUP_METRIC_LABEL: Readonly<Record<(typeof METRICS)[number], string>> = {
  mrr: 'Retainers per month',
  ar: 'Total AR',
  count: 'Clients',
}

export type AgencyClientRollupReading = {
  readonly metric: (typeof METRICS)[number]
  /** In cents, unless it is a count. */
  readonly value: number | null
  readonly rows: readonly AgencyRollupRow[]
  /** What is counted, how many that are, and how many the viewer may not see. For counts alone. */
  readonly countLabel: string | null
  readonly countTotal: number | null
  readonly hiddenPrivateNote: string | null
}
type AgencyRollupRow = {
  /** A status. */
  readonly group: string
  readonly clientCount: number
  readonly mrrCents: number
  readonly arCents: number
}

/** "agency.client_rollup" */
export function AgencyClientRollupSource(props: SourceViewProps) {
  const { kind, title, data, colorScale, changeColumns, shape } = props
  const rollup = useMemo(() => extractAgencyClientRollup(data), [data])
  if (!rollup) return <UnreadPayloadView {...props} />
  if (kind === 'metric') return <AgencyClientRollupMetricView title={title} data={rollup} />
  return <AgencyClientRollupView {...{ title, colorScale, changeColumns, shape }} data={rollup} />
}

/**
 * Rows whose group is no known status are dropped. A known status with a missing amount keeps its
 * row, with 0 in the gap.
 */
function extractAgencyClientRollup(data: unknown): AgencyClientRollupReading | null {
  // A metric card needs the array too, though it draws no row from it: an empty one is enough.
  if (!isRecord(data) || !Array.isArray(data.rows)) return null
  const metric = wordOf(data.metric, METRICS)
  // The three count fields are read for counts alone, so a `countTotal` sent along with `mrr`
  // can't take the place of the amount.
  const isCount = metric === 'count'
  return {
    metric,
    value: numberOrNull(data.value),
    rows: recordsOf(data.rows).flatMap(({ group, clientCount, mrrCents, arCents }) =>
      isAgencyClientStatus(group)
        ? [
            {
              group,
              clientCount: numberOrNull(clientCount) ?? 0,
              mrrCents: numberOrNull(mrrCents) ?? 0,
              arCents: numberOrNull(arCents) ?? 0,
            },
          ]
        : [],
    ),
    countLabel: (isCount && textOrNull(data.countLabel)) || null,
    countTotal: isCount ? numberOrNull(data.countTotal) : null,
    hiddenPrivateNote: (isCount && textOrNull(data.hiddenPrivateNote)) || null,
  }
}

type ViewProps = { readonly title: string; readonly data: AgencyClientRollupReading }

function AgencyClientRollupMetricView({ title, data }: ViewProps) {
  const { metric, value, countTotal, countLabel, hiddenPrivateNote } = data
  // `countTotal` comes before `value`, even when it is 0, since `??` passes over null alone. An
  // empty `countLabel` is already null in the reading, which lets the fixed label step in.
  return (
    <FigureCard title={title} figure={agencyRollupFigure(countTotal ?? value, metric)}>
      <div className="mt-1">
        <ClientCountLine headline={countLabel ?? AGENCY_ROLLUP_METRIC_LABEL[metric]} hiddenNote={hiddenPrivateNote} />
      </div>
    </FigureCard>
  )
}

function agencyRollupFigure(value: number | null, metric: AgencyClientRollupReading['metric']): Figure {
  if (value === null) return NO_FIGURE
  // With 123450 as `mrr` the figure is 1234.5 in currency, while a count of 12 stays 12.
  return metric === 'count' ? { value, format: 'number' } : { value: value / 100, format: 'currency' }
}

/** One row for each status. */
function AgencyClientRollupView({ data: { rows }, ...table }: ViewProps & TableOptions) {
  return <RowsTableCard {...table} rows={rows} columns={COLUMNS} emptyText="No clients yet." />
}

const COLUMNS: readonly RowsColumn<AgencyRollupRow>[] = [
  clientStatusColumn('group', ({ group }) => group),
  figureColumn('clientCount', 'Clients', ({ clientCount }) => clientCount),
  centsColumn('mrrCents', 'MRR', ({ mrrCents }) => mrrCents),
  centsColumn('arCents', 'AR', ({ arCents }) => arCents),
]
