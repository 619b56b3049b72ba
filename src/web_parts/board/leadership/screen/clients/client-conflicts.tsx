import { useRef } from 'react'
import { keyboardStillIn } from '../../../../../renderer/shared/focus/restore-focus'
import type { BoardEditor } from '../../editing/board-editor'
import type { OverrideTarget } from '../../overrides/leadership-override'
import { ConflictRow } from '../cells/conflict-prompts'
import { findByData, focusIn, ownField } from '../cells/find-cells'
import { CLIENT_FIELD_LABELS } from './client-cells'

type ClientConflictsProps = {
  readonly row: { readonly clientId: string; readonly name: string }
  readonly editor: BoardEditor
  readonly columns: number
  /** The choice took the client off the board. */
  readonly onRowGone: () => void
}

/** The conflicts of a client, in a table row of their own right under it. */
export function ClientConflicts({ row: { clientId, name }, editor, columns, onRowGone }: ClientConflictsProps) {
  const rowRef = useRef<HTMLTableRowElement>(null)

  function focusValue(target: OverrideTarget) {
    const field = ownField(target, 'name')
    const table = rowRef.current?.closest('table')
    focusIn(rowRef.current?.previousElementSibling, field)
    // The board is drawn with the choice first, which may take the cell or the whole client away.
    setTimeout(() => {
      if (!keyboardStillIn()) return
      const client = table && findByData(table, 'client', clientId)
      if (!client) return onRowGone()
      if (!focusIn(client, field)) focusIn(client, field === 'coStrategist' ? 'croStrategist' : 'name')
    })
  }

  return (
    <ConflictRow
      rowRef={rowRef}
      attributes={{ 'data-client-conflicts': clientId }}
      conflicts={editor.conflictsOn('client', clientId)}
      labels={CLIENT_FIELD_LABELS}
      {...{ editor, name, columns, focusValue }}
    />
  )
}
