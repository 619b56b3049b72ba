// The cells whose value is typed into a box: texts, numbers and amounts of money.
import type { ComponentProps, KeyboardEvent } from 'react'
import { clamp } from '../../../bridge/clamp'
import { numberRulesOf, resolveMoneyCurrency } from '../../../bridge/tasks/field-config'
import { numberText, typedNumber, typedNumberRefusal } from '../../../bridge/tasks/field-numbers'
import { isCleared, readMoneyValue, readNumberValue, readStringValue } from '../../../bridge/tasks/field-values'
import { cx } from '../../../renderer/shared/cx'
import { roundSum } from '../../kit/rounding'
import { type CellEdit, type CellProps, checkedEdit } from './cell-edit'
import { WithRefusal } from './cell-error'
import { NOT_A_NUMBER, useTypedCell } from './use-typed-cell'

/** A box that looks like text until it is pointed at or has the focus. */
export const CELL_BOX_CLASS =
  'min-h-7 w-0 min-w-0 grow rounded-control bg-transparent px-1.5 py-0.5 text-primary outline-hidden transition-colors duration-80 placeholder:text-muted enabled:not-focus:hover:bg-hover focus:inset-ring-2 focus:inset-ring-primary aria-invalid:inset-ring-2 aria-invalid:inset-ring-destructive aria-invalid:placeholder:text-destructive disabled:cursor-not-allowed disabled:text-secondary any-pointer-coarse:min-h-11'

/**
 * Hands the stored text to useTypedCell, which gives back the props of the box and any refusal.
 * What counts as a change is decided in editOf.
 */
export function TextCell({ field, value: raw, onChange, disabled }: CellProps) {
  const { value, error } = readStringValue(field, raw)
  const { boxProps, refusal } = useTypedCell({
    shown: value ?? '',
    readError: error,
    onChange,
    // Blank space at both ends is dropped before the comparison, so adding a space to a stored
    // "abc" is no edit.
    editOf: (typed) => textEdit(field, typed.trim(), value),
  })
  return (
    <WithRefusal refusal={refusal}>
      <input
        {...boxProps}
        type="text"
        dir="auto"
        autoComplete="off"
        aria-label={field.name}
        disabled={disabled}
        className={cx(CELL_BOX_CLASS, 'truncate')}
      />
    </WithRefusal>
  )
}

/** Grows with its text. Enter begins a new line, and Ctrl or Cmd with it saves. */
export function GrowingLongTextBox({ field, value: raw, onChange, disabled }: CellProps) {
  const { value, error } = readStringValue(field, raw)
  const { boxProps, refusal } = useTypedCell({
    shown: value ?? '',
    readError: error,
    onChange,
    multiline: true,
    // Only the end is trimmed, so an indented first line keeps its spaces.
    editOf: (typed) => textEdit(field, typed.trimEnd(), value),
  })
  return (
    <WithRefusal refusal={refusal}>
      <textarea
        {...boxProps}
        rows={1}
        dir="auto"
        aria-label={field.name}
        disabled={disabled}
        className={cx(CELL_BOX_CLASS, 'field-sizing-content resize-none')}
      />
    </WithRefusal>
  )
}

/**
 * Shared by both text cells, which trim the text in their own way first. A stored null counts as
 * an empty text, so leaving an empty box alone writes nothing, and emptying a filled one writes
 * null.
 */
function textEdit(field: CellProps['field'], text: string, stored: string | null): CellEdit {
  return text === (stored ?? '') ? null : checkedEdit(field, text || null)
}

export function NumberCell({ field, value: raw, onChange, disabled }: CellProps) {
  const { value, error } = readNumberValue(field, raw)
  // The limits and the step serve the arrow keys and the spoken range. A typed number isn't
  // clamped here but goes to checkedEdit as it is. A precision of 2 makes a step of 0.01.
  const { min, max, precision } = numberRulesOf(field.config)
  const { boxProps, refusal } = useTypedCell({
    shown: numberText(value),
    readError: error,
    onChange,
    editOf(typed) {
      // An empty box is a wish to clear the value, not a malformed number, so it has to be handled
      // before the text is parsed.
      if (typed.trim() === '') return value === null ? null : { write: null }
      const number = typedNumber(typed)
      if (number === null) return { refusal: typedNumberRefusal(typed, NOT_A_NUMBER) }
      // Numbers are compared, not texts, so another way of writing the stored number isn't an
      // edit.
      return number === value ? null : checkedEdit(field, number)
    },
  })
  return (
    <WithRefusal refusal={refusal}>
      <NumberBox
        {...boxProps}
        aria-label={field.name}
        min={min ?? undefined}
        max={max ?? undefined}
        step={10 ** -precision}
        disabled={disabled}
      />
    </WithRefusal>
  )
}

const MONEY_COPY = { amount: (name: string) => `${name} amount`, currency: 'currency ' }

export function MoneyCell({ field, value: raw, onChange, disabled }: CellProps) {
  const { value, error } = readMoneyValue(field, raw)
  // New amounts are written in this currency, whatever currency the stored amount has.
  const currency = resolveMoneyCurrency(field.config)
  const { boxProps, refusal, isTyped } = useTypedCell({
    shown: numberText(value?.amount),
    readError: error,
    onChange,
    editOf(typed) {
      // Asks the raw value rather than the one that was read, so a stored value that gave no
      // amount can still be cleared with null.
      if (typed.trim() === '') return isCleared(raw) ? null : { write: null }
      const amount = typedNumber(typed)
      if (amount === null) return { refusal: typedNumberRefusal(typed, NOT_A_NUMBER) }
      // The currency is part of the comparison. With 10 EUR stored in a field that now uses USD,
      // typing 10 again is an edit and writes 10 USD. Without a stored value the first comparison
      // already fails, so its currency isn't looked up.
      const isSame = amount === value?.amount && currency === value.currency
      return isSame ? null : checkedEdit(field, { amount, currency })
    },
  })
  return (
    <WithRefusal refusal={refusal}>
      <NumberBox {...boxProps} aria-label={MONEY_COPY.amount(field.name)} disabled={disabled} />
      <span className="shrink-0 px-1 text-muted type-caption">
        <span className="sr-only">{MONEY_COPY.currency}</span>
        {/* An old amount may be in another currency. A new one is always in the field's. */}
        {isTyped ? currency : (value?.currency ?? currency)}
      </span>
    </WithRefusal>
  )
}

/**
 * The value is the text as typed, which may not be a number yet, while the limits and the step are
 * real numbers.
 */
type NumberBoxProps = Omit<ComponentProps<'input'>, 'value' | 'min' | 'max' | 'step'> & {
  readonly value: string
  readonly min?: number
  readonly max?: number
  readonly step?: number
}

/** A number that is typed or stepped with the arrow keys. The browser's own number box would drop a comma. */
export function NumberBox({ value, min, max, step = 1, className, onKeyDown, ...rest }: NumberBoxProps) {
  function stepByArrow(event: KeyboardEvent<HTMLInputElement>) {
    const { key, currentTarget: box } = event
    // While an input method is composing, the arrow keys belong to its list of candidates.
    if ((key !== 'ArrowUp' && key !== 'ArrowDown') || event.nativeEvent.isComposing) return
    // Comes before the text is parsed, so the cursor doesn't jump to an end of the box even when
    // there is no number to step.
    event.preventDefault()
    // An empty box steps from 0: with a step of 1, the up arrow gives 1 and the down arrow -1, as
    // far as the limits allow.
    const number = box.value.trim() === '' ? 0 : typedNumber(box.value)
    if (number === null) return
    // A bare 0.1 + 0.2 is 0.30000000000000004 in floating point, so the sum goes through roundSum
    // together with both of its parts.
    const next = roundSum(number + (key === 'ArrowUp' ? step : -step), [number, step])
    // Steps stop at a limit: from 9.5 with a step of 1 and a maximum of 10, the result is 10. The
    // whole text is replaced and the cursor put at its end.
    box.setRangeText(numberText(clamp(next, min ?? -Infinity, max ?? Infinity)), 0, box.value.length, 'end')
    // Changing the text from code fires no input event. This one makes React call onChange, so a
    // stepped number takes the same path as a typed one.
    box.dispatchEvent(new Event('input', { bubbles: true }))
  }
  return (
    <input
      inputMode="decimal"
      autoComplete="off"
      {...rest}
      type="text"
      role="spinbutton"
      value={value}
      aria-valuenow={typedNumber(value) ?? undefined}
      aria-valuemin={min}
      aria-valuemax={max}
      onKeyDown={(event) => {
        // The box changes first, and then the caller's handler gets the same key, arrows included.
        stepByArrow(event)
        onKeyDown?.(event)
      }}
      className={cx(CELL_BOX_CLASS, 'text-right tabular-nums', className)}
    />
  )
}
