/*
 * Puts the rows of a sheet, whose cells are known by their place, into a dataset keyed by column,
 * and lets a board read it. A read passes the role check, then the lookup of the table, then the
 * keying of its rows, and last the cut to the entry's params, which gives either a dataset or a
 * reason for failing. The short helpers at the end write the columns that such tables need.
 */
import { A2UI_ACCESS_DENIED, type A2uiBoundSource } from '../../../../src/web_parts/board/contract/bound-answer'
import type {
  DatasetCell,
  DatasetColumn,
  DatasetNotice,
} from '../../../../src/web_parts/board/data/datasets/tabular-dataset'
import { type BoardRead, type BoardSource, bound, failed } from '../board-source'
import { cutToParams } from '../tabular-answer'

/** One table of the agency's sheets: its columns, and its rows in their order. */
export type SheetTable = {
  readonly columns: readonly DatasetColumn[]
  /**
   * Cells stand in the order of `columns`. A shorter row gets null for the columns it lacks, and
   * cells past the last column are dropped.
   */
  readonly rows: readonly (readonly DatasetCell[])[]
  readonly notices?: readonly string[]
}

/** A source whose tables only owners and admins get. Each says when its sheet was read. */
export function sheetSource(id: string, tableOf: (read: BoardRead) => SheetTable | undefined): BoardSource {
  return {
    id,
    read(read): A2uiBoundSource {
      const { caller, state, params } = read
      // This comes before `tableOf`, so a refused caller can't tell whether the table exists.
      if (caller.role !== 'owner' && caller.role !== 'admin') return failed(A2UI_ACCESS_DENIED)
      const table = tableOf(read)
      if (!table) return failed('The sheet has no such table.')
      const { columns, rows, notices = [] } = table
      const readAt = new Date(state.now()).toISOString().slice(0, 16).replace('T', ' ')
      const cut = cutToParams(
        {
          columns,
          rows: rows.map((row) => Object.fromEntries(columns.map(({ key }, index) => [key, cellOf(row[index])]))),
          notices: [...notices, `Read from the sheet on ${readAt} UTC.`].map((text): DatasetNotice => ({ text })),
        },
        params,
      )
      return 'reason' in cut ? failed(cut.reason) : bound({ dataset: cut })
    },
  }
}

/** As a sheet shows it, with two digits after the point. */
function cellOf(value: DatasetCell = null): DatasetCell {
  // 3.14159 becomes 314 and then 3.14, while 2.5 stays 2.5. The default turns a cell that is
  // absent into null.
  return typeof value === 'number' ? Math.round(value * 100) / 100 : value
}

export const text = (key: string, label: string): DatasetColumn => ({ key, label, type: 'string' })
export const month = (key = 'month', label = 'Month'): DatasetColumn => ({ key, label, type: 'date' })
export const count = (key: string, label: string): DatasetColumn => ({ key, label, type: 'number' })
export const points = (key: string, label: string): DatasetColumn => ({ ...count(key, label), format: 'percent' })
export const dollars = (key: string, label: string): DatasetColumn => {
  return { ...count(key, label), format: 'currency', currency: 'USD' }
}
