/*
 * Holds the calendar's wording: its labels, and the sentences that a screen reader gets during a
 * drag. Days come in as YYYY-MM-DD text, and `dayLabel` turns them into US English dates for
 * labels and drag sentences alike.
 */
import { addDays } from '../../../shared/dates/day-text'
import { TASKS_COPY } from '../../common/tasks-copy'
import { NO_DATE } from '../day-controls'
import { ROW_COPY } from '../row-copy'

/**
 * Date.parse reads a bare day as midnight UTC, so the format uses UTC too. In a zone west of it,
 * 2026-03-08 would come out as March 7.
 */
const DAY_LABEL = new Intl.DateTimeFormat('en-US', { dateStyle: 'full', timeZone: 'UTC' })
const WEEK_TITLE = new Intl.DateTimeFormat('en-US', { dateStyle: 'medium', timeZone: 'UTC' })

export const CALENDAR_COPY = {
  range: 'Calendar range',
  noDate: NO_DATE,
  noDateTitle: 'Tasks without a due date',
  noDateEmpty: 'Every task here has a due date.',
  chooseList: 'Choose a list',
  repeatTitle: 'A coming repeat of this task',
}

export const STEP_LABELS = {
  week: { move: 'Choose the week', back: 'Previous week', forward: 'Next week' },
  month: { move: 'Choose the month', back: 'Previous month', forward: 'Next month' },
}

export const RANGE_OPTIONS = [
  { value: 'week', label: 'Week' },
  { value: 'month', label: 'Month' },
] as const

export const CALENDAR_DRAG_COPY = {
  cannotMove: TASKS_COPY.saveRefused,
  instructions:
    'Press Space to pick up the task. The arrow keys choose a day. Press Space or Enter to drop it, or Escape to cancel.',
}

export const dayLabel = (day: string) => DAY_LABEL.format(Date.parse(day))
/**
 * Six days after the Monday is the Sunday: 2026-12-28 gives a range that ends on 2027-01-03.
 */
export const weekTitle = (monday: string) => WEEK_TITLE.formatRange(Date.parse(monday), Date.parse(addDays(monday, 6)))
export const addTaskOn = (day: string) => `${TASKS_COPY.addTask} on ${dayLabel(day)}`
export const repeatLabel = (title: string) => `${title}, repeat`

/**
 * A title of spaces alone counts as untitled.
 */
export const spokenTitle = (title: string) => title.trim() || ROW_COPY.untitled
export const calendarPickedUp = (title: string, home: string) => `Picked up ${title}, due ${dayLabel(home)}.`
export const calendarCancelled = (title: string, home: string) => `${title} stays on ${dayLabel(home)}.`

/**
 * Undefined says nothing: until the drag leaves its day, the pick-up sentence has already named
 * it.
 */
export function calendarOverAnnouncement(home: string, day: string | null, leftHome: boolean): string | undefined {
  if (day === null) return 'Not over a day.'
  if (day !== home) return `Over ${dayLabel(day)}.`
  return leftHome ? `Back on ${dayLabel(home)}.` : undefined
}

export function calendarDropAnnouncement(title: string, home: string, day: string | null): string {
  // A miss moves nothing, so the sentence also names the day that the task keeps.
  if (day === null) return `Not dropped on a day. ${calendarCancelled(title, home)}`
  return day === home ? calendarCancelled(title, home) : `Moved ${title} to ${dayLabel(day)}.`
}
