import { addDays } from '../../../../renderer/shared/dates/day-text'
import { isIsoCalendarLabel } from '../../series/lines/line-series'
import { isCalendarDate, MONTH_SHORT, shortUtcMonthDay } from '../../series/weeks/calendar-days'
import { shortWeekLabels } from '../../series/weeks/iso-weeks'

/** How the dates of a line chart read. */

/** A year of weeks. In a longer run, a week's number stands for two weeks. */
const WEEKS_WITHOUT_A_REPEAT = 52
const ISO_MONTH_OR_FIRST_OF_MONTH_RE = /^\d{4}-\d\d(-01)?$/

export interface LineDateLabels {
  readonly axis: readonly string[]
  /** What the chip and screen readers say. */
  readonly readings: readonly string[]
}

/** "Mar 2", "W10" or "Mar 2026", where every label of the axis can be shortened alike. */
export function lineDateLabels(labels: readonly string[]): LineDateLabels {
  const both = (texts: readonly string[]) => ({ axis: texts, readings: texts })
  if (labels.length === 0 || !labels.every(isIsoCalendarLabel)) return both(labels)
  if (isDailyWithinYear(labels)) return both(labels.map(shortUtcMonthDay))
  const weeks = labels.length <= WEEKS_WITHOUT_A_REPEAT ? shortWeekLabels(labels) : null
  if (weeks) return { axis: weeks, readings: weeks.map((week, index) => `${week} (${labels[index]})`) }
  return areRisingMonths(labels) ? both(labels.map(monthYear)) : both(labels)
}

/** "3 Mar" for days. A day beside its month reads faster under many lines. */
export function storeSplitAxisLabels(labels: readonly string[]): readonly string[] {
  if (labels.length > 0 && labels.every(isMonthLabel)) return lineDateLabels(labels).axis
  return labels.map((label) => {
    const month = MONTH_SHORT[Number(label.slice(5, 7)) - 1]
    return month && isCalendarDate(label) ? `${Number(label.slice(8))} ${month}` : label
  })
}

/** "Mar 2" or "Mar 2026" under groups that each keep their label. A date that would stand there twice stays whole. */
export function groupAxisLabels(labels: readonly string[]): readonly string[] {
  const short = labels.every(isMonthLabel)
    ? lineDateLabels(labels).axis
    : labels.map((label) => (isCalendarDate(label) ? shortUtcMonthDay(label) : label))
  return new Set(short).size < new Set(labels).size ? labels : short
}

function isDailyWithinYear(labels: readonly string[]): boolean {
  const year = labels[0]?.slice(0, 4)
  return labels.every((label, index) => {
    const previous = labels[index - 1]
    const follows = previous === undefined || label === addDays(previous, 1)
    return isCalendarDate(label) && follows && label.slice(0, 4) === year
  })
}

function isMonthLabel(label: string): boolean {
  return ISO_MONTH_OR_FIRST_OF_MONTH_RE.test(label)
}

function areRisingMonths(labels: readonly string[]): boolean {
  const months = labels.map((label) => label.slice(0, 7))
  return labels.every(isMonthLabel) && months.every((month, index) => index === 0 || month > (months[index - 1] ?? ''))
}

function monthYear(label: string): string {
  const month = label.slice(5, 7)
  return `${MONTH_SHORT[Number(month) - 1] ?? month} ${label.slice(0, 4)}`
}
