import type { WorkloadRow } from '../model/workload-rows'

/** Where a bar can be dropped: one person's week. */
export type CellDropData = {
  readonly id: string
  /** Null for the row of nobody. */
  readonly userId: string | null
  readonly weekStart: string
  readonly label: string
  readonly row: number
  readonly week: number
}

/** By row and week. */
export type DropCells = readonly (readonly CellDropData[])[]

export function dropCellsOf(rows: readonly WorkloadRow[], weekStarts: readonly string[]): DropCells {
  return rows.map(({ person: { key, userId, label } }, row) =>
    weekStarts.map((weekStart, week) => ({ id: `${key}|${weekStart}`, userId, weekStart, label, row, week })),
  )
}
