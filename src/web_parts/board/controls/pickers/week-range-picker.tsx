/*
 * Lets a person set a range of weeks with two selects, one for its first week and one for its
 * last. The selects deal in Mondays while the range itself is kept in days, so each pick is turned
 * back into a start or an end day. Both lists are cut from one list of Mondays, each against the
 * other end of the range.
 */
import { useId, useMemo } from 'react'
import { addDays } from '../../../../renderer/shared/dates/day-text'
import { FoundationSelect } from '../../../kit/controls/foundation-fields'
import { A2UI_MAX_DEFAULT_WEEKS } from '../../contract/declared-controls'
import { lastCompleteWeekStarts, weekEndOf, weekStartOf } from '../../series/weeks/iso-weeks'
import { BOARD_CONTROLS_COPY } from '../board-controls-copy'
import type { BoardDays } from '../days/date-ranges'
import { weekLabel } from '../picker-labels'

/** Ten years. */
const MAX_WEEKS_LISTED = 520

type WeekRangePickerProps = {
  readonly value: BoardDays
  readonly today: string
  readonly disabledReason: string
  readonly onChange: (value: BoardDays) => void
}

/** The first and the last week of a range. Either list keeps it within the longest one. */
export function A2uiWeekRangePicker({ value, today, disabledReason, onChange }: WeekRangePickerProps) {
  const { start, end } = value
  // Keyed on the two days and not on `value`, so a new object with the same days doesn't build the
  // list again.
  const weeks = useMemo(() => weekChoices({ start, end }, today), [start, end, today])
  const [from, to] = [weekStartOf(start), weekStartOf(end)]
  // Days between the first and the last Monday of the longest range: n weeks have Mondays 7 * (n -
  // 1) days apart.
  const widest = 7 * (A2UI_MAX_DEFAULT_WEEKS - 1)
  const select = { today, disabledReason }

  function pickLast(week: string) {
    // A week that is still running would end in the future, which `resolveWeekRange` refuses, so
    // its end is cut to today.
    const sunday = weekEndOf(week)
    onChange({ start, end: sunday > today ? today : sunday })
  }

  return (
    <fieldset className="min-w-0">
      <legend className="sr-only">{BOARD_CONTROLS_COPY.weekRangeLegend}</legend>
      <div className="flex flex-wrap gap-2">
        <WeekSelect
          {...select}
          label={BOARD_CONTROLS_COPY.weekRangeFrom}
          value={from}
          weeks={weeks.filter((week) => week >= addDays(to, -widest) && week <= to)}
          onPick={(week) => onChange({ start: week, end })}
        />
        <WeekSelect
          {...select}
          label={BOARD_CONTROLS_COPY.weekRangeTo}
          value={to}
          weeks={weeks.filter((week) => week >= from && week <= addDays(from, widest))}
          onPick={pickLast}
        />
      </div>
    </fieldset>
  )
}

/** The Mondays that may be listed, oldest first. Those of the range itself always are. */
export function weekChoices({ start, end }: BoardDays, today: string): string[] {
  const [from, to] = [weekStartOf(start), weekStartOf(end)]
  // The Monday of the last complete week: for Wednesday 2026-03-11, this week starts on 03-09 and
  // `newest` is 03-02.
  const newest = addDays(weekStartOf(today), -7)
  let count = A2UI_MAX_DEFAULT_WEEKS
  // Adds weeks until the oldest Monday reaches the start of the range, or the cap is met.
  while (count < MAX_WEEKS_LISTED && addDays(newest, -7 * (count - 1)) > from) count++
  // The range's own weeks may be missing from the complete ones, such as the running week or one
  // beyond the cap. The set drops duplicates, and sorting year-first day texts as plain text puts
  // them in order of time.
  return [...new Set([...lastCompleteWeekStarts(today, count), from, to])].sort()
}

type WeekSelectProps = {
  readonly label: string
  readonly value: string
  readonly weeks: readonly string[]
  readonly today: string
  /**
   * An empty text leaves the select usable. Other text disables it and serves as its tip and
   * description.
   */
  readonly disabledReason: string
  readonly onPick: (monday: string) => void
}

function WeekSelect({ label, value, weeks, today, disabledReason, onPick }: WeekSelectProps) {
  const id = useId()
  return (
    <div className="grid gap-1" data-tip={disabledReason || undefined}>
      <label htmlFor={id} className="text-muted type-caption">
        {label}
      </label>
      <FoundationSelect
        id={id}
        value={value}
        disabled={disabledReason !== ''}
        aria-description={disabledReason || undefined}
        onChange={(event) => onPick(event.target.value)}
        field={{ size: 'h-8', padding: 'px-2' }}
      >
        {weeks.map((week) => (
          <option key={week} value={week}>
            {weekLabel(week, today)}
          </option>
        ))}
      </FoundationSelect>
    </div>
  )
}
