/*
 * Orders a table's rows by one column and moves that sort on when a heading is toggled. The sort
 * in force is the caller's or, if the caller passes none, the hook's own state, and the same
 * memoized ordering serves both. A toggle works out the next sort from the one in force and passes
 * through `changeSort`, which tells the caller in either case.
 */
import { useMemo, useState } from 'react'
import { memberOf, type TableColumn, type TableRowEntry } from './table-model'

export type TableSort = { readonly key: string; readonly direction: 'asc' | 'desc' }

type SortOptions = {
  /** The caller's sort: null for none. Without it the table keeps its own. */
  readonly sort?: TableSort | null
  readonly defaultSort?: TableSort | null
  readonly onSortChange?: (sort: TableSort | null) => void
}

export function useColumnSort<Row>(
  entries: readonly TableRowEntry<Row>[],
  columns: readonly TableColumn<Row>[],
  { sort: given, defaultSort = null, onSortChange }: SortOptions,
) {
  const [own, setOwn] = useState(defaultSort)
  // Null from the caller means "unsorted" and must not fall back to `own`, so the test is for
  // undefined alone.
  const sort = given === undefined ? own : given
  // A key that matches no column leaves the entries in their given order.
  const column = columns.find(({ key }) => key === sort?.key)
  const direction = sort?.direction

  const sortedEntries = useMemo(
    () => (column && direction ? sortEntries(entries, column, direction) : entries),
    [entries, column, direction],
  )

  function changeSort(next: TableSort | null) {
    // Under a caller's sort nothing moves until the caller passes the new one back.
    if (given === undefined) setOwn(next)
    onSortChange?.(next)
  }
  return { sort, sortedEntries, changeSort, toggleSort: (key: string) => changeSort(nextSort(sort, key)) }
}

/** Up, down, and off again. */
function nextSort(sort: TableSort | null, key: string): TableSort | null {
  if (sort?.key !== key) return { key, direction: 'asc' }
  return sort.direction === 'asc' ? { key, direction: 'desc' } : null
}

/** Rows without a value come last in both directions. */
function sortEntries<Row>(
  entries: readonly TableRowEntry<Row>[],
  { key, sortValue }: TableColumn<Row>,
  direction: TableSort['direction'],
): TableRowEntry<Row>[] {
  const sign = direction === 'asc' ? 1 : -1
  const valued = entries.map((entry) => ({ entry, value: sortValue ? sortValue(entry.row) : memberOf(entry.row, key) }))
  const isMissing = (value: unknown) => value === null || value === undefined || value === ''
  return valued
    .toSorted((a, b) => {
      // `sign` is left out here, or missing values would come first when descending. Two missing
      // values give 0, and the stable sort keeps their given order.
      if (isMissing(a.value) || isMissing(b.value)) return Number(isMissing(a.value)) - Number(isMissing(b.value))
      return sign * compareValues(a.value, b.value)
    })
    .map(({ entry }) => entry)
}

const collator = new Intl.Collator()

function compareValues(a: unknown, b: unknown): number {
  // 2 and 10 give -8, so 2 comes first. As text "10" would precede "2", which is how a number and
  // a string are compared.
  return typeof a === 'number' && typeof b === 'number' ? a - b : collator.compare(String(a), String(b))
}
