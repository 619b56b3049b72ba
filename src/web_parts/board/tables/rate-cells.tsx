import { EmptyCell, Td, Th } from './table-cells'
import { formatTableRate, type ResolvedTableRate } from './table-rates'
import type { TableSort } from './table-sort'

type RateHeadsProps = {
  readonly rates: readonly ResolvedTableRate<never>[]
  /** How many columns stand before the rates. */
  readonly start: number
  readonly sort: TableSort | null
}

/** The headers of the columns that a board adds. Only the board can sort by them. */
export function RateHeads({ rates, start, sort }: RateHeadsProps) {
  return rates.map(({ label }, index) => (
    <Th key={label} numeric sortDirection={sort?.column === start + index ? sort.direction : null}>
      {label}
    </Th>
  ))
}

type RateCellsProps<Row> = { readonly rates: readonly ResolvedTableRate<Row>[]; readonly row: Row }

export function RateCells<Row>({ rates, row }: RateCellsProps<Row>) {
  return rates.map(({ label, value, digits }) => {
    const rate = value(row)
    return (
      <Td key={label} numeric>
        {rate === null ? <EmptyCell /> : formatTableRate(rate, digits)}
      </Td>
    )
  })
}
