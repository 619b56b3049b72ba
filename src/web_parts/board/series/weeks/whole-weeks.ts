import { daysInMonth } from '../../../../renderer/shared/dates/day-text'
import { monthLabel } from '../../contract/board-days'
import { isRecord } from '../../contract/bound-answer'
import { daySpanLabel, isCalendarDate } from './calendar-days'
import { weekEndOf, weekStartOf } from './iso-weeks'

/**
 * What a weekly payload says of its weeks: a record under `WHOLE_WEEKS_KEY` with `notes` and `inProgressWeek`. One by
 * month says it by its first and its last day.
 */

export const WHOLE_WEEKS_KEY = 'wholeWeeks'

/** Marks the week that isn't over yet, on axes and in readouts. */
export const WEEK_IN_PROGRESS = 'in progress'

/** The note of a read that takes whole weeks, whatever days the board chose. It opens with these words. */
const FIXED_WEEKS_OPENING = 'Weeks run Monday to Sunday'
export const FIXED_WEEKS_NOTE = `${FIXED_WEEKS_OPENING}, so the first and the last one can reach past the chosen dates.`
export const COMPARISON_WHOLE_WEEKS_NOTE = 'Only whole weeks are compared.'

export type WholeWeeks = {
  readonly notes: readonly string[]
  /** The Monday of the week that isn't over yet. */
  readonly inProgressWeek: string | null
}

export function readWholeWeeks(payload: unknown): WholeWeeks | null {
  if (!isRecord(payload)) return null
  const record = payload[WHOLE_WEEKS_KEY]
  if (!isRecord(record)) {
    const notes = partialMonthNotes(payload)
    return notes.length > 0 ? { notes, inProgressWeek: null } : null
  }
  const listed: readonly unknown[] = Array.isArray(record.notes) ? record.notes : []
  const notes = listed.filter((note): note is string => typeof note === 'string' && note.trim() !== '')
  const week = record.inProgressWeek
  const inProgressWeek = typeof week === 'string' && isCalendarDate(week) ? week : null
  return notes.length > 0 || inProgressWeek ? { notes, inProgressWeek } : null
}

/** "January 2027 is unfinished here and counts only Jan 1–2." No payload says whether the month itself is over. */
function partialMonthNotes({ grain, since, until }: Readonly<Record<string, unknown>>): string[] {
  if (grain !== 'month') return []
  const [from, to] = [since, until].map((day) => (typeof day === 'string' && isCalendarDate(day) ? day : null))
  const months = new Set([from, to].flatMap((day) => day?.slice(0, 7) ?? []))
  return [...months].flatMap((month) => {
    const [first, last] = [`${month}-01`, `${month}-${daysInMonth(Number(month.slice(0, 4)), Number(month.slice(5)))}`]
    const [start, end] = [from && from > first ? from : first, to && to < last ? to : last]
    if (start === first && end === last) return []
    const state = end < last ? 'is unfinished here and ' : ''
    return [`${monthLabel(month)} ${state}counts only ${daySpanLabel(start, end)}.`]
  })
}

export function inProgressWeekOf(payload: unknown): string | null {
  return readWholeWeeks(payload)?.inProgressWeek ?? null
}

/** The opening of the note about a week that isn't over, "The week of Mar 9–15 is in progress". */
export function weekInProgressOpening(monday: string): string {
  const start = weekStartOf(monday)
  return `The week of ${daySpanLabel(start, weekEndOf(start))} is ${WEEK_IN_PROGRESS}`
}

export function withoutFixedWeeksNote(notes: readonly string[]): string[] {
  return notes.filter((note) => !note.startsWith(FIXED_WEEKS_OPENING))
}

/** The notes beneath a view. One that doesn't draw every week has no use for the note about the first and the last. */
export function wholeWeekNotes(payload: unknown, { drawsEveryWeek }: { readonly drawsEveryWeek: boolean }): string[] {
  const notes = readWholeWeeks(payload)?.notes ?? []
  return drawsEveryWeek ? [...notes] : withoutFixedWeeksNote(notes)
}

/** A comparison draws whole weeks only, so its own sentence replaces the one about the unfinished week. */
export function wholeWeekComparisonNotes(payload: unknown): string[] {
  const weeks = readWholeWeeks(payload)
  const notes = withoutFixedWeeksNote(weeks?.notes ?? [])
  if (!weeks?.inProgressWeek) return notes
  const opening = weekInProgressOpening(weeks.inProgressWeek)
  return [...notes.filter((note) => !note.startsWith(opening)), COMPARISON_WHOLE_WEEKS_NOTE]
}
