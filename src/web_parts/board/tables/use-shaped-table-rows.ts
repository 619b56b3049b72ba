import { useMemo } from 'react'
import type { TableShapeColumn } from './table-column-names'
import { TABLE_PAGE_SIZE } from './table-page-size'
import { type ResolvedTableRate, rateShapeColumns, resolveTableRates, withRateDigits } from './table-rates'
import { type SortDirection, shapeTableRows, type TableRowShapeRequest, type TableSort } from './table-sort'

export type ShapedTable<Row> = {
  /** In the board's order, and no more than it asks for. */
  readonly rows: readonly Row[]
  readonly requestedSort: TableSort | null
  readonly capped: boolean
  readonly pageSize: number
  readonly rates: readonly ResolvedTableRate<Row>[]
  /** The number of the table's own columns. */
  readonly rateColumnStart: number
}

const NO_RATES: readonly never[] = []

/** Nothing when a board asks nothing of a table's rows. */
export function tableRowShapeRequest(
  limit: number | undefined,
  sortBy: string | undefined,
  order: SortDirection | undefined,
  rates: TableRowShapeRequest['rates'],
): TableRowShapeRequest | undefined {
  const hasSort = Boolean(sortBy?.trim())
  if (limit === undefined && !hasSort && !rates?.length) return undefined
  return {
    ...(limit !== undefined && { limit }),
    ...(hasSort && { sortBy }),
    ...(order && { order }),
    ...(rates?.length && { rates }),
  }
}

/** The rows that a table shows before its reader sorts them. Keep `rows` and `columns` stable between renders. */
export function useShapedTableRows<Row>(
  rows: readonly Row[],
  request: TableRowShapeRequest | null | undefined,
  columns: readonly TableShapeColumn<Row>[],
): ShapedTable<Row> {
  const { limit, sortBy, order, rates: requestedRates } = request ?? {}
  const rates = useMemo(
    () =>
      requestedRates?.length
        ? resolveTableRates(requestedRates, columns).map((rate) => withRateDigits(rate, rows))
        : NO_RATES,
    [requestedRates, columns, rows],
  )
  return useMemo(() => {
    const sortable = rates.length > 0 ? [...columns, ...rateShapeColumns(rates)] : columns
    const { sortedBy, ...shaped } = shapeTableRows(rows, { limit, sortBy, order }, sortable)
    return {
      ...shaped,
      requestedSort: sortedBy,
      pageSize: limit ?? TABLE_PAGE_SIZE,
      rates,
      rateColumnStart: columns.length,
    }
  }, [rows, limit, sortBy, order, rates, columns])
}
