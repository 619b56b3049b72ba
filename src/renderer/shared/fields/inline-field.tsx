import { type ComponentProps, type KeyboardEvent, useEffect, useRef } from 'react'
import { cx } from '../cx'
import { FIELD_CLASS } from './field-class'

type Props = ComponentProps<'input'> & {
  /** Gets the trimmed text. */
  onSave: (text: string) => void
  onCancel: () => void
}

/** Edits a text in its place. Enter and leaving the field save, Escape never does. While `readOnly`, none of them acts. */
export function InlineField({ onSave, onCancel, className, ...input }: Props) {
  const ref = useRef<HTMLInputElement>(null)
  const isCancelled = useRef(false)
  useEffect(() => {
    ref.current?.focus()
    ref.current?.select()
  }, [])

  function save(field: HTMLInputElement) {
    if (!input.readOnly && !isCancelled.current) onSave(field.value.trim())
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
      onBlur={({ currentTarget }) => save(currentTarget)}
      className={cx(FIELD_CLASS, className)}
    />
  )
}
