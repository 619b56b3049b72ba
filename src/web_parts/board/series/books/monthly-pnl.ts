import { isRecord } from '../../contract/bound-answer'
import { numberOrNull } from '../../contract/payload-readers'

/**
 * A profit and loss of QuickBooks by month. The books are closed by the month, so no chart of them has weeks or days.
 * Money is in the currency of the books.
 */
export type QuickbooksMonthlyPnl = {
  readonly currency: string | null
  /** "2026-03", in the server's order. */
  readonly months: readonly string[]
  /** A figure for each month. `net` is missing where the server sends none. */
  readonly series: {
    readonly income: readonly number[]
    readonly expenses: readonly number[]
    readonly net: readonly number[] | null
  }
  readonly lines: readonly PnlReportLine[]
}

/** A line of the report itself, "Rent". */
export type PnlReportLine = { readonly label: string; readonly figures: readonly (number | null)[] }

/** Why QuickBooks gave no months, with the report that it gave instead. */
export type QuickbooksMonthlyUnavailable = {
  readonly reason: QuickbooksMonthlyUnavailableReason
  readonly reportData: unknown
}

const UNAVAILABLE_NOTES = {
  monthly_columns_missing:
    'QuickBooks returned this profit & loss as a single period, so there’s no month-by-month breakdown to chart. The totals for that period are below.',
  pnl_sections_missing: 'This profit & loss has no income or expense sections to chart month by month.',
  report_unreadable: 'QuickBooks returned a profit & loss we couldn’t read as a monthly breakdown.',
}
export type QuickbooksMonthlyUnavailableReason = keyof typeof UNAVAILABLE_NOTES

type Payload = Readonly<Record<string, unknown>>

/** A payload with a month that is no text isn't read at all. */
export function readQuickbooksMonthlyPnl(data: unknown): QuickbooksMonthlyPnl | null {
  if (!isProfitAndLoss(data)) return null
  const { months, series, currency, lines } = data
  if (!Array.isArray(months) || !isRecord(series) || !months.every((month) => typeof month === 'string')) return null
  const figures = (list: unknown) => figuresByMonth(list, months.length).map((figure) => figure ?? 0)
  return {
    currency: typeof currency === 'string' ? currency : null,
    months,
    series: {
      income: figures(series.income),
      expenses: figures(series.expenses),
      net: Array.isArray(series.net) ? figures(series.net) : null,
    },
    lines: readPnlReportLines(lines, months.length),
  }
}

function readPnlReportLines(value: unknown, monthCount: number): PnlReportLine[] {
  const lines: readonly unknown[] = Array.isArray(value) ? value : []
  return lines.flatMap((line) =>
    isRecord(line) && typeof line.label === 'string'
      ? [{ label: line.label, figures: figuresByMonth(line.figures, monthCount) }]
      : [],
  )
}

export function extractQuickbooksMonthlyUnavailable(data: unknown): QuickbooksMonthlyUnavailable | null {
  if (!isProfitAndLoss(data) || data.monthly !== 'unavailable') return null
  const { reason, reportData } = data
  return isUnavailableReason(reason) ? { reason, reportData } : null
}

/** Stands above the table of the report that QuickBooks returned. */
export function quickbooksMonthlyUnavailableNote(reason: QuickbooksMonthlyUnavailableReason): string {
  return UNAVAILABLE_NOTES[reason]
}

export function isProfitAndLoss(data: unknown): data is Payload {
  return isRecord(data) && data.source === 'quickbooks.report' && data.report === 'profit_and_loss'
}

/** The figure of one month, by its place in the list of months. */
export function figureAt(list: unknown, place: number): number | null {
  return Array.isArray(list) ? numberOrNull(list[place]) : null
}

function figuresByMonth(list: unknown, monthCount: number): (number | null)[] {
  return Array.from({ length: monthCount }, (_, place) => figureAt(list, place))
}

function isUnavailableReason(reason: unknown): reason is QuickbooksMonthlyUnavailableReason {
  return typeof reason === 'string' && Object.hasOwn(UNAVAILABLE_NOTES, reason)
}
