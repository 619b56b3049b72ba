import type { KeyboardEvent, ReactNode } from 'react'
import { cx } from '../cx'
import { nextRovingIndex } from '../focus/next-roving-index'
import { heldBack } from './held-back'

export const SEGMENTS_CLASS = 'inline-flex divide-x divide-border rounded-control border border-border bg-surface'
export const SEGMENT_CLASS =
  'min-h-6.5 px-3 type-caption text-secondary transition-colors duration-80 first:rounded-l-[5px] last:rounded-r-[5px] usable:hover:bg-hover unusable:cursor-not-allowed unusable:opacity-50 focus-visible:-outline-offset-2 chosen:bg-selected chosen:text-primary any-pointer-coarse:min-h-11'

type RadioOption<Value> = {
  readonly value: Value
  readonly label: ReactNode
  /** The accessible name and tooltip, when the label is an icon. */
  readonly name?: string
  /** Why it can't be chosen. */
  readonly disabledReason?: string | null
}

type SegmentedRadioProps<Value> = {
  label: string
  options: readonly RadioOption<Value>[]
  value: string
  onChange: (value: Value) => void
  /** Why no option can be chosen. */
  disabledReason?: string | null
  /** The options share the whole width. */
  fill?: boolean
}

/** A segmented control with one selected option. */
export function SegmentedRadio<Value extends string>(props: SegmentedRadioProps<Value>) {
  const { label, options, value, onChange, disabledReason, fill = false } = props
  const usable = options.filter((option) => !disabledReason && !option.disabledReason)
  // With an unknown value, the first option is the tab stop.
  const stops = disabledReason ? options : usable
  const tabStop = stops.find((option) => option.value === value) ?? stops[0]
  return (
    <div
      role="radiogroup"
      aria-label={label}
      aria-disabled={disabledReason ? true : undefined}
      onKeyDown={(event) => moveRadioSelection(event, usable, value, onChange)}
      className={cx(SEGMENTS_CLASS, fill && 'w-full *:grow')}
    >
      {options.map((option) => (
        // biome-ignore lint/a11y/useSemanticElements: the group handles its own keys and tab stop.
        <button
          key={option.value}
          type="button"
          role="radio"
          aria-checked={option.value === value}
          aria-label={option.name}
          data-tip={option.name}
          data-radio-value={option.value}
          tabIndex={option === tabStop ? 0 : -1}
          onClick={() => onChange(option.value)}
          className={SEGMENT_CLASS}
          {...heldBack(disabledReason ?? option.disabledReason)}
        >
          {option.label}
        </button>
      ))}
    </div>
  )
}

/**
 * Arrow-key handling for a radio group. Attach it to the group, whose options carry `data-radio-value`. It goes on from
 * the focused option: a choice isn't always taken, or not at once.
 */
export function moveRadioSelection<Value extends string>(
  event: KeyboardEvent<HTMLElement>,
  options: readonly RadioOption<Value>[],
  value: string,
  select: (value: Value) => void,
) {
  if (event.altKey || event.ctrlKey || event.metaKey) return
  const focused = event.target instanceof HTMLElement ? event.target.dataset.radioValue : undefined
  const placeOf = (wanted: string | undefined) => options.findIndex((option) => option.value === wanted)
  const current = Math.max(0, placeOf(focused) < 0 ? placeOf(value) : placeOf(focused))
  const next = options[nextRovingIndex(event.key, current, options.length) ?? -1]
  if (!next) return
  event.preventDefault()
  select(next.value)
  const buttons = [...event.currentTarget.querySelectorAll<HTMLElement>('[data-radio-value]')]
  buttons.find((button) => button.dataset.radioValue === next.value)?.focus()
}
