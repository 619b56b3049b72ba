import { formatMetricValue, formatMoneyMetric } from '../../contract/figure-format'
import type { RowsColumn } from './rows-table-card'

/** Empty cells are `null`. */
export function textColumn<Row>(key: string, label: string, of: (row: Row) => string | null): RowsColumn<Row> {
  return { key, label, value: of, text: of }
}

/** A column of counts, unless `format` says otherwise. */
export function figureColumn<Row>(
  key: string,
  label: string,
  of: (row: Row) => number | null,
  format: (value: number) => string = (value) => formatMetricValue(value),
): RowsColumn<Row> {
  return {
    ...{ key, label, numeric: true, value: of },
    text(row) {
      const value = of(row)
      return value === null ? null : format(value)
    },
  }
}

/** Without a currency it shows plain numbers. */
export function moneyColumn<Row>(
  key: string,
  label: string,
  of: (row: Row) => number | null,
  currency: string | null,
): RowsColumn<Row> {
  return figureColumn(key, label, of, (value) => formatMoneyMetric(value, currency))
}
