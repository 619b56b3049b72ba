/*
 * Decides whether a QuickBooks payload is drawn as one figure, a note, a table or the card for
 * unread data. Three readers look at the same payload, for a single figure, for a report table and
 * for a notice that the months are unavailable, and `QuickbooksSource` takes the first fit in a
 * fixed order. The order matters, since one payload can satisfy more than one reader. What a
 * missing figure says to the user is worked out here from its `reason`.
 */
import { useMemo } from 'react'
import { TitledNoteCard } from '../../charts/card/card-notes'
import { CardTitle } from '../../charts/card/card-title'
import { ChatCard } from '../../charts/card/chat-card'
import { isRecord } from '../../contract/bound-answer'
import { moneyFigure } from '../../contract/figure-format'
import { numberOrNull, textOrNull } from '../../contract/payload-readers'
import {
  QUICKBOOKS_AR_TOTAL_MISSING,
  QUICKBOOKS_LINE_MISSING_PREFIX,
  QUICKBOOKS_REPORT_UNREADABLE,
} from '../../data/quickbooks-reasons'
import {
  extractQuickbooksMonthlyUnavailable,
  type QuickbooksMonthlyUnavailable,
  quickbooksMonthlyUnavailableNote,
} from '../../series/books/monthly-pnl'
import { quickbooksReportTable } from '../../series/books/quickbooks-report-table'
import { countFigure, FigureCard } from '../figure-card'
import { UnreadPayloadView } from '../rows/generic-data-view'
import { SimpleTableCard, type TextTable } from '../rows/simple-table-card'
import type { SourceViewProps } from '../source-view-props'

/**
 * Each text is set into "QuickBooks doesn’t report … for this period", so it brings its own
 * article where it needs one.
 */
const QUICKBOOKS_METRIC_LINE_LABEL: ReadonlyMap<string, string> = new Map([
  ['income', 'income'],
  ['cost_of_goods_sold', 'the cost of goods sold'],
  ['gross_profit', 'a gross profit'],
  ['expenses', 'expenses'],
  ['net_operating_income', 'a net operating income'],
  ['net_income', 'a net income'],
])

export type QuickbooksReportMetric = {
  readonly report: string
  readonly currency: string | null
  /**
   * `null` means that the figure is missing, and only then is `reason` read.
   */
  readonly value: number | null
  readonly reason: string | null
}

/** "quickbooks.report": one figure, a report, or a profit and loss by month. */
export function QuickbooksSource(props: SourceViewProps) {
  const { kind, title, data, format, colorScale, changeColumns, shape } = props
  const metric = useMemo(() => extractQuickbooksReportMetric(data), [data])
  const table = useMemo(() => quickbooksReportTable(data), [data])
  const unavailable = extractQuickbooksMonthlyUnavailable(data)
  // A metric card prefers the single figure even if a table can be read too. Other kinds fall back
  // to it only where there is no table, so they still show something.
  if (metric && (kind === 'metric' || !table))
    return <QuickbooksReportMetricView {...{ title, format }} data={metric} />
  // With a readable table, a metric goes on to the row count and a table to the plain report. Any
  // other kind gets the note above the report, and without a table they all get the note.
  if (unavailable && (!table || (kind !== 'metric' && kind !== 'table'))) {
    return <QuickbooksMonthlyUnavailableView title={title} {...unavailable} />
  }
  if (!table) return <UnreadPayloadView {...props} />
  if (kind === 'metric') return <QuickbooksMetricView title={title} table={table} />
  return <SimpleTableCard {...{ title, table, colorScale, changeColumns, shape }} />
}

function extractQuickbooksReportMetric(data: unknown): QuickbooksReportMetric | null {
  // `value` has to be present, but it may be `null`: that is still a figure, shown as unavailable.
  if (!isRecord(data) || data.source !== 'quickbooks.report' || !Object.hasOwn(data, 'value')) return null
  const { report, currency, value, reason } = data
  if (typeof report !== 'string') return null
  return { report, currency: textOrNull(currency), value: numberOrNull(value), reason: textOrNull(reason) }
}

function quickbooksMetricUnavailableNote(reason: string | null): string {
  if (reason === QUICKBOOKS_REPORT_UNREADABLE) return 'QuickBooks returned a report we couldn’t read for this period.'
  if (reason === QUICKBOOKS_AR_TOTAL_MISSING) return 'QuickBooks reports no receivables total for this period.'
  // A reason made of the prefix and "gross_profit" finds "a gross profit". An unlisted line,
  // another reason or `null` leaves this undefined and gets the general sentence.
  const line = reason?.startsWith(QUICKBOOKS_LINE_MISSING_PREFIX)
    ? QUICKBOOKS_METRIC_LINE_LABEL.get(reason.slice(QUICKBOOKS_LINE_MISSING_PREFIX.length))
    : undefined
  return line ? `QuickBooks doesn’t report ${line} for this period.` : 'This figure isn’t available right now.'
}

type QuickbooksReportMetricViewProps = {
  readonly title: string
  readonly data: QuickbooksReportMetric
  readonly format?: string | undefined
}

function QuickbooksReportMetricView({ title, data, format }: QuickbooksReportMetricViewProps) {
  const { value, currency, reason } = data
  // Compared with `null` and not by truthiness, so that a figure of 0 is still drawn as money.
  if (value === null) return <TitledNoteCard title={title}>{quickbooksMetricUnavailableNote(reason)}</TitledNoteCard>
  return <FigureCard title={title} figure={moneyFigure(value, currency, format)} />
}

/** The number of its rows. */
function QuickbooksMetricView({ title, table }: { readonly title: string; readonly table: TextTable }) {
  return <FigureCard title={title} figure={countFigure(table.rows.length)} subLabel="Rows in this report" />
}

type QuickbooksMonthlyUnavailableViewProps = QuickbooksMonthlyUnavailable & { readonly title: string }

/** Says why there are no months, above the report that came in their place. */
function QuickbooksMonthlyUnavailableView({ title, reason, reportData }: QuickbooksMonthlyUnavailableViewProps) {
  const note = quickbooksMonthlyUnavailableNote(reason)
  // The report sits inside the notice here, so it is read from `reportData` and not from the whole
  // payload.
  const table = useMemo(() => quickbooksReportTable(reportData), [reportData])
  if (table) return <SimpleTableCard {...{ title, table, note }} tone="amber" />
  return (
    <ChatCard tone="amber">
      <div className="p-4">
        <CardTitle>{title}</CardTitle>
        <p className="text-muted">{note}</p>
      </div>
    </ChatCard>
  )
}
