import { type ChangeEvent, type FocusEvent, type KeyboardEvent, useRef, useState } from 'react'
import { isEnter, takesEscape } from '../../../renderer/shared/fields/typing-keys'
import { hasLeft } from '../../../renderer/shared/focus/leave-field'
import { type CellEdit, useSaveOnRemoval } from './cell-edit'

export const NOT_A_NUMBER = 'must be a number'

type Box = HTMLInputElement | HTMLTextAreaElement

type TypedCellOptions = {
  /** The stored value as text. */
  readonly shown: string
  /** What a typed text changes. */
  readonly editOf: (typed: string) => CellEdit
  readonly onChange: (next: unknown) => unknown
  readonly readError?: string | null
  readonly multiline?: boolean
}

/**
 * A box that saves what was typed when it is left. It follows the stored value until somebody types, and again from the
 * next stored value after the box was left. Spread `boxProps` onto the box.
 */
export function useTypedCell({ shown, editOf, onChange, readError = null, multiline = false }: TypedCellOptions) {
  const [typed, setTyped] = useState<{ readonly text: string; readonly over: string } | null>(null)
  const [refusal, setRefusal] = useState<string | null>(null)
  const [hasFocus, setHasFocus] = useState(false)
  /** These two are ahead of the state, for a blur or a removal that comes before the next render. */
  const draft = useRef<string | null>(null)
  const isInUse = useRef(false)
  /** Saved at a look at another window: the box shows it as it was typed, until somebody else changes the value. */
  const isSaved = useRef(false)

  const follows = !hasFocus || (isSaved.current && typed !== null && editOf(typed.text) !== null)
  if (typed && follows && typed.over !== shown) reset()

  function reset() {
    draft.current = null
    setTyped(null)
    setRefusal(null)
  }

  const typedEdit = () => (draft.current === null ? null : editOf(draft.current))

  /** A look at another window. Leaving saves in `onBlur`: a save may remove the cell, which would then hear of no blur. */
  function onBlurCapture(event: FocusEvent) {
    if (hasLeft(event)) return
    const edit = typedEdit()
    if (edit && 'refusal' in edit) return
    isSaved.current = true
    if (edit) onChange(edit.write)
  }

  function onBlur() {
    const text = draft.current
    const edit = typedEdit()
    isInUse.current = false
    setHasFocus(false)
    if (text === null || edit === null) return reset()
    setTyped({ text, over: shown })
    setRefusal('refusal' in edit ? edit.refusal : null)
    if ('write' in edit) onChange(edit.write)
  }

  function onKeyDown(event: KeyboardEvent<Box>) {
    if (takesEscape(event)) {
      reset()
      event.currentTarget.blur()
    } else if (isEnter(event) && (!multiline || event.metaKey || event.ctrlKey)) {
      event.preventDefault()
      event.currentTarget.blur()
    }
  }

  function editOnRemoval(): CellEdit {
    const edit = typedEdit()
    return isInUse.current || (edit && 'refusal' in edit) ? edit : null
  }
  useSaveOnRemoval(editOnRemoval, onChange, () => draft.current)

  const boxProps = {
    value: typed?.text ?? shown,
    placeholder: readError ?? undefined,
    'aria-invalid': refusal || readError ? true : undefined,
    /** Tells the window's report of unsaved work that this text is safe. */
    'data-saved': typed === null && refusal === null ? '' : undefined,
    onChange: ({ target }: ChangeEvent<Box>) => {
      draft.current = target.value
      isSaved.current = false
      setTyped({ text: target.value, over: shown })
    },
    onFocus: () => {
      isInUse.current = true
      setHasFocus(true)
    },
    onBlurCapture,
    onBlur,
    onKeyDown,
  }
  return { boxProps, refusal, isTyped: typed !== null }
}
