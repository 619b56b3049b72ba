import { type ChangeEvent, type FocusEvent, type KeyboardEvent, useState } from 'react'
import { flushSync } from 'react-dom'
import { isEnter, takesEscape } from './panel-parts'

type Box = HTMLInputElement | HTMLTextAreaElement

/**
 * A box that follows a saved text until the person types, and saves what was typed when they leave it. `commit`
 * answers null when it took the text, else why not: the text and the focus then stay. Spread `boxProps` onto the box.
 */
export function useTypedText(shown: string, commit: (text: string) => string | null, multiline = false) {
  const [typed, setTyped] = useState<string | null>(null)
  const [error, setError] = useState<string | null>(null)

  function reset() {
    setTyped(null)
    setError(null)
  }

  function onBlur({ currentTarget }: FocusEvent<Box>) {
    const refusal = typed === null || typed === shown ? null : commit(typed)
    if (refusal === null) return reset()
    setError(refusal)
    currentTarget.focus()
  }

  function onKeyDown(event: KeyboardEvent<Box>) {
    if (takesEscape(event)) {
      flushSync(reset) // Before the blur, which would save it.
      event.currentTarget.blur()
    } else if (isEnter(event) && (!multiline || event.metaKey || event.ctrlKey)) {
      event.preventDefault()
      event.currentTarget.blur()
    }
  }

  const boxProps = {
    value: typed ?? shown,
    'aria-invalid': error ? true : undefined,
    /** Tells the window's report of unsaved work that this text is safe. */
    'data-saved': typed === null ? '' : undefined,
    onChange: ({ target }: ChangeEvent<Box>) => setTyped(target.value),
    onBlur,
    onKeyDown,
  }
  return { boxProps, error }
}
