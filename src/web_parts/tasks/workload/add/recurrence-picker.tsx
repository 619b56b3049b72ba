/*
 * Edits a repeat rule as a controlled form, and puts such a rule into words. The rule comes from
 * the caller, and a change hands back a whole new one, or null for no repeat. The chosen cadence
 * decides which fields appear: an interval for a rule of whatever kind, a weekday for weekly, a
 * day of the month for monthly. Local state exists just in the interval field, for text that is
 * still being typed.
 */
import { useState } from 'react'
import { WEEKDAY_NAMES } from '../../../../bridge/tasks/rule-text'
import type { REPEAT_FREQS, RepeatRule } from '../../../../bridge/tasks/task-detail'
import { CHOICE_PILL_CLASS } from '../../../../renderer/shared/controls/chips'
import { FIELD_CLASS } from '../../../../renderer/shared/fields/field-class'

/**
 * Used as the input's `max` and again in its change handler, since `max` alone doesn't stop larger
 * numbers from being typed.
 */
const INTERVAL_MAX = 365
const MONTH_DAYS = Array.from({ length: 31 }, (_, at) => at + 1)
/**
 * In the order of the buttons. The labels also serve as the wording for a rule with an interval of
 * 1.
 */
const CADENCES = [
  { freq: null, label: 'Doesn’t repeat' },
  { freq: 'daily', label: 'Daily' },
  { freq: 'weekly', label: 'Weekly' },
  { freq: 'monthly', label: 'Monthly' },
] as const satisfies readonly { readonly freq: (typeof REPEAT_FREQS)[number] | null; readonly label: string }[]
const UNIT_LABEL = { daily: 'days', weekly: 'weeks', monthly: 'months' }
/**
 * Sorts a number into its English ordinal category: 21 is `one` and reads "21st", while 11 is
 * `other` and reads "11th".
 */
const ORDINALS = new Intl.PluralRules('en-US', { type: 'ordinal' })
/**
 * English ordinals use `one`, `two`, `few` and `other`. The remaining keys are there because the
 * record type asks for the full set.
 */
const ORDINAL_SUFFIX: Readonly<Record<Intl.LDMLPluralRule, string>> = {
  ...{ one: 'st', two: 'nd', few: 'rd' },
  ...{ zero: 'th', many: 'th', other: 'th' },
}
const ROW_CLASS = 'flex items-center gap-2 text-secondary'

/** "Every 2 weeks on Monday", "Monthly on the 3rd". */
export function describeRecurrence({ freq, interval, weekday, monthday }: RepeatRule): string {
  const alone = CADENCES.find((cadence) => cadence.freq === freq)?.label ?? ''
  const cadence = interval > 1 ? `Every ${interval} ${UNIT_LABEL[freq]}` : alone
  // Compared with undefined, not tested for truth, because weekday 0 is the first name in the
  // list.
  if (freq === 'weekly' && weekday !== undefined) return `${cadence} on ${WEEKDAY_NAMES[weekday] ?? ''}`
  if (freq !== 'monthly' || monthday === undefined) return cadence
  // Monthly with interval 3 and monthday 22 gives "Every 3 months on the 22nd".
  return `${cadence} on the ${monthday}${ORDINAL_SUFFIX[ORDINALS.select(monthday)]}`
}

type RecurrencePickerProps = {
  readonly value: RepeatRule | null
  readonly onChange: (rule: RepeatRule | null) => void
}

export function RecurrencePicker({ value, onChange }: RecurrencePickerProps) {
  // Switching keeps the interval and carries just the day field that the new cadence needs. Weekly
  // with interval 2 and weekday 4, switched to monthly, becomes interval 2 and monthday 1. The
  // weekday is gone from the rule then, so a switch back to weekly starts at 1.
  function choose(freq: RepeatRule['freq'] | null) {
    if (freq === null) return onChange(null)
    const { interval = 1, weekday = 1, monthday = 1 } = value ?? {}
    onChange({ freq, interval, ...(freq === 'weekly' && { weekday }), ...(freq === 'monthly' && { monthday }) })
  }
  return (
    <div className="grid gap-3">
      <div className="grid grid-cols-2 gap-1.5">
        {CADENCES.map(({ freq, label }) => (
          <button
            key={label}
            type="button"
            aria-pressed={freq === (value?.freq ?? null)}
            onClick={() => choose(freq)}
            className={`${CHOICE_PILL_CLASS} justify-center`}
          >
            {label}
          </button>
        ))}
      </div>
      {value && (
        <div className="grid gap-2">
          <div className={ROW_CLASS}>
            Every
            <IntervalField interval={value.interval} onChange={(interval) => onChange({ ...value, interval })} />
            {UNIT_LABEL[value.freq]}
          </div>
          {value.freq === 'weekly' && (
            <label className={ROW_CLASS}>
              On
              <select
                value={value.weekday ?? 1}
                onChange={({ target }) => onChange({ ...value, weekday: Number(target.value) })}
                className={`${FIELD_CLASS} min-h-8 grow`}
              >
                {WEEKDAY_NAMES.map((name, weekday) => (
                  <option key={name} value={weekday}>
                    {name}
                  </option>
                ))}
              </select>
            </label>
          )}
          {value.freq === 'monthly' && (
            <label className={ROW_CLASS}>
              On day
              <select
                value={value.monthday ?? 1}
                onChange={({ target }) => onChange({ ...value, monthday: Number(target.value) })}
                className={`${FIELD_CLASS} min-h-8 grow`}
              >
                {MONTH_DAYS.map((day) => (
                  <option key={day}>{day}</option>
                ))}
              </select>
            </label>
          )}
          <p className="text-muted type-caption">
            {describeRecurrence(value)} · next occurrence is created when you complete this task
          </p>
        </div>
      )}
    </div>
  )
}

type IntervalFieldProps = { readonly interval: number; readonly onChange: (interval: number) => void }

/** While it has the focus it shows what is typed, and may be empty. The rule keeps the last number that it can take. */
function IntervalField({ interval, onChange }: IntervalFieldProps) {
  // Null means that the rule's own number is shown. Raw text is kept while typing, so an emptied
  // field stays empty and isn't refilled at once; leaving the field sets it back to null.
  const [typed, setTyped] = useState<string | null>(null)
  return (
    <input
      type="number"
      min={1}
      max={INTERVAL_MAX}
      aria-label="Repeat interval"
      value={typed ?? interval}
      onBlur={() => setTyped(null)}
      // With the focus, each wheel event would step it.
      onWheel={({ currentTarget }) => currentTarget.blur()}
      onChange={({ target }) => {
        setTyped(target.value)
        // Empty text becomes 0 and 2.5 is no integer, so neither reaches the rule. Typing 400 into
        // an emptied field passes on 4, then 40, and stops there: after the blur the field shows
        // 40.
        const next = Number(target.value)
        if (Number.isInteger(next) && next >= 1 && next <= INTERVAL_MAX) onChange(next)
      }}
      className={`${FIELD_CLASS} min-h-8 w-20`}
    />
  )
}
