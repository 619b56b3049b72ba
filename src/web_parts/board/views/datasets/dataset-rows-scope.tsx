import { type ReactNode, useMemo } from 'react'
import { CardColumn } from '../../charts/card/card-column'
import { ChartCaption } from '../../charts/card/card-notes'
import { type RowsFilter, scopeBoundDatasetRows } from '../../data/datasets/dataset-rows-filter'
import { DataNote } from '../data-note'

type DatasetRowsScopeProps = {
  readonly rows: RowsFilter | undefined
  readonly title: string
  readonly data: unknown
  /** Draws the card over the rows that are left. */
  readonly children: (data: unknown) => ReactNode
}

/** Narrows a table to the rows that a card asks for, and says so under it. */
export function DatasetRowsScope({ rows, title, data, children }: DatasetRowsScopeProps) {
  const scoped = useMemo(() => scopeBoundDatasetRows(data, rows), [data, rows])
  if (scoped.kind === 'unchanged') return children(data)
  if (scoped.kind === 'refused') return <DataNote title={title} message={scoped.reason} />
  return <CardColumn below={<ChartCaption>{scoped.caption}</ChartCaption>}>{children(scoped.data)}</CardColumn>
}
