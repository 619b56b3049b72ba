/*
 * Draws a number as a bar within a range and opens an editor with a slider and a text box for it.
 * Both controls write the same typed text, which stays null until one of them is used. Leaving the
 * editor turns that text into a number, clamps it to the range and passes it to onChange if it
 * differs from the stored one. A flag marks the editor as settled, so that the blur and the
 * removal that follow a close don't save again.
 */
import { type FocusEvent, type KeyboardEvent, useRef, useState } from 'react'
import { clamp } from '../../../bridge/clamp'
import { type FieldConfig, numberRulesOf, precisionOf } from '../../../bridge/tasks/field-config'
import { numberText, typedNumber, typedNumberRefusal } from '../../../bridge/tasks/field-numbers'
import { readNumberValue } from '../../../bridge/tasks/field-values'
import { cx } from '../../../renderer/shared/cx'
import { FIELD_CLASS } from '../../../renderer/shared/fields/field-class'
import { isEnter } from '../../../renderer/shared/fields/typing-keys'
import { FoundationSlider } from '../../kit/controls/foundation-slider'
import { Popover, type PopoverCloseReason } from '../../kit/overlays/anchored-popover'
import { type CellEdit, type CellProps, checkedEdit, useSaveOnRemoval } from './cell-edit'
import { CellError } from './cell-error'

const PROGRESS_COPY = {
  none: '—',
  noValue: 'no value',
  set: (name: string) => `Set ${name}`,
  value: (name: string) => `${name} value`,
  range: ({ start, end }: ProgressRange) => `${start} to ${end}`,
}

type ProgressRange = { readonly start: number; readonly end: number }

/**
 * Each missing limit is filled by itself: a field with only a maximum of 10 runs from 0 to 10, and
 * one without limits from 0 to 100.
 */
function progressRangeOf(config: FieldConfig): ProgressRange {
  const { min, max } = numberRulesOf(config)
  return { start: min ?? 0, end: max ?? 100 }
}

/** A number as a bar, which is set with a slider or typed. */
export function NumberProgressCell({ field, value: raw, onChange, disabled = false }: CellProps) {
  const triggerRef = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  const { value, error } = readNumberValue(field, raw)
  const range = progressRangeOf(field.config)
  // Only null reads as no value. A stored 0 is announced as 0.
  const name = `${field.name}: ${value ?? PROGRESS_COPY.noValue}`
  const bar = error ? PROGRESS_COPY.none : <ProgressBarWithValue value={value} range={range} dimmed={disabled} />
  if (disabled) {
    return (
      <span className="flex min-w-0 items-center gap-1 px-1.5 text-secondary">
        <span className="sr-only">{name}</span>
        <span aria-hidden>{bar}</span>
        {error && <CellError message={error} />}
      </span>
    )
  }
  return (
    <span className="flex min-w-0 grow items-center gap-1">
      <button
        ref={triggerRef}
        type="button"
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        aria-label={name}
        onClick={(event) => {
          event.stopPropagation()
          // Pressing the button of an open editor removes it without a call to leave, so a typed
          // number is then left to useSaveOnRemoval.
          setOpen(!isOpen)
        }}
        className="flex min-h-8 shrink-0 items-center rounded-control px-1.5 -outline-offset-2 hover:bg-hover any-pointer-coarse:min-h-11"
      >
        {bar}
      </button>
      {error && <CellError message={error} />}
      {isOpen && (
        <ProgressEditor
          {...{ field, range, onChange }}
          anchorRef={triggerRef}
          stored={value}
          onDone={() => setOpen(false)}
        />
      )}
    </span>
  )
}

type ProgressBarProps = { readonly value: number | null; readonly range: ProgressRange; readonly dimmed?: boolean }

function ProgressBarWithValue({ value, range, dimmed = false }: ProgressBarProps) {
  return (
    <span className="inline-flex items-center gap-2">
      <span aria-hidden className={cx('h-1.5 w-24 overflow-hidden rounded-full bg-border', dimmed && 'opacity-60')}>
        <span
          data-testid="number-progress-fill"
          className="block h-full bg-accent"
          style={{ width: `${Math.round(progressFraction(value, range) * 100)}%` }}
        />
      </span>
      <span data-testid="number-progress-value" className="tabular-nums">
        {value ?? PROGRESS_COPY.none}
      </span>
    </span>
  )
}

/** From 0 to 1. */
function progressFraction(value: number | null, { start, end }: ProgressRange): number {
  // In a range from 20 to 60, 30 gives (30 - 20) / 40 = 0.25, a bar of 25%. 80 is held at 1. No
  // value gives 0, and so does a range whose end isn't above its start, which also avoids a
  // division by zero.
  return value !== null && end > start ? clamp((value - start) / (end - start), 0, 1) : 0
}

type ProgressEditorProps = Pick<CellProps, 'field' | 'onChange'> & {
  readonly anchorRef: React.RefObject<HTMLElement | null>
  readonly stored: number | null
  readonly range: ProgressRange
  /**
   * Has the parent remove the editor. It isn't called while a text is refused.
   */
  readonly onDone: () => void
}

/** Saves when it is left, but not with Escape. */
function ProgressEditor({ anchorRef, field, stored, range, onChange, onDone }: ProgressEditorProps) {
  const sliderRef = useRef<HTMLDivElement>(null)
  const boxRef = useRef<HTMLInputElement>(null)
  // Null means that neither control was used. That differs from an empty string, which asks for
  // the value to be cleared.
  const [typed, setTyped] = useState<string | null>(null)
  const [refusal, setRefusal] = useState<string | null>(null)
  // A ref, because handlers that run before the next render must already see the change.
  const isSettled = useRef(false)
  // Until something is typed, the controls follow the stored number, even if it changes while the
  // editor is open.
  const text = typed ?? numberText(stored)

  function editOf(): CellEdit {
    // Opening and leaving without a change writes nothing.
    if (isSettled.current || typed === null) return null
    // An emptied box clears a stored number, but writes nothing when there was none.
    if (text.trim() === '') return stored === null ? null : { write: null }
    const number = typedNumber(text)
    if (number === null) return { refusal: typedNumberRefusal(text) }
    // A number outside the range is moved to its edge rather than refused. With 0 to 100, typing
    // 150 gives 100, and if 100 is already stored there is no edit.
    const next = clamp(number, range.start, range.end)
    return next === stored ? null : checkedEdit(field, next)
  }
  useSaveOnRemoval(editOf, onChange)

  /** A text that is refused keeps the editor open. */
  function leave(reason?: PopoverCloseReason) {
    if (isSettled.current) return
    // Escape gives up the edit but still settles the editor below, so its removal doesn't save the
    // number after all.
    const edit = reason === 'escape' ? null : editOf()
    // Returns before the editor is settled, so the corrected text can be saved later.
    if (edit && 'refusal' in edit) return setRefusal(edit.refusal)
    // Must come before onDone and onChange: closing can set off a blur or the removal of the
    // editor, and each of them would otherwise find the same edit again.
    isSettled.current = true
    onDone()
    if (edit) onChange(edit.write)
  }
  function saveOnEnter(event: KeyboardEvent) {
    if (!isEnter(event) || isSettled.current) return
    event.preventDefault()
    leave()
    // Settled here means that leave has closed the editor. After a refusal the focus stays where
    // the text can be corrected.
    if (isSettled.current) anchorRef.current?.focus()
  }
  /** The box takes the focus before the key is typed, so that this begins the number. */
  function typeIntoBox(event: KeyboardEvent) {
    // Covers a single digit, point, comma or minus sign. Other keys are only checked for Enter.
    if (!/^[\d.,-]$/.test(event.key)) return saveOnEnter(event)
    boxRef.current?.focus()
    // Selecting the old text lets the key replace it: with 40 in the box, pressing 5 on the slider
    // leaves 5, not 405.
    boxRef.current?.select()
  }
  function onBlur({ currentTarget, relatedTarget }: FocusEvent) {
    // The trigger closes the editor itself.
    const isInside = currentTarget.contains(relatedTarget) || anchorRef.current?.contains(relatedTarget)
    // Without a related target, as when the whole window loses the focus, the editor stays open.
    if (relatedTarget && !isInside) leave()
  }
  function change(next: string) {
    // The slider passes its number through here as text, so a step on the slider and a typed
    // number are judged by the same rules.
    setTyped(next)
    setRefusal(null)
  }

  return (
    <Popover
      anchorRef={anchorRef}
      open
      onClose={leave}
      onReady={() => sliderRef.current?.querySelector<HTMLElement>('[role="slider"]')?.focus()}
      align="start"
      ariaLabel={PROGRESS_COPY.set(field.name)}
      testId="number-progress-editor"
      className="w-64"
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it watches the focus of its controls. */}
      <div ref={sliderRef} onBlur={onBlur} className="grid gap-1">
        <div className="flex items-center gap-3 pl-2">
          <FoundationSlider
            label={field.name}
            min={range.start}
            max={range.end}
            step={10 ** -(precisionOf(field.config) ?? 0)}
            value={clamp(typedNumber(text) ?? range.start, range.start, range.end)}
            onChange={(next) => change(numberText(next))}
            onKeyDown={typeIntoBox}
            className="grow"
          />
          <input
            ref={boxRef}
            type="text"
            inputMode="decimal"
            autoComplete="off"
            name={`${field.id}-value`}
            aria-label={PROGRESS_COPY.value(field.name)}
            aria-invalid={refusal ? true : undefined}
            value={text}
            onChange={({ target }) => change(target.value)}
            onKeyDown={saveOnEnter}
            className={cx(FIELD_CLASS, 'h-8 w-18 px-2! text-right tabular-nums')}
          />
        </div>
        <p className="px-2 text-muted type-caption">{PROGRESS_COPY.range(range)}</p>
        {refusal && <CellError message={refusal} className="px-2" />}
      </div>
    </Popover>
  )
}
