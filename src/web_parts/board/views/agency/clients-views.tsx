/*
 * Shows a client payload as a table of clients or as one count, depending first on the payload's
 * shape and only then on the kind of card. Two readers look at the same data: one needs a
 * `clients` array, the other refuses it, so at most one of them gives a result. The column
 * builders and the status check are exported, and the rollup by status uses them too, which keeps
 * statuses and cents alike in both tables.
 */
import { useMemo } from 'react'
import { isRecord } from '../../contract/bound-answer'
import { formatMetricValue } from '../../contract/figure-format'
import { numberOrNull, recordsOf } from '../../contract/payload-readers'
import { normalised } from '../../data/datasets/dataset-cells'
import { badgeTone } from '../../data/tables/badge-tone'
import { ROLLUP_STATUS_LABEL } from '../../series/categories/fixed-sources'
import { countFigure, FigureCard } from '../figure-card'
import { figureColumn, textColumn } from '../rows/columns'
import { NoFigureMetricView, UnreadPayloadView } from '../rows/generic-data-view'
import { type RowsColumn, RowsTableCard } from '../rows/rows-table-card'
import type { SourceViewProps, TableOptions } from '../source-view-props'

export type AgencyClientRow = {
  readonly name: string
  /** "red", "yellow" or "green". */
  readonly status: string
  readonly mrrCents: number
  readonly arCents: number
  readonly arDaysOverdue: number | null
}
export type AgencyClientsReading = { readonly clients: readonly AgencyClientRow[] }
export type AgencyClientsCountReading = { readonly count: number; readonly total: number | null }

/** "agency.clients": the clients, or how many of them are at risk. */
export function AgencyClientsSource(props: SourceViewProps) {
  const { kind, title, source, data, columns, totals, colorScale, changeColumns, shape } = props
  const clients = useMemo(() => extractAgencyClients(data), [data])
  // Hooks have to run in the same order on each render, so both readings are made before the first
  // return.
  const count = useMemo(() => extractAgencyClientsMetric(data), [data])
  // A count is drawn as a figure whatever `kind` says, because such a payload has no rows for a
  // table.
  if (count) return <AgencyClientsMetricView title={title} data={count} />
  if (!clients) return <UnreadPayloadView {...props} />
  // Here the payload holds rows but no count, and the card says so rather than counting the rows
  // itself.
  if (kind === 'metric') return <NoFigureMetricView title={title} source={source} />
  return <AgencyClientsView {...{ title, columns, totals, colorScale, changeColumns, shape }} data={clients} />
}

/**
 * A client needs a text as its name and a known status, or it is left out. Missing amounts become
 * 0, but missing overdue days stay null, so that "not known" differs from 0 days.
 */
function extractAgencyClients(data: unknown): AgencyClientsReading | null {
  if (!isRecord(data) || !Array.isArray(data.clients)) return null
  return {
    clients: recordsOf(data.clients).flatMap(({ name, status, mrrCents, arCents, arDaysOverdue }) =>
      typeof name === 'string' && isAgencyClientStatus(status)
        ? [
            {
              ...{ name, status },
              mrrCents: numberOrNull(mrrCents) ?? 0,
              arCents: numberOrNull(arCents) ?? 0,
              arDaysOverdue: numberOrNull(arDaysOverdue),
            },
          ]
        : [],
    ),
  }
}

/**
 * `Object.hasOwn` keeps inherited names out: with `in`, a status such as "toString" would pass as
 * known.
 */
export function isAgencyClientStatus(status: unknown): status is string {
  return typeof status === 'string' && Object.hasOwn(ROLLUP_STATUS_LABEL, status)
}

function extractAgencyClientsMetric(data: unknown): AgencyClientsCountReading | null {
  const count = isRecord(data) && !Array.isArray(data.clients) ? numberOrNull(data.count) : null
  // A count of 0 is a valid reading, hence the test against null. The total may be missing, and
  // then the line under the figure leaves it out.
  return isRecord(data) && count !== null ? { count, total: numberOrNull(data.total) } : null
}

type AgencyClientsMetricViewProps = { readonly title: string; readonly data: AgencyClientsCountReading }

function AgencyClientsMetricView({ title, data: { count, total } }: AgencyClientsMetricViewProps) {
  const subLabel = total === null ? 'At risk now' : `At risk now · ${formatMetricValue(total)} managed`
  return <FigureCard title={title} figure={countFigure(count)} subLabel={subLabel} />
}

type AgencyClientsViewProps = TableOptions &
  Pick<SourceViewProps, 'columns' | 'totals'> & { readonly data: AgencyClientsReading }

function AgencyClientsView({ data, columns: requested, ...table }: AgencyClientsViewProps) {
  const columns = useMemo(() => projectAgencyClientColumns(requested), [requested])
  // `includes` compares by identity, which works because the projection hands back the very
  // objects of `AGENCY_CLIENT_COLUMNS`. If it made copies, each column would count as hidden, the
  // shown ones too. The table gets the hidden ones so that a rate or a sort can still use them.
  const hiddenColumns = useMemo(() => AGENCY_CLIENT_COLUMNS.filter((column) => !columns.includes(column)), [columns])
  return (
    <RowsTableCard
      {...{ ...table, columns, hiddenColumns }}
      rows={data.clients}
      readerSorts
      emptyText="No clients yet."
    />
  )
}

/** A total is in whole units, and a rate must agree with it. */
export function centsColumn<Row>(key: string, label: string, of: (row: Row) => number): RowsColumn<Row> {
  // The division belongs in the value, not in the formatter alone: 300000 cents is 3000 to
  // whatever sorts, sums or divides the column.
  const wholeOf = (row: Row) => of(row) / 100
  return figureColumn(key, label, wholeOf, (value) => formatMetricValue(value, 'currency'))
}

/**
 * Leads from the label shown back to the tone of its status. Labels must differ, since the later
 * of two equal ones would win.
 */
const STATUS_TONES = new Map(Object.entries(ROLLUP_STATUS_LABEL).map(([status, label]) => [label, badgeTone(status)]))

/** Its colours follow the status itself: the words "At risk" and "Watch" would both be amber. */
export function clientStatusColumn<Row>(key: string, of: (row: Row) => string): RowsColumn<Row> {
  return {
    ...textColumn<Row>(key, 'Status', (row) => ROLLUP_STATUS_LABEL[of(row)] ?? of(row)),
    // The tone is looked up by the cell's text. A status without a label is shown as it is and
    // finds no tone here, unless it happens to match a label.
    toneOf: (text) => STATUS_TONES.get(text) ?? null,
  }
}

const AGENCY_CLIENT_COLUMNS: readonly RowsColumn<AgencyClientRow>[] = [
  textColumn('name', 'Client', ({ name }) => name),
  clientStatusColumn('status', ({ status }) => status),
  centsColumn('mrrCents', 'MRR', ({ mrrCents }) => mrrCents),
  centsColumn('arCents', 'AR', ({ arCents }) => arCents),
  figureColumn('arDaysOverdue', 'Days overdue', ({ arDaysOverdue }) => arDaysOverdue),
]

/** The asked columns in the table's own order, always with the name. */
function projectAgencyClientColumns(requested: readonly string[] | undefined): readonly RowsColumn<AgencyClientRow>[] {
  // With no request the set is empty, nothing matches, and the full table is shown.
  const names = new Set(requested?.map(normalised))
  const isNamed = ({ key, label }: RowsColumn<AgencyClientRow>) =>
    names.has(normalised(key)) || names.has(normalised(label))
  // A request that names none of these columns gives all of them rather than a table of names
  // alone. With `mrrCents` or "MRR" asked for, the result is the name and that column.
  if (!AGENCY_CLIENT_COLUMNS.some(isNamed)) return AGENCY_CLIENT_COLUMNS
  return AGENCY_CLIENT_COLUMNS.filter((column) => column.key === 'name' || isNamed(column))
}
