// Which cell of the Table is selected or being edited. It is kept outside React's state, so that a key press renders
// two cells, however many there are.
import { useState } from 'react'
import { createListeners } from '../../../../bridge/create-listeners'

export type CellAddress = { readonly rowId: string; readonly columnKey: string }
/** Once a cell has been active, there always is one. */
export type CellFocusState = { readonly active: CellAddress | null; readonly editing: boolean }
export type CellFocus = ReturnType<typeof createCellFocus>

export function isSameCell(a: CellAddress | null, b: CellAddress | null): boolean {
  return a !== null && b !== null && a.rowId === b.rowId && a.columnKey === b.columnKey
}

/** The same object for as long as the Table is shown. */
export const useTableCellFocusState = () => useState(createCellFocus)[0]

export function createCellFocus() {
  let state: CellFocusState = { active: null, editing: false }
  const listeners = createListeners()
  function change(active: CellAddress, editing: boolean) {
    if (state.editing === editing && isSameCell(state.active, active)) return
    state = { active, editing }
    listeners.notify()
  }
  return {
    state: () => state,
    follow: listeners.add,
    /** Begins to edit it. */
    activate: (cell: CellAddress) => change(cell, true),
    /** Ends the editing of this cell. It stays selected. */
    release(cell: CellAddress) {
      if (isSameCell(state.active, cell)) change(cell, false)
    },
    select: (cell: CellAddress) => change(cell, false),
  }
}
