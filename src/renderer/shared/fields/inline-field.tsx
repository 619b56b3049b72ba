import { type ComponentProps, type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { cx } from '../cx'
import { FIELD_CLASS } from './field-class'

type Props = ComponentProps<'input'> & {
  /** Gets the trimmed text. If nothing was typed, that is the newest `value` or `defaultValue`, as it stands. */
  onSave: (text: string) => void
  onCancel: () => void
}

/** Edits a text in its place. Enter and leaving the field save, Escape never does. While `readOnly`, none of them acts. */
export function InlineField({ onSave, onCancel, className, ...input }: Props) {
  const ref = useRef<HTMLInputElement>(null)
  const isCancelled = useRef(false)
  const current = String(input.value ?? input.defaultValue ?? '')
  const [opened] = useState(current)
  useEffect(() => {
    ref.current?.focus()
    ref.current?.select()
  }, [])

  function save(field: HTMLInputElement) {
    if (input.readOnly || isCancelled.current) return
    // Somebody else may have changed the text since the box was opened.
    onSave(field.value === opened ? current : field.value.trim())
  }
  function onKeyDown(event: KeyboardEvent<HTMLInputElement>) {
    if (event.nativeEvent.isComposing || input.readOnly || (event.key !== 'Enter' && event.key !== 'Escape')) return
    event.preventDefault() // The focus may move to a button, which this key must not press.
    if (event.key === 'Enter') return save(event.currentTarget)
    isCancelled.current = true
    onCancel()
  }

  return (
    <input
      ref={ref}
      type="text"
      dir="auto"
      {...input}
      onKeyDown={onKeyDown}
      onBlur={(event) => save(event.currentTarget)}
      className={cx(FIELD_CLASS, className)}
    />
  )
}
