/*
 * Holds the draft of a choice between named ranges and two custom days, and draws the form around
 * it. `useRangeChoice` owns the choice, the days and the problem text, and `RangeGroup` shows them
 * as radio buttons, with the day fields only under `CUSTOM`. `PickerForm` adds the Cancel and
 * Apply buttons. It doesn't check the draft itself: the submit handler of each form has to call
 * `check` first, which shows the problem and tells whether to go on.
 */
import { type ReactNode, useId, useState } from 'react'
import { addDays, formatYmd } from '../../../../renderer/shared/dates/day-text'
import { RadioButton } from '../../../../renderer/shared/fields/tick-box'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { FoundationTextInput } from '../../../kit/controls/foundation-fields'
import { BOARD_CONTROLS_COPY } from '../board-controls-copy'
import {
  A2UI_MIN_CONTROL_YEAR,
  type BoardDays,
  customDateRangeProblem,
  customDateRangeProblemSentence,
} from '../days/date-ranges'

/** A choice of named ranges, or of two days. The forms over dates and benchmarks are made of these. */

export const CUSTOM = 'custom'
/**
 * The lower bound that the date inputs offer. `PickerForm` turns off the browser's validation, so
 * this bound alone doesn't stop a submit.
 */
const EARLIEST_DAY = formatYmd(A2UI_MIN_CONTROL_YEAR, 1, 1)
/**
 * Two empty days, which `check` reports as incomplete under `CUSTOM`.
 */
export const NO_DAYS: BoardDays = { start: '', end: '' }

export type RangeChoice<Choice extends string> = {
  /** `null` while nothing is chosen. */
  readonly choice: Choice | null
  /**
   * Kept while a named range is chosen, so going to a preset and back doesn't lose the days.
   */
  readonly days: BoardDays
  readonly problem: string | null
  readonly pick: (choice: Choice) => void
  readonly edit: (side: keyof BoardDays, day: string) => void
  /** Shows what is wrong with the two days, if they are chosen. */
  readonly check: () => boolean
}

/**
 * The initial values count only on the first render. Later changes to them don't reach a form that
 * is open, and a new draft needs a new mount.
 */
export function useRangeChoice<Choice extends string>(
  initialChoice: Choice | null,
  initialDays: BoardDays,
  today: string,
): RangeChoice<Choice> {
  const [choice, setChoice] = useState(initialChoice)
  const [days, setDays] = useState(initialDays)
  const [problem, setProblem] = useState<string | null>(null)
  return {
    choice,
    days,
    problem,
    pick(next) {
      setChoice(next)
      // The message belonged to the earlier choice. It comes back only through another `check`.
      setProblem(null)
    },
    edit(side, day) {
      // Replaces one side and keeps the other. Nothing is compared here, so a start after the end
      // can stand in the draft until it is checked.
      setDays({ ...days, [side]: day })
      setProblem(null)
    },
    check() {
      // Only custom days can fail. A named range passes, and so does a null choice, which callers
      // must handle themselves.
      const found = choice === CUSTOM ? problemOf(days, today) : null
      setProblem(found)
      // Answers from `found`, because the `problem` state changes only with the next render.
      return found === null
    },
  }
}

function problemOf({ start, end }: BoardDays, today: string): string | null {
  // An empty side makes the pair incomplete, and the range itself is checked only when both are
  // filled. With a start and no end, the result is the sentence for `incomplete`.
  const problem = start && end ? customDateRangeProblem(start, end, today) : 'incomplete'
  // No problem passes through as it is. The sentence gets the day before today, the same day that
  // the fields take as their latest.
  return problem && customDateRangeProblemSentence(problem, addDays(today, -1))
}

type Option<Value> = { readonly value: Value; readonly label: string }

type RadioGroupProps<Value> = {
  readonly legend: string
  readonly options: readonly Option<Value>[]
  readonly value: Value | null
  readonly onPick: (value: Value) => void
  /** Why nothing can be chosen. Empty when it can. */
  readonly disabledReason?: string
  readonly children?: ReactNode
}

export function RadioGroup<Value extends string>(props: RadioGroupProps<Value>) {
  // A reason that isn't empty disables the whole fieldset, and with it the day fields passed as
  // children. `FormPicker` skips a disabled fieldset when it looks for the input to focus, so the
  // focus lands in the first group that can be used.
  const { legend, options, value, onPick, disabledReason = '', children } = props
  // Radio buttons with one name exclude each other within a form. The filter pill puts several
  // groups in one form, so each needs a name of its own.
  const name = useId()
  return (
    <fieldset disabled={disabledReason !== ''} aria-description={disabledReason || undefined} className="min-w-0">
      <legend className="mb-1.5 text-muted type-caption">{legend}</legend>
      <div className="grid justify-items-start gap-1.5">
        {options.map((option) => (
          <RadioButton
            key={option.value}
            name={name}
            checked={option.value === value}
            onChange={() => onPick(option.value)}
          >
            {option.label}
          </RadioButton>
        ))}
      </div>
      {children}
    </fieldset>
  )
}

type RangeGroupProps<Choice extends string> = {
  readonly legend: string
  readonly options: readonly Option<Choice>[]
  readonly range: RangeChoice<Choice>
  /** The labels of the two days. */
  readonly dayLabels: readonly [string, string]
  readonly today: string
  readonly disabledReason?: string
}

export function RangeGroup<Choice extends string>(props: RangeGroupProps<Choice>) {
  // A missing `disabledReason` is left off the props below, not passed as undefined, because
  // `RadioGroup` declares it as optional text.
  const { legend, options, range, dayLabels, today, disabledReason } = props
  return (
    <RadioGroup
      legend={legend}
      options={options}
      value={range.choice}
      onPick={range.pick}
      {...(disabledReason !== undefined && { disabledReason })}
    >
      {range.choice === CUSTOM && (
        <DayPair
          labels={dayLabels}
          days={range.days}
          latest={addDays(today, -1)}
          problem={range.problem}
          onEdit={range.edit}
        />
      )}
    </RadioGroup>
  )
}

type DayPairProps = {
  readonly labels: readonly [string, string]
  readonly days: BoardDays
  readonly latest: string
  readonly problem: string | null
  readonly onEdit: (side: keyof BoardDays, day: string) => void
}

function DayPair({ labels, days, latest, problem, onEdit }: DayPairProps) {
  const errorId = useId()
  // Both fields share one error line and are marked invalid together, even when only one of them
  // is empty. Without a problem there is no id, since the line it would point to isn't rendered.
  const field = { max: latest, errorId: problem === null ? undefined : errorId }
  return (
    <div className="mt-2 grid grid-cols-2 gap-2">
      <DayField {...field} label={labels[0]} value={days.start} onChange={(day) => onEdit('start', day)} />
      <DayField {...field} label={labels[1]} value={days.end} onChange={(day) => onEdit('end', day)} />
      {problem !== null && (
        <p id={errorId} role="alert" className="col-span-2 text-destructive type-caption">
          {problem}
        </p>
      )}
    </div>
  )
}

type DayFieldProps = {
  readonly label: string
  readonly value: string
  readonly max: string
  /** The line that says what is wrong. */
  readonly errorId: string | undefined
  readonly onChange: (day: string) => void
}

function DayField({ label, value, max, errorId, onChange }: DayFieldProps) {
  // Ties the label to its input, and is unique for each field, so several pairs can stand in one
  // form.
  const id = useId()
  return (
    <div className="grid min-w-0 gap-1">
      <label htmlFor={id} className="text-secondary type-caption">
        {label}
      </label>
      <FoundationTextInput
        id={id}
        type="date"
        min={EARLIEST_DAY}
        max={max}
        value={value}
        aria-invalid={errorId !== undefined}
        aria-describedby={errorId}
        onChange={(event) => onChange(event.target.value)}
        field={{ size: 'h-8 w-full min-w-0', padding: 'px-2' }}
      />
    </div>
  )
}

type PickerFormProps = {
  readonly onSubmit: () => void
  readonly onCancel: () => void
  readonly children: ReactNode
}

/** It says itself what is wrong, so the browser checks nothing. */
export function PickerForm({ onSubmit, onCancel, children }: PickerFormProps) {
  return (
    <form
      noValidate
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and load a page.
        event.preventDefault()
        onSubmit()
      }}
      className="grid gap-4"
    >
      {children}
      <div className="flex justify-end gap-2">
        <FoundationButton onClick={onCancel}>{BOARD_CONTROLS_COPY.dateRangeCancel}</FoundationButton>
        <FoundationButton type="submit" tone="primary">
          {BOARD_CONTROLS_COPY.dateRangeApply}
        </FoundationButton>
      </div>
    </form>
  )
}
