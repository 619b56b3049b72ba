/*
 * Shows the rows of the value panel in two layouts, a table and a list of cards, from the same
 * rows and figures. The caller decides which figures appear, and whether rows can be opened by
 * passing a handler or leaving it out. Both layouts share the cells for names and figures, so a
 * value reads the same in either.
 */
import { useMemo } from 'react'
import { Table } from '../../../data-table/table'
import type { TableColumn } from '../../../data-table/table-model'
import { MarginCell } from '../shared/cockpit-cells'
import { formatCompactUsd } from '../shared/cockpit-figures'
import {
  CAPACITY_COCKPIT_COLUMNS,
  CAPACITY_COCKPIT_TOTAL,
  ROLE_PERFORMANCE_OPEN_ROW_TIP,
} from './capacity-cockpit-copy'
import type { CockpitFigure, CockpitFigures, CockpitValueRow } from './value-rows'

const TABLE_MAX_HEIGHT_PX = 560

interface CapacityCockpitTableProps {
  readonly nameHeader: string
  readonly rows: readonly CockpitValueRow[]
  readonly figures: readonly CockpitFigure[]
  /**
   * Null leaves out the summary row. The totals appear in the table alone, as the cards have no
   * line for them.
   */
  readonly totals: CockpitFigures | null
  readonly onOpenRow?: ((row: CockpitValueRow) => void) | undefined
}

/** A table where there is room for one, and else a card for each row. */
export function CapacityCockpitTable({ nameHeader, rows, figures, totals, onOpenRow }: CapacityCockpitTableProps) {
  // The columns are made anew when the header, the figures or the handler change. Callers
  // therefore pass a constant list of figures and a memoised handler; a fresh array or function on
  // each render would undo the memo.
  const columns = useMemo((): TableColumn<CockpitValueRow>[] => {
    const name: TableColumn<CockpitValueRow> = {
      ...{ key: 'name', header: nameHeader, width: '40%' },
      cell: (row) => <NameCell row={row} onOpenRow={onOpenRow} />,
    }
    const ofFigures = figures.map((figure): TableColumn<CockpitValueRow> => {
      const cell = (row: CockpitValueRow) => <FigureCell figure={figure} value={row[figure]} />
      return { key: figure, header: CAPACITY_COCKPIT_COLUMNS[figure], align: 'right', cell }
    })
    return [name, ...ofFigures]
  }, [nameHeader, figures, onOpenRow])
  const summaryRow = useMemo(() => {
    if (!totals) return undefined
    // The entries carry the same figure names as the column keys, so a total can be matched to its
    // column whatever the order of the figures.
    const cells = figures.map((figure) => [figure, <FigureCell key={figure} figure={figure} value={totals[figure]} />])
    return { label: CAPACITY_COCKPIT_TOTAL, cells: Object.fromEntries(cells), className: 'font-semibold' }
  }, [figures, totals])
  // Both layouts are in the document at once, and the width of the container, not of the window,
  // hides one of them. A name can therefore be found twice in the markup.
  return (
    <div className="@container">
      <div className="@2xl:block hidden overflow-hidden rounded-card border border-border">
        <Table
          ariaLabel={nameHeader}
          data={rows}
          columns={columns}
          getRowId={({ key }) => key}
          maxHeight={TABLE_MAX_HEIGHT_PX}
          trailingFiller={false}
          summaryRow={summaryRow}
          readOnly={!onOpenRow}
        />
      </div>
      <ul aria-label={nameHeader} className="@2xl:hidden grid gap-2">
        {rows.map((row) => (
          <ValueCard key={row.key} {...{ row, figures, onOpenRow }} />
        ))}
      </ul>
    </div>
  )
}

type ValueCardProps = Pick<CapacityCockpitTableProps, 'figures' | 'onOpenRow'> & { readonly row: CockpitValueRow }

/**
 * The margin stands in the corner beside the name, so the list below skips it. With all four
 * figures the list has three lines; with revenue alone it has one, and the corner stays empty.
 */
function ValueCard({ row, figures, onOpenRow }: ValueCardProps) {
  return (
    <li className="rounded-card border border-border bg-surface p-3">
      <div className="flex justify-between gap-3">
        <NameCell row={row} onOpenRow={onOpenRow} />
        {figures.includes('margin') && <FigureCell figure="margin" value={row.margin} />}
      </div>
      <dl className="mt-2 grid gap-1">
        {figures
          .filter((figure) => figure !== 'margin')
          .map((figure) => (
            <div key={figure} className="flex justify-between gap-3">
              <dt className="text-muted">{CAPACITY_COCKPIT_COLUMNS[figure]}</dt>
              <dd>
                <FigureCell figure={figure} value={row[figure]} />
              </dd>
            </div>
          ))}
      </dl>
    </li>
  )
}

/**
 * The margin is in points and has a cell of its own. The other figures are dollars and share the
 * compact format, in which null reads as a dash and not as a zero.
 */
function FigureCell({ figure, value }: { readonly figure: CockpitFigure; readonly value: number | null }) {
  if (figure === 'margin') return <MarginCell margin={value} />
  return <span className="tabular-nums">{formatCompactUsd(value)}</span>
}

interface NameCellProps {
  readonly row: CockpitValueRow
  readonly onOpenRow?: ((row: CockpitValueRow) => void) | undefined
}

/**
 * With a handler the name is a real button, so a row can also be opened from the keyboard. Without
 * one it is plain text, and nothing suggests a click.
 */
function NameCell({ row, onOpenRow }: NameCellProps) {
  if (!onOpenRow) return <span className="type-strong">{row.name}</span>
  return (
    <button
      type="button"
      data-tip={ROLE_PERFORMANCE_OPEN_ROW_TIP}
      onClick={() => onOpenRow(row)}
      className="max-w-full truncate rounded-tick text-left underline decoration-border underline-offset-4 type-strong hover:decoration-primary"
    >
      {row.name}
    </button>
  )
}
