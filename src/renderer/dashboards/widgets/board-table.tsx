/*
 * Draws a table widget from its columns and rows of cells, and adds a note with a link to the web
 * when there are more rows than were sent. The columns decide how many cells a row has and how
 * they align, in the head and the body alike.
 */
import type { DashboardWidget } from '../../../bridge/dashboards/dashboards'
import { cx } from '../../shared/cx'
import { DASHBOARDS_COPY } from '../dashboards-copy'
import { OpenOnWebLink } from '../messages'
import { Empty } from './widget-parts'

type BoardTableProps = Extract<DashboardWidget, { kind: 'table' }> & { readonly webLink: string | null }

/** As many rows as the platform sent. The rest is on the web. */
export function BoardTable({ title, columns, rows, totalRows, webLink }: BoardTableProps) {
  // Returns before totalRows is looked at, so a table without rows shows no note about further
  // ones.
  if (rows.length === 0) return <Empty>{DASHBOARDS_COPY.noData}</Empty>
  // Used for head and body cells, so the heading of a numeric column lines up with its figures at
  // the end edge. The first column doesn't wrap in either case.
  const cellClass = (column: number) =>
    cx(
      'py-2 pe-4 last:pe-0',
      columns[column]?.numeric ? 'whitespace-nowrap text-end tabular-nums' : 'text-start',
      column === 0 && 'whitespace-nowrap',
    )
  // Body cells come from walking the columns, not the row's own cells: with three columns, a row
  // of two gets an empty third cell, and a fourth cell would not appear. The note below needs a
  // real difference: 50 rows of 1200 give the counts 50 and 1,200, while 50 of 50 give no note.
  return (
    <>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex lint/a11y/useSemanticElements: it scrolls by keyboard, and is no form. */}
      <div role="group" aria-label={title} tabIndex={0} className="overflow-x-auto -outline-offset-2">
        <table className="w-full border-collapse">
          <thead>
            <tr className="border-border border-b">
              {columns.map(({ label }, column) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: columns may share a name, and never move.
                <th key={column} scope="col" className={cx(cellClass(column), 'text-secondary type-label')}>
                  {label}
                </th>
              ))}
            </tr>
          </thead>
          <tbody>
            {rows.map((cells, row) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: the rows never move.
              <tr key={row} className="border-divider border-b last:border-b-0">
                {columns.map((_, column) => (
                  // biome-ignore lint/suspicious/noArrayIndexKey: the same.
                  <td key={column} className={cx(cellClass(column), column === 0 ? 'text-primary' : 'text-secondary')}>
                    {cells[column]}
                  </td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      </div>
      {totalRows > rows.length && (
        <div className="flex flex-wrap items-center justify-between gap-2 text-secondary">
          {DASHBOARDS_COPY.tableShown(rows.length.toLocaleString('en-US'), totalRows.toLocaleString('en-US'))}
          <OpenOnWebLink href={webLink} />
        </div>
      )}
    </>
  )
}
