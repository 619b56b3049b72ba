import type { KeyboardEvent, ReactNode } from 'react'
import { nextRovingIndex } from '../overlays/next-roving-index'
import { heldBack } from './held-back'

type RadioOption = {
  readonly value: string
  readonly label: ReactNode
  /** The accessible name and tooltip, when the label is an icon. */
  readonly name?: string
  /** Why it can't be chosen. */
  readonly disabledReason?: string | null
}

type SegmentedRadioProps = {
  label: string
  options: readonly RadioOption[]
  value: string
  onChange: (value: string) => void
}

/** A segmented control with one selected option. */
export function SegmentedRadio({ label, options, value, onChange }: SegmentedRadioProps) {
  const usable = options.filter((option) => !option.disabledReason)
  // With an unknown value, the first option is the tab stop.
  const tabStop = usable.find((option) => option.value === value) ?? usable[0]
  return (
    <div
      role="radiogroup"
      aria-label={label}
      onKeyDown={(event) => moveRadioSelection(event, usable, value, onChange)}
      className="inline-flex divide-x divide-border rounded-control border border-border bg-surface"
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
          className="min-h-6.5 px-3 type-caption text-secondary transition-colors duration-80 first:rounded-l-[5px] last:rounded-r-[5px] usable:hover:bg-hover unusable:cursor-not-allowed unusable:opacity-50 focus-visible:-outline-offset-2 chosen:bg-selected chosen:text-primary any-pointer-coarse:min-h-11"
          {...heldBack(option.disabledReason)}
        >
          {option.label}
        </button>
      ))}
    </div>
  )
}

/** Arrow-key handling for a radio group. Attach it to the group, whose options carry `data-radio-value`. */
export function moveRadioSelection(
  event: KeyboardEvent<HTMLElement>,
  options: readonly RadioOption[],
  value: string,
  select: (value: string) => void,
) {
  const current = Math.max(
    0,
    options.findIndex((option) => option.value === value),
  )
  const next = options[nextRovingIndex(event.key, current, options.length) ?? -1]
  if (!next) return
  event.preventDefault()
  select(next.value)
  const buttons = [...event.currentTarget.querySelectorAll<HTMLElement>('[data-radio-value]')]
  buttons.find((button) => button.dataset.radioValue === next.value)?.focus()
}
