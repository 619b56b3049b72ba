import { type MouseEvent, useId, useRef } from 'react'
import type { CellField } from '../../../bridge/tasks/field-config'
import { readBooleanValue } from '../../../bridge/tasks/field-values'
import { TickBox } from '../../../renderer/shared/fields/tick-box'
import { CellError } from './cell-error'

const CLEAR_HINT = 'Shift+click to clear'

type CheckboxCellProps = {
  readonly field: CellField
  /** As it is stored. */
  readonly value: unknown
  readonly onChange: (next: boolean | null) => unknown
  readonly disabled?: boolean
}

/** Without a value it is neither checked nor unchecked. */
export function CheckboxCell({ field, value: raw, onChange, disabled = false }: CheckboxCellProps) {
  // A field has a cell in every row, and each needs a hint of its own.
  const hintId = `${field.id}${useId()}-checkbox-clear-hint`
  const clears = useRef(false)
  const { value, error } = readBooleanValue(field, raw)
  if (error) return <CellError message={error} />

  function onClick(event: MouseEvent) {
    clears.current = event.shiftKey
    if (!event.shiftKey) return
    // Prevented, the browser puts the box back as it was before the click, which is right only when nothing changes.
    if (value === null) event.preventDefault()
    else onChange(null)
  }
  return (
    <span className="flex w-full items-center justify-center">
      <TickBox
        aria-label={field.name}
        aria-describedby={hintId}
        data-tip={CLEAR_HINT}
        checked={value ?? 'mixed'}
        disabled={disabled}
        onClick={onClick}
        // It also fires after a click that clears.
        onChange={(checked) => !clears.current && onChange(checked)}
      />
      <span id={hintId} hidden>
        {CLEAR_HINT}
      </span>
    </span>
  )
}
