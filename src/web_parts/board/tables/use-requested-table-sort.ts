import { useState } from 'react'
import type { TableSort } from './table-sort'

/** The order that a table shows. The reader's choice holds until the board asks for another one. */
export function useRequestedTableSort(requested: TableSort | null) {
  const key = requested ? `${requested.column} ${requested.direction}` : ''
  const [chosen, setChosen] = useState<{ readonly key: string; readonly sort: TableSort | null } | null>(null)
  const isChosen = chosen?.key === key
  const sort = isChosen ? (chosen.sort ?? requested) : requested
  return {
    sort,
    /** Nothing until the reader has chosen, so that the rows aren't sorted twice. */
    resort: isChosen ? chosen.sort : null,
    setSort(update: (previous: TableSort | null) => TableSort | null) {
      const next = update(sort)
      // Back at the board's order, a press could change nothing. Then it turns the column around.
      setChosen({ key, sort: sort && isSameSort(next ?? requested, sort) ? reversed(sort) : next })
    },
  }
}

function isSameSort(one: TableSort | null, other: TableSort): boolean {
  return one?.column === other.column && one.direction === other.direction
}

function reversed({ column, direction }: TableSort): TableSort {
  return { column, direction: direction === 'asc' ? 'desc' : 'asc' }
}
