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
      setChosen({ key, sort: update(sort) })
    },
  }
}
