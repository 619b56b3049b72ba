import { normalised } from '../data/datasets/dataset-cells'
import { type ColumnTotal, type ColumnTotalOutcome, columnTotal } from '../data/totals/column-total'
import { noSuchColumnDecline } from '../data/totals/source-totals'
import { type NamedColumn, tableColumnNamed } from './table-column-names'
import { formatTableRate, namesRate, noColumnCalled, noRateAcross, type ResolvedTableRate, rateOf } from './table-rates'

export type TableTotalEntry = {
  /** A column's key, or a name that no column has. */
  readonly column: string
  readonly outcome: ColumnTotalOutcome
}

export type TableTotalsRequest = {
  /** As the board names them. */
  readonly columns: readonly string[]
  readonly source: string
  readonly data: unknown
  /** What the rows were read with. */
  readonly params?: Readonly<Record<string, unknown>> | undefined
}

export type TableRateTotal = {
  /** The rate's label. */
  readonly column: string
  readonly outcome:
    | { readonly ok: true; readonly text: string }
    /** In lower case, as the end of a sentence. */
    | { readonly ok: false; readonly reason: string }
}

type ResolveTotals<Row> = (request: TableTotalsRequest, rows: readonly Row[]) => readonly TableTotalEntry[]

/** The total of each column key, over all the rows that were read. */
function resolveTableTotals(request: TableTotalsRequest, rows: readonly unknown[]): TableTotalEntry[] {
  const { columns, source, data, params } = request
  return [...new Set(columns)].map((column) => ({
    column,
    outcome: columnTotal({ source, data, rows, column, params }),
  }))
}

/** The totals that a board asks for, in its order, and the overall rates among them. */
export function resolveTableTotalsWithRates<Row>(
  request: TableTotalsRequest | null | undefined,
  rows: readonly Row[],
  rates: readonly ResolvedTableRate<Row>[],
  columns: readonly NamedColumn[],
  resolve: ResolveTotals<Row> = resolveTableTotals,
): { readonly entries: readonly TableTotalEntry[]; readonly rateTotals: readonly TableRateTotal[] } {
  if (!request) return { entries: [], rateTotals: [] }
  const { columnNames, asked } = splitRateTotals(request, rates)
  const names = totalsNames(columnNames, columns)
  const keys = names.flatMap((name) => ('key' in name ? [name.key] : []))
  const resolved = new Map(
    keys.length > 0 ? resolve({ ...request, columns: keys }, rows).map((entry) => [entry.column, entry]) : [],
  )
  return {
    entries: names.flatMap((name) => {
      if ('key' in name) return resolved.get(name.key) ?? []
      return { column: name.missing, outcome: noSuchColumnDecline() }
    }),
    rateTotals: asked.map((rate) => ({ column: rate.label, outcome: rateTotal(rate, request, rows, resolve) })),
  }
}

function splitRateTotals<Row>(request: TableTotalsRequest, rates: readonly ResolvedTableRate<Row>[]) {
  return {
    columnNames: request.columns.filter((name) => !rates.some(({ label }) => namesRate(name, label))),
    asked: rates.filter(({ label }) => request.columns.some((name) => namesRate(name, label))),
  }
}

type TotalsName = { readonly key: string } | { readonly missing: string }

/** Two names of one column count once. */
function totalsNames(names: readonly string[], columns: readonly NamedColumn[]): TotalsName[] {
  const found = new Map<string, TotalsName>()
  for (const name of names) {
    const column = tableColumnNamed(name, columns)
    const id = column ? `key ${column.key}` : `missing ${normalised(name)}`
    if (!found.has(id)) found.set(id, column ? { key: column.key } : { missing: name })
  }
  return [...found.values()]
}

/** The ratio of the totals: the rates of the rows neither add up nor average. */
function rateTotal<Row>(
  rate: ResolvedTableRate<Row>,
  request: TableTotalsRequest,
  rows: readonly Row[],
  resolve: ResolveTotals<Row>,
): TableRateTotal['outcome'] {
  const { numeratorKey, denominatorKey, numeratorLabel, denominatorLabel, missing, digits, differentCurrencies } = rate
  if (numeratorKey === null || denominatorKey === null) return { ok: false, reason: noColumnCalled(missing) }
  if (differentCurrencies.length > 0) return { ok: false, reason: noRateAcross(differentCurrencies) }
  const entries = resolve({ ...request, columns: [...new Set([numeratorKey, denominatorKey])] }, rows)
  const totals: ColumnTotal[] = []
  for (const [key, label] of [
    [numeratorKey, numeratorLabel],
    [denominatorKey, denominatorLabel],
  ]) {
    const outcome = entries.find(({ column }) => column === key)?.outcome ?? noSuchColumnDecline()
    if (!outcome.ok) {
      const operands = `the total of ${numeratorLabel} by the total of ${denominatorLabel}`
      return { ok: false, reason: `it divides ${operands}, and ${label} has none. ${outcome.reason}` }
    }
    totals.push(outcome.total)
  }
  const [top, bottom] = totals.map(wholeUnits)
  const overall = rateOf(top, bottom)
  if (overall !== null) return { ok: true, text: formatTableRate(overall, digits) }
  return { ok: false, reason: `the total of ${denominatorLabel} is zero, so there is no overall rate.` }
}

/** Money in cents as whole money. */
export function wholeUnits({ value, minorPerMajor }: ColumnTotal): number {
  return value / (minorPerMajor ?? 1)
}
