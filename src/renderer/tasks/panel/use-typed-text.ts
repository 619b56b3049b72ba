import { type ChangeEvent, type FocusEvent, type KeyboardEvent, useContext, useEffect, useRef, useState } from 'react'
import { mayBeTwoAmounts, typedNumber } from '../../../bridge/tasks/field-numbers'
import { isEnter, takesEscape } from '../../shared/fields/typing-keys'
import { mayTypeOn } from '../../shared/focus/leave-field'
import { withSubject } from '../../shared/navigation/late-notes'
import { useLatest } from '../../shared/use-latest'
import { SayFailureContext } from '../common/use-say-if-gone'
import { tidyTitle } from '../values/task-text'

type Box = HTMLInputElement | HTMLTextAreaElement

/**
 * A box that follows a saved text until the person types, and saves what was typed when they leave it. `commit`
 * answers null when it took the text, else why not: the text and the focus then stay. Spread `boxProps` onto the box.
 */
export function useTypedText(shown: string, commit: (text: string) => string | null, multiline = false) {
  const [typed, setTyped] = useState<string | null>(null)
  const [error, setError] = useState<string | null>(null)
  /** Ahead of the state, for a blur or an unmount that comes before the next render. */
  const unsaved = useRef<string | null>(null)
  /** What was stored when somebody typed last. The box shows it again when the save fails. */
  const typedOver = useRef(shown)

  function change(text: string | null) {
    unsaved.current = text
    setTyped(text)
  }

  function reset() {
    change(null)
    setError(null)
  }

  const save = () => (unsaved.current === null || unsaved.current === shown ? null : commit(unsaved.current))

  // A box that is removed while it has the focus, as by a shortcut to another area, gets no blur.
  // A text that isn't taken then is named in the note.
  const sayFailure = useContext(SayFailureContext)
  const latest = useLatest({ save, sayFailure })
  useEffect(
    () => () => {
      const refusal = latest.current.save()
      if (refusal !== null) latest.current.sayFailure?.(withSubject(refusal, unsaved.current))
    },
    [latest],
  )

  // A text that was saved at a look at another window stays as it was typed, until somebody else changes it.
  useEffect(() => {
    if (unsaved.current !== null || shown === typedOver.current) return
    setTyped((now) => (now !== null && isSame(now, shown) ? now : null))
  }, [shown])

  function onBlurCapture(event: FocusEvent<Box>) {
    const refusal = save()
    if (refusal === null) unsaved.current = null
    if (mayTypeOn(event)) return // So the text stays as it was typed.
    if (refusal === null) return reset()
    setError(refusal)
    if (!mayBeTwoAmounts(event.currentTarget.value)) event.currentTarget.focus()
  }

  function onKeyDown(event: KeyboardEvent<Box>) {
    if (takesEscape(event)) {
      reset()
      leave(event.currentTarget)
    } else if (isEnter(event) && (!multiline || event.metaKey || event.ctrlKey)) {
      event.preventDefault()
      leave(event.currentTarget)
    }
  }

  const boxProps = {
    value: typed ?? shown,
    'aria-invalid': error ? true : undefined,
    /** Tells the window's report of unsaved work that this text is safe. */
    'data-saved': typed === null || isSame(typed, shown) ? '' : undefined,
    onChange: ({ target }: ChangeEvent<Box>) => {
      typedOver.current = shown
      change(target.value)
    },
    onBlurCapture,
    onKeyDown,
  }
  return { boxProps, error }
}

function isSame(typed: string, shown: string): boolean {
  const number = typedNumber(typed)
  return tidyTitle(typed) === tidyTitle(shown) || (number !== null && number === typedNumber(shown))
}

/** The focus goes to the nearest focusable element around the box. From the body, Tab would start over at the strip. */
function leave(box: Box) {
  const holder = box.parentElement?.closest<HTMLElement>('[tabindex]')
  box.blur()
  if (document.activeElement !== box) holder?.focus({ preventScroll: true })
}
