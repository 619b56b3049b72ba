// What becomes of a text that was typed into a cell.
import { createContext, useContext, useLayoutEffect } from 'react'
import type { CellField } from '../../../bridge/tasks/field-config'
import { validateFieldValue } from '../../../bridge/tasks/field-value-rules'
import { useLatest } from '../../../renderer/shared/use-latest'
import { createLogger } from '../../runtime/failures/create-logger'

export const log = createLogger('field-cells')

/** What every cell of a custom field gets. */
export type CellProps = {
  readonly field: CellField
  /** As the task stores it. */
  readonly value: unknown
  /** Gets a value that the field takes, or null. May answer a promise of whether it was saved. */
  readonly onChange: (next: unknown) => unknown
  readonly disabled?: boolean
}

/** Null when there is nothing to save. */
export type CellEdit = { readonly write: unknown } | { readonly refusal: string } | null

export function checkedEdit(field: CellField, next: unknown): CellEdit {
  const refusal = validateFieldValue(field, next)
  return refusal === null ? { write: next } : { refusal }
}

/** Set by an owner that removes a cell and drops what is typed in it. */
export const DroppedDraft = createContext<{ readonly current: boolean }>({ current: false })

/**
 * A box that is removed while it has the focus gets no blur, and what was typed would be lost. `editOf` answers what is
 * still to be saved.
 */
export function useSaveOnRemoval(editOf: () => CellEdit, onChange: (next: unknown) => unknown) {
  const isDropped = useContext(DroppedDraft)
  const latest = useLatest({ editOf, onChange })
  // A layout effect ends before the frame tells of another workspace, so the text is saved in its own.
  useLayoutEffect(
    () => () => {
      const edit = isDropped.current ? null : latest.current.editOf()
      if (edit && 'write' in edit) latest.current.onChange(edit.write)
    },
    [isDropped, latest],
  )
}
