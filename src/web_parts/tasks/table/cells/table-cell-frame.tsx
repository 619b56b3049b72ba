import { createContext, type ReactNode, useContext, useMemo, useSyncExternalStore } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { COLUMN_MARK, hitsCellControl, ROW_MARK } from './cell-elements'
import { type CellFocus, createCellFocus, isSameCell } from './cell-focus'
import type { CellKeyboard } from './use-cell-keyboard'

type TableCells = {
  readonly focus: CellFocus
  /** Null for a cell that stands alone, as in a test. */
  readonly keyboard: CellKeyboard | null
  /** Of the line that says what the keys do. */
  readonly hintId: string | undefined
}

/** The same object for as long as the Table is shown. */
export const TableCellFocusContext = createContext<TableCells>({
  focus: createCellFocus(),
  keyboard: null,
  hintId: undefined,
})

/** Whether this cell is being edited. */
export function useTableCell(rowId: string, columnKey: string) {
  const { focus } = useContext(TableCellFocusContext)
  const state = useCellState(rowId, columnKey)
  return {
    isActive: state === 'edited',
    activate: () => focus.activate({ rowId, columnKey }),
    release: () => focus.release({ rowId, columnKey }),
  }
}

function useCellState(rowId: string, columnKey: string): 'edited' | 'selected' | undefined {
  const { focus } = useContext(TableCellFocusContext)
  return useSyncExternalStore(focus.follow, () => {
    const { active, editing } = focus.state()
    if (!isSameCell(active, { rowId, columnKey })) return undefined
    return editing ? 'edited' : 'selected'
  })
}

type TableCellFrameProps = {
  readonly rowId: string
  readonly columnKey: string
  readonly label: string
  readonly align?: 'left' | 'right'
  readonly children: ReactNode
}

/** Around each cell that can be edited. Its keys and clicks include those in the pickers that the cell opens. */
export function TableCellFrame({ rowId, columnKey, label, align = 'left', children }: TableCellFrameProps) {
  const { focus, keyboard, hintId } = useContext(TableCellFocusContext)
  const state = useCellState(rowId, columnKey)
  const cell = useMemo(() => ({ rowId, columnKey }), [rowId, columnKey])
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset can't be laid out as a cell.
    <div
      role="group"
      aria-label={label}
      aria-describedby={hintId}
      tabIndex={-1}
      {...{ [ROW_MARK]: rowId, [COLUMN_MARK]: columnKey }}
      data-cell={state}
      onClickCapture={(event) => {
        const { target, currentTarget: frame } = event
        if (keyboard && !keyboard.mayPress(cell)) {
          event.preventDefault()
          return event.stopPropagation()
        }
        const isOnBlank = target instanceof Element && frame.contains(target) && !hitsCellControl(frame, target)
        if (isOnBlank) keyboard?.edit(cell)
        else focus.activate(cell)
      }}
      // Before the pickers, which keep Enter and the letters to themselves.
      onKeyDownCapture={(event) => keyboard?.onCellKeyDown(cell, event)}
      onFocus={({ target, currentTarget: frame }) => {
        keyboard?.onCellFocus(cell)
        // A table that was read again gets the focus back before any of its cells is selected.
        if (target === frame && focus.state().active === null) focus.select(cell)
      }}
      onBlur={(event) => keyboard?.onCellBlur(cell, event.currentTarget)}
      className={cx(
        '-mx-3 flex h-9.5 min-w-0 items-center gap-2 px-3 outline-hidden',
        'data-[cell=edited]:inset-ring-2 data-[cell=edited]:inset-ring-accent data-[cell=selected]:bg-selected data-[cell=selected]:inset-ring data-[cell=selected]:inset-ring-accent/50',
        // One ring is enough.
        '[&_input:focus:not([aria-invalid])]:inset-ring-0!',
        align === 'right' && 'justify-end',
      )}
    >
      {children}
    </div>
  )
}
