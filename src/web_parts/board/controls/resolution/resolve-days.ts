/*
 * Resolves the controls that are about days: date ranges, week ranges and comparisons. `null`
 * takes the declared or built-in default, and other values are checked step by step, with the
 * first problem becoming the refusal. Days are compared as text, which works because they are
 * written year first with fixed widths. Week ranges and comparisons each end in a small helper
 * that builds the control.
 */
import { addDays } from '../../../../renderer/shared/dates/day-text'
import { isRecord } from '../../contract/bound-answer'
import {
  A2UI_DATE_RANGE_PRESETS,
  type A2uiBenchmark,
  type A2uiDateRangePreset,
  type A2uiNamedBenchmark,
} from '../../contract/control-values'
import { A2UI_MAX_DEFAULT_WEEKS } from '../../contract/declared-controls'
import { isIsoMonday, lastCompleteWeeksSpan, weekStartOf } from '../../series/weeks/iso-weeks'
import { a2uiBenchmarkOfValue } from '../days/benchmarks'
import {
  a2uiOfferedDateRangePreset,
  type BoardDays,
  customRangeIssue,
  dayPairIssue,
  daysIn,
  resolveA2uiDateRangePreset,
} from '../days/date-ranges'
import { type Resolution, refused } from './resolve-choices'

/** The weeks of a range whose declaration names none. */
const A2UI_DEFAULT_WEEK_RANGE_WEEKS = 8

type DateRangeSettings = {
  readonly defaultPreset?: A2uiDateRangePreset | undefined
  readonly presets?: readonly A2uiDateRangePreset[] | undefined
}

export function resolveDateRange(key: string, settings: DateRangeSettings, value: unknown, today: string): Resolution {
  // An unknown preset name isn't refused here. It falls through to be read as a pair of days.
  const picked = isRecord(value) ? A2UI_DATE_RANGE_PRESETS.find((preset) => preset === value.preset) : undefined
  if (value === null || picked) {
    // The settings are passed along so that a preset the control doesn't offer gives way to one it
    // does: `last_7_days` becomes `last_month` where that is the one preset offered.
    const preset = a2uiOfferedDateRangePreset(picked ?? settings.defaultPreset, settings)
    return { ok: true, control: { kind: 'dateRange', preset, ...resolveA2uiDateRangePreset(preset, today) } }
  }
  const days = daysIn(value)
  if (!days) return refused(`control "${key}" is a date range — its value must be {preset} or {start, end}`)
  const issue = customRangeIssue(key, days.start, days.end, today)
  // A `preset` of `null` marks days that were picked by hand.
  return issue ? refused(issue) : { ok: true, control: { kind: 'dateRange', preset: null, ...days } }
}

export function resolveWeekRange(
  key: string,
  defaultWeeks: number | undefined,
  value: unknown,
  today: string,
): Resolution {
  // Complete weeks only: two weeks seen from Wednesday 2026-03-11 run from 2026-02-23 to
  // 2026-03-08.
  if (value === null) return weekRange(lastCompleteWeeksSpan(today, defaultWeeks ?? A2UI_DEFAULT_WEEK_RANGE_WEEKS))
  const days = daysIn(value)
  if (!days) return refused(`control "${key}" is a week range — its value must be {start, end}`)
  const { start, end } = days
  // Comes before the arithmetic below, which needs a usable pair of days.
  const issue = dayPairIssue(key, start, end)
  if (issue) return refused(issue)
  // The left side is the last day allowed. If the limit were two weeks, a start on Monday 2 March
  // would allow Sunday 15 March, which is 13 days later.
  if (addDays(start, 7 * A2UI_MAX_DEFAULT_WEEKS - 1) < end) {
    return refused(`control "${key}" spans more than ${A2UI_MAX_DEFAULT_WEEKS} weeks`)
  }
  // The start alone has to fall on a certain weekday. The end may be any day, so a range can stop
  // in the middle of the running week.
  if (!isIsoMonday(start)) {
    return refused(
      `control "${key}" starts on ${start}, which is not a Monday — a week range starts on the Monday of its first week`,
    )
  }
  if (end > today) {
    return refused(
      `control "${key}" ends on ${end}, which is after today (${today}) — a week range cannot reach into the future`,
    )
  }
  return weekRange(days)
}

/** Its last week is the selected one. */
function weekRange({ start, end }: BoardDays): Resolution {
  // For an end on Wednesday 2026-03-11, the selected week starts on 2026-03-09.
  return { ok: true, control: { kind: 'weekRange', start, end, selectedWeekStart: weekStartOf(end) } }
}

export function resolveCompare(
  key: string,
  defaultBenchmark: A2uiNamedBenchmark | null,
  value: unknown,
  today: string,
): Resolution {
  if (value === null) return compare(defaultBenchmark && { kind: defaultBenchmark })
  // `undefined` means that the value can't be read and is refused, while `null` means no benchmark
  // and switches the comparison off.
  const benchmark = a2uiBenchmarkOfValue(value)
  if (benchmark === undefined) {
    return refused(
      `control "${key}" is a compare control — its value must be true (the previous period), false (no benchmark) or {benchmark}`,
    )
  }
  // Just the custom benchmark brings its own days, and they must pass the same check as a custom
  // date range.
  const issue = benchmark?.kind === 'custom' && customRangeIssue(key, benchmark.start, benchmark.end, today)
  return issue ? refused(issue) : compare(benchmark)
}

function compare(benchmark: A2uiBenchmark | null): Resolution {
  if (!benchmark) return { ok: true, control: { kind: 'compare', on: false } }
  // Boards from before there were benchmarks name none.
  const isStated = benchmark.kind !== 'previous_period'
  // A control that is on without a `benchmark` therefore stands for the previous period, and
  // readers of it have to treat it so.
  return { ok: true, control: { kind: 'compare', on: true, ...(isStated && { benchmark }) } }
}
