/*
 * Draws a few options as one radio group whose value the parent holds. Clicks and keys both end in
 * `choose`, which drops a choice that is disabled or already made. A disabled group keeps its
 * buttons focusable and gives its reason twice, in a tooltip and in hidden text.
 */
import { useId } from 'react'
import { CHOICE_PILL_CLASS } from '../../../renderer/shared/controls/chips'
import { moveRadioSelection, SEGMENT_CLASS, SEGMENTS_CLASS } from '../../../renderer/shared/controls/segmented-radio'
import { cx } from '../../../renderer/shared/cx'
import { Tooltip } from '../../kit/overlays/tooltip'

export type SegmentedOption<Value extends string = string> = { readonly value: Value; readonly label: string }

const LOOKS = {
  pills: { row: 'flex flex-wrap gap-1.5', option: CHOICE_PILL_CLASS },
  joined: { row: SEGMENTS_CLASS, option: SEGMENT_CLASS },
} as const

type SegmentedChoiceProps<Value extends string> = {
  readonly label: string
  readonly options: readonly SegmentedOption<Value>[]
  /**
   * Wider than the options' own type, so a value that matches none of them is allowed; then no
   * option is checked.
   */
  readonly value: string
  readonly onChange: (value: Value) => void
  readonly disabledReason?: string | null
  readonly look?: keyof typeof LOOKS
  /** The id of a text about the options. */
  readonly describedBy?: string
}

/** One of a few options. Choosing the one that is chosen already does nothing. */
export function SegmentedChoice<Value extends string>(props: SegmentedChoiceProps<Value>) {
  const { label, options, value, onChange, disabledReason = null, look = 'pills', describedBy } = props
  const reasonId = useId()
  const { row, option: optionClass } = LOOKS[look]
  // A radio group takes one tab stop. With options a, b, c and value "b" it is b; with an unknown
  // value it is a, or the group couldn't be reached by Tab.
  const tabStop = options.find((option) => option.value === value) ?? options[0]
  const choose = (next: Value) => !disabledReason && next !== value && onChange(next)
  const group = (
    <div
      role="radiogroup"
      aria-label={label}
      aria-disabled={disabledReason ? true : undefined}
      aria-describedby={disabledReason ? reasonId : describedBy}
      onKeyDown={(event) => {
        // Home and End are held back from the shared key handler, so they don't move the choice
        // here.
        const isOwn = event.key !== 'Home' && event.key !== 'End'
        if (isOwn && !disabledReason) moveRadioSelection(event, options, value, choose)
      }}
      className={row}
    >
      {options.map((option) => (
        // biome-ignore lint/a11y/useSemanticElements: the group handles its own keys and tab stop.
        <button
          key={option.value}
          type="button"
          role="radio"
          aria-checked={option.value === value}
          aria-disabled={disabledReason ? true : undefined}
          data-radio-value={option.value}
          tabIndex={option === tabStop ? 0 : -1}
          onClick={() => choose(option.value)}
          className={cx(optionClass, disabledReason && 'opacity-60!')}
        >
          {option.label}
        </button>
      ))}
    </div>
  )
  if (!disabledReason) return group
  // The tooltip isn't asked to describe its trigger, since the group already points at the hidden
  // text through `reasonId`; otherwise the reason could be announced twice.
  return (
    <Tooltip label={disabledReason} describesTrigger={false}>
      <div className="w-fit max-w-full">
        {group}
        <span id={reasonId} className="sr-only">
          {disabledReason}
        </span>
      </div>
    </Tooltip>
  )
}
