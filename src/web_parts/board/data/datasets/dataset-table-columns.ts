import { DEFAULT_CURRENCY } from '../../contract/figure-format'
import { type ColumnTotalOutcome, columnTotal } from '../totals/column-total'
import { columnNamed } from './dataset-cells'
import { declaredTotalFormat, roundedTotal } from './dataset-metric'
import type { Dataset, DatasetColumn } from './tabular-dataset'

/** What a table over a dataset shows: which columns, and which totals under them. */

export type DatasetTotalsRequest = {
  /** Column keys. */
  readonly columns: readonly string[]
  readonly source: string
  readonly data: unknown
}

export type DatasetTotalEntry = { readonly column: string; readonly outcome: ColumnTotalOutcome }

export function resolveDatasetTotals(
  request: DatasetTotalsRequest | null | undefined,
  { columns, rows }: Dataset,
): DatasetTotalEntry[] {
  if (!request) return []
  const { source, data } = request
  return [...new Set(request.columns)].map((key) => {
    const column = columns.find((known) => known.key === key)
    const format = declaredTotalFormat(column)
    const outcome = columnTotal({ source, data, rows, column: key, format })
    if (!outcome.ok) return { column: key, outcome }
    // The cells above it show their numbers as they are, whatever the column's name says of cents.
    const inCellUnits = { minorPerMajor: null, currency: column?.currency ?? DEFAULT_CURRENCY }
    return { column: key, outcome: { ok: true, total: { ...roundedTotal(outcome.total, rows), ...inCellUnits } } }
  })
}

/** The columns that a table asked for, in its order. All of them when none is known. */
export function projectDatasetColumns(
  columns: readonly DatasetColumn[],
  requested?: readonly string[] | null,
): readonly DatasetColumn[] {
  const picked = new Set((requested ?? []).flatMap((name) => columnNamed(columns, name) ?? []))
  return picked.size > 0 ? [...picked] : columns
}
