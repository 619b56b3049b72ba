import type { ReactNode } from 'react'
import type { DatasetRow, ListTasks } from '../data/datasets/tabular-dataset'

/** A cell of a task List that can be edited in place. */
export type EditableListCell = { readonly taskId: string; readonly taskName: string }
export type ListCellLookup = (row: DatasetRow, column: string) => EditableListCell | null

// Not built yet.
export function useListTaskCells(
  _rows: readonly DatasetRow[],
  _listTasks: ListTasks | undefined,
  _columnLabels: Readonly<Record<string, string>>,
): ListCellLookup | null {
  return null
}

type ListTaskCellProps = {
  readonly cell: EditableListCell
  readonly numeric?: boolean
  readonly children: ReactNode
}

// Not built yet.
export function ListTaskCell({ children }: ListTaskCellProps) {
  return children
}
