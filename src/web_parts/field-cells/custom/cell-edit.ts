// What becomes of a text that was typed into a cell.

import { createContext, useContext, useLayoutEffect } from 'react'
import { cutText } from '../../../bridge/cut-text'
import type { CellField } from '../../../bridge/tasks/field-config'
import { validateFieldValue } from '../../../bridge/tasks/field-value-rules'
import { withSubject } from '../../../renderer/shared/navigation/late-notes'
import { toastsFromHere } from '../../../renderer/shared/overlays/toast-list'
import { useLatest } from '../../../renderer/shared/use-latest'
import { copyLostText } from '../../kit/overlays/copy-lost-text'
import { createLogger } from '../../runtime/failures/create-logger'

export const log = createLogger('field-cells')

/** How much of a refused text a note names. */
const SUBJECT_MAX = 60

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
 * still to be saved. A text that the field refuses is named in a note, if `textOf` answers it.
 */
export function useSaveOnRemoval(
  editOf: () => CellEdit,
  onChange: (next: unknown) => unknown,
  textOf: () => string | null = () => null,
) {
  const isDropped = useContext(DroppedDraft)
  const latest = useLatest({ editOf, onChange, textOf })
  // A layout effect ends before the frame tells of another workspace, so the text is saved in its own.
  useLayoutEffect(
    () => () => {
      const edit = isDropped.current ? null : latest.current.editOf()
      if (edit && 'write' in edit) latest.current.onChange(edit.write)
      else if (edit) sayRefused(edit.refusal, latest.current.textOf())
    },
    [isDropped, latest],
  )
}

function sayRefused(refusal: string, text: string | null) {
  if (!text?.trim()) return
  const { showToast } = toastsFromHere()
  const subject = text.length > SUBJECT_MAX ? `${cutText(text, SUBJECT_MAX)}…` : text
  showToast({ message: withSubject(refusal, subject), tone: 'error', action: copyLostText(text, showToast) })
}
