/*
 * Passes a board's wish for coloured rows down to the table through React context, and shows what
 * came of it. The provider holds the requested column and a test for columns of changes; the hook,
 * called where rows and columns are known, resolves them to a tint. That one result then gives
 * each row its class and feeds the legend, which shows either the colours or the reason why there
 * are none.
 */
import { createContext, type ReactNode, useContext, useMemo } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { ChartCaption } from '../charts/card/card-notes'
import { tableChangeColumnNamer } from '../charts/changes/table-changes'
import { resolveTableRowTint, TABLE_ROW_TINT_PAINT_CLASS, type TableRowTint, type TableTintColumn } from './row-tint'

type TintRequest = {
  readonly rowTintBy: string | undefined
  readonly namedInChangeColumns: (key: string, label?: string) => boolean
}

/**
 * Applies to a table with no provider above it: no column is requested, and none counts as a
 * column of changes.
 */
const TintContext = createContext<TintRequest>({ rowTintBy: undefined, namedInChangeColumns: () => false })

const TABLE_ROW_TINT_OTHERS_TEXT = 'Other values have no color'
/**
 * The keys are the kinds of a tint other than 'tinted', and the legend looks its text up by kind.
 * A new kind needs a note here.
 */
const TINT_NOTES = {
  missing: (column: string) => `The rows have no colors: this table has no column called "${column}".`,
  change: (column: string) => `The rows have no colors: ${column} shows changes, which have colors of their own.`,
  empty: (column: string) => `The rows have no colors: ${column} is empty in all of them.`,
} as const

type TableRowTintProviderProps = {
  readonly rowTintBy: string | undefined
  readonly changeColumns: readonly string[] | undefined
  readonly children: ReactNode
}

/** What a table's component says of the colours of its rows. */
export function TableRowTintProvider({ rowTintBy, changeColumns, children }: TableRowTintProviderProps) {
  const namedInChangeColumns = useChangeColumnNamer(changeColumns)
  // Keeps the context value the same object between renders, so that the tables below don't render
  // again for an equal one.
  const value = useMemo(() => ({ rowTintBy, namedInChangeColumns }), [rowTintBy, namedInChangeColumns])
  return <TintContext.Provider value={value}>{children}</TintContext.Provider>
}

/** Says which columns hold changes. */
export function useChangeColumnNamer(changeColumns: readonly string[] | undefined) {
  // Compares the array by identity. A list built anew in each render gives a new function, and
  // with it a new context value and a newly resolved tint.
  return useMemo(() => tableChangeColumnNamer(changeColumns), [changeColumns])
}

/** For the rows that a table shows, over all its pages. Keep both arguments stable between renders. */
export function useTableRowTint<Row>(
  rows: readonly Row[],
  columns: readonly TableTintColumn<Row>[],
): TableRowTint<Row> | null {
  const { rowTintBy, namedInChangeColumns } = useContext(TintContext)
  return useMemo(
    () => resolveTableRowTint(rowTintBy, rows, columns, namedInChangeColumns),
    [rowTintBy, rows, columns, namedInChangeColumns],
  )
}

/**
 * Null when no tint was resolved, and also when the tint is only a reason for having no colours.
 */
export function tableRowTintClassName<Row>(tint: TableRowTint<Row> | null, row: Row): string | null {
  return tint?.kind === 'tinted' ? tint.classNameOf(row) : null
}

/** Stands between a card's title and its table. */
export function TableRowTintLegend({ tint }: { readonly tint: TableRowTint<never> | null }) {
  if (!tint) return null
  if (tint.kind !== 'tinted') {
    return (
      <div data-testid="genui-table-row-tint-note">
        <ChartCaption>{TINT_NOTES[tint.kind](tint.column)}</ChartCaption>
      </div>
    )
  }
  // The swatches are hidden from screen readers, so the text beside each one carries the value.
  // Items are keyed by value, which needs a legend that lists each value once.
  return (
    <ul
      aria-label={`Row colours by ${tint.columnLabel}`}
      data-testid="genui-table-row-tint-legend"
      className="my-2 flex flex-wrap gap-x-4 gap-y-1 text-secondary type-caption"
    >
      {tint.legend.map(({ value, className }) => (
        <li key={value} className="flex min-w-0 max-w-full items-center gap-1.5">
          <span
            aria-hidden
            data-row-tint-swatch=""
            className={cx('size-3 shrink-0 rounded-tick border border-edge', TABLE_ROW_TINT_PAINT_CLASS, className)}
          />
          <span data-tip={value} className="truncate">
            {value}
          </span>
        </li>
      ))}
      {tint.othersUncoloured && <li>{TABLE_ROW_TINT_OTHERS_TEXT}</li>}
    </ul>
  )
}
