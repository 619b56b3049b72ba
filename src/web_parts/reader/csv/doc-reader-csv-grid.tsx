/*
 * Draws parsed rows as a table with a sticky header, a column of row numbers and cells clamped to
 * two lines. The rows to draw arrive as positions in `rows`, which also serve as React keys, as
 * the printed numbers and as data attributes. Through those attributes the metrics hook finds the
 * cells again and reports which are cut short and whether the table overflows. Cut cells become
 * buttons, and an overflowing table pins its first two columns. The open cells are kept here and
 * the cut ones in the hook, so closing a cell involves both.
 */
import { memo, useCallback, useState } from 'react'
import { cx } from '../../../renderer/shared/cx'
import {
  CSV_GRID_MAX_HEIGHT,
  CSV_GRID_REGION_LABEL,
  CSV_ROW_NUMBER_HEADER,
  csvCellToggleLabel,
  csvNoMatchingRows,
} from '../../editor/viewer/grid-copy'
import { CSV_ROW_CAP, type CsvRows } from './parse-csv'
import { type CellSets, useCsvGridMetrics, withCell } from './use-csv-grid-metrics'

/** Such as "-3", "1,200.50", "€ 40", "60%" and "(15)". */
const NUMERIC_CELL = /^\(?[-+−]?[$€£¥]? ?[-−]?(?:\d[\d,.]*|\.\d+)(?:e[-+]?\d+)? ?[%€]?\)?$/i

const CELL = 'border-border px-3 py-1.5 align-top'
const HEAD_CELL = 'sticky top-0 whitespace-nowrap border-b bg-subtle'
/** Left out of a copy. At all other times a selection can begin here. */
const NUMBER_COLUMN = 'w-14 min-w-14 text-right copied:select-none font-normal text-muted tabular-nums'
/** For an empty first cell. The browser copies no tab at the start of a line, so the row would begin with the second. */
const BLANK = <span className="whitespace-pre"> </span>
const COLUMN_RULE = 'not-last:border-r'
/** The first column stands right of the numbers, and a line parts it from the columns that scroll. */
const PINNED_NUMBER = 'sticky left-0'
/**
 * `left-14` matches the `w-14 min-w-14` of the number column, so the pinned cell stops right at
 * its edge. Change one and the others must follow.
 */
const PINNED_FIRST = 'sticky left-14 shadow-[inset_-1px_0_var(--border)]'

type GridVariant = 'csv' | 'spreadsheet'
/**
 * `wasExpanded` is the state that the cell was drawn with. Because the cell passes it along, the
 * handler needn't read the current sets and can stay the same function from render to render.
 */
type ToggleCell = (row: number, column: number, wasExpanded: boolean) => void

type CsvGridProps = {
  readonly tableId: string
  readonly header: readonly string[]
  /**
   * Without the header, so position 0 is the first data row and is numbered 1.
   */
  readonly rows: CsvRows
  /** Positions in `rows`. A new list makes the grid measure its cells again. */
  readonly visibleIndices: readonly number[]
  /**
   * The file goes on after these rows. Here it only affects the message for a search without
   * matches.
   */
  readonly capped: boolean
  readonly filtering: boolean
  readonly variant?: GridVariant
  /**
   * Shown when there are no rows and no filter is on. Without it the body stays blank.
   */
  readonly emptyBodyMessage?: string
}

/** A table that scrolls both ways under its header. A cell of more than two lines opens with a click. */
export const DocReaderCsvGrid = memo(function DocReaderCsvGrid(props: CsvGridProps) {
  const { tableId, header, rows, visibleIndices, capped, filtering, variant = 'csv', emptyBodyMessage } = props
  // The setter serves as the section's ref, so mounting the section is what starts the measuring.
  // The hook measures again for each new `visibleIndices` array, so a caller should memoize it: a
  // list rebuilt on every render would read the layout of all the drawn cells each time.
  const { setScrollEl, truncated, pinned, showEdgeFade, handleScroll, remeasureCell } =
    useCsvGridMetrics(visibleIndices)
  // Keyed by position in `rows`, not by place on the screen, so a cell that was opened before a
  // search is still open when its row comes back.
  const [expanded, setExpanded] = useState<CellSets>(new Map())
  const onToggleCell = useCallback<ToggleCell>(
    (row, column, wasExpanded) => {
      // Both updates land in one render, so by the time the hook's layout effect looks at the
      // cell, it is clamped again and can be measured. Opening needs no such step, because an
      // unclamped cell counts as cut short anyway.
      setExpanded((sets) => withCell(sets, row, column, !wasExpanded))
      if (wasExpanded) remeasureCell(row, column)
    },
    [remeasureCell],
  )

  const emptyMessage = filtering ? csvNoMatchingRows(capped, CSV_ROW_CAP) : emptyBodyMessage
  return (
    <div className="relative isolate">
      <section
        ref={setScrollEl}
        aria-label={CSV_GRID_REGION_LABEL}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls the grid from here.
        tabIndex={0}
        onScroll={handleScroll}
        style={{ maxHeight: CSV_GRID_MAX_HEIGHT }}
        className="relative overflow-auto -outline-offset-2"
      >
        <table id={tableId} className="w-max min-w-full border-separate border-spacing-0 shadow-[0_1px_var(--border)]">
          <HeaderRow {...{ header, pinned, variant }} />
          <tbody>
            {visibleIndices.length === 0 && emptyMessage && (
              <tr>
                <td colSpan={Math.max(header.length, 1) + 1} className="py-8 text-secondary">
                  <span className="sticky left-0 px-4">{emptyMessage}</span>
                </td>
              </tr>
            )}
            {visibleIndices.map((sourceIndex) => (
              <CsvGridRow
                key={sourceIndex}
                {...{ sourceIndex, pinned, onToggleCell, variant }}
                cells={rows[sourceIndex]}
                lastRow={sourceIndex === visibleIndices.at(-1)}
                truncatedCols={truncated.get(sourceIndex)}
                expandedCols={expanded.get(sourceIndex)}
              />
            ))}
          </tbody>
        </table>
      </section>
      {showEdgeFade && (
        <div
          aria-hidden
          className="pointer-events-none absolute inset-y-0 right-0 z-4 w-8 bg-linear-to-l from-primary/8"
        />
      )}
    </div>
  )
})

/**
 * The layers are pinned body cells at 1, header cells at 2, the corner and a pinned first header
 * at 3, and the edge fade at 4. When pinned, the corner and the first header stick both ways, so
 * they must cover the other headers that scroll sideways and also the pinned body cells that
 * scroll up under them.
 */
function HeaderRow({ header, pinned, variant }: { header: readonly string[]; pinned: boolean; variant: GridVariant }) {
  const look =
    variant === 'spreadsheet' ? cx(COLUMN_RULE, 'text-center font-medium text-muted') : 'text-left font-medium'
  return (
    <thead>
      <tr>
        <th
          scope="col"
          className={cx(
            CELL,
            HEAD_CELL,
            'z-3 w-14 min-w-14 copied:select-none',
            variant === 'spreadsheet' && COLUMN_RULE,
            pinned && PINNED_NUMBER,
          )}
        >
          <span className="sr-only">{CSV_ROW_NUMBER_HEADER}</span>
        </th>
        {header.map((label, column) => (
          <th
            // biome-ignore lint/suspicious/noArrayIndexKey: a column is its position.
            key={column}
            scope="col"
            className={cx(CELL, HEAD_CELL, look, pinned && column === 0 ? cx(PINNED_FIRST, 'z-3') : 'z-2')}
          >
            {column > 0 || label.trim() ? label : BLANK}
          </th>
        ))}
      </tr>
    </thead>
  )
}

type CsvGridRowProps = {
  /**
   * A position with no row behind it draws just its number.
   */
  readonly cells?: readonly string[]
  readonly sourceIndex: number
  readonly lastRow: boolean
  readonly pinned: boolean
  /**
   * Undefined when no cell of the row is cut short, as the map holds no empty sets.
   */
  readonly truncatedCols?: ReadonlySet<number>
  readonly expandedCols?: ReadonlySet<number>
  readonly onToggleCell: ToggleCell
  readonly variant: GridVariant
}

/**
 * The memo works because the sets of untouched rows keep their identity and `onToggleCell` stays
 * the same. Opening one cell therefore renders the grid and that cell's row, not the other rows. A
 * prop built anew on each render would undo this.
 */
const CsvGridRow = memo(function CsvGridRow(props: CsvGridRowProps) {
  const { cells = [], sourceIndex, lastRow, pinned, truncatedCols, expandedCols, onToggleCell, variant } = props
  const isSheet = variant === 'spreadsheet'
  const cellClass = cx(CELL, !lastRow && 'border-b', isSheet && COLUMN_RULE)
  return (
    // A pinned cell takes the row's background, which must be opaque to cover the cells that scroll under it.
    <tr className="bg-surface hover:bg-subtle">
      <th
        scope="row"
        className={cx(
          cellClass,
          NUMBER_COLUMN,
          isSheet ? 'bg-subtle' : 'bg-inherit',
          pinned && cx(PINNED_NUMBER, 'z-1'),
        )}
      >
        {sourceIndex + 1}
      </th>
      {cells.map((text, column) => {
        const isTruncated = truncatedCols?.has(column) ?? false
        // A cell counts as open only while it also counts as cut short, so an open cell always has
        // the button that closes it.
        const isExpanded = isTruncated && (expandedCols?.has(column) ?? false)
        const isNumber = isSheet && isNumericSheetCell(text)
        // The attributes belong on this span and not on the `td`, because the span is the box
        // whose height is clamped and compared with its content. `data-csv-clamp` is an empty
        // string while the cell is clamped and absent once it is open. The hook takes its absence
        // as a sign to keep the button.
        const content = (
          <span
            data-csv-row={sourceIndex}
            data-csv-col={column}
            data-csv-clamp={isExpanded ? undefined : ''}
            className={cx(
              'wrap-anywhere max-w-80 whitespace-pre-line align-top',
              // The browser copies a block as a line of its own.
              isExpanded ? 'inline-block' : 'line-clamp-2 [display:-webkit-inline-box]',
            )}
          >
            {column > 0 || text.trim() ? text : BLANK}
          </span>
        )
        return (
          <td
            // biome-ignore lint/suspicious/noArrayIndexKey: a column is its position.
            key={column}
            className={cx(
              cellClass,
              'tabular-nums',
              isNumber && 'text-right',
              pinned && column === 0 && cx(PINNED_FIRST, 'z-1 bg-inherit'),
            )}
          >
            {isTruncated ? (
              <button
                type="button"
                aria-expanded={isExpanded}
                data-tip={isExpanded ? undefined : text}
                onClick={() => onToggleCell(sourceIndex, column, isExpanded)}
                className="relative inline-block w-full cursor-pointer select-text rounded-tick align-top [text-align:inherit]"
              >
                {content}
                <span className="sr-only select-none"> {csvCellToggleLabel(isExpanded)}</span>
              </button>
            ) : (
              content
            )}
          </td>
        )
      })}
    </tr>
  )
})

/**
 * Spaces around the text don't count, so " 60% " is a number. "1-2" and an empty cell are not, and
 * stay on the left.
 */
const isNumericSheetCell = (text: string) => NUMERIC_CELL.test(text.trim())
