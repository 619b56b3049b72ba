import { type ChangeEvent, type KeyboardEvent, type SyntheticEvent, useLayoutEffect, useRef, useState } from 'react'
import { useLatest } from '../../shared/use-latest'
import { tidyTitle } from '../values/task-text'

type InlineNameOptions = {
  readonly initial: string
  /** Hears only of a name that isn't empty and that the person has changed. */
  readonly onSave: (name: string) => void
  readonly onClose: (byKey: boolean) => void
  readonly savesOnLeaving: boolean
}

const stop = (event: SyntheticEvent) => event.stopPropagation()

function focusAndSelect(input: HTMLInputElement | null) {
  input?.focus()
  input?.select()
}

/** An input that stands in for a name until Enter, Escape or leaving ends it, once. Its owner gets only shortcuts. */
export function useInlineName({ initial, onSave, onClose, savesOnLeaving }: InlineNameOptions) {
  const [opened] = useState(initial)
  const [text, setText] = useState(initial)
  const isFinished = useRef(false)
  const name = tidyTitle(text)

  function saveChanged() {
    if (name !== '' && name !== tidyTitle(opened)) onSave(name)
  }
  function finish({ save, byKey }: { readonly save: boolean; readonly byKey: boolean }) {
    if (isFinished.current) return
    isFinished.current = true
    if (save) saveChanged()
    onClose(byKey)
  }

  // A task that leaves the list takes its box along, which gets no blur.
  const onRemoved = useLatest(() => savesOnLeaving && !isFinished.current && saveChanged())
  useLayoutEffect(() => () => void onRemoved.current(), [onRemoved])

  function onKeyDown(event: KeyboardEvent) {
    if (!event.ctrlKey && !event.metaKey) event.stopPropagation()
    if (event.nativeEvent.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return
    event.preventDefault()
    finish({ save: event.key === 'Enter', byKey: true })
  }

  const inputProps = {
    ...{ type: 'text', autoComplete: 'off', spellCheck: false, dir: 'auto' },
    ...{ onClick: stop, onDoubleClick: stop, onPointerDown: stop, onContextMenu: stop, onKeyDown },
    ref: focusAndSelect,
    value: text,
    onChange: ({ target }: ChangeEvent<HTMLInputElement>) => setText(target.value),
    onBlur: () => finish({ save: savesOnLeaving, byKey: false }),
  }
  return { name, finish, inputProps }
}
