/*
 * Holds the words of the workload page and the small functions that put hours, dates and names
 * into them. Loads come in milliseconds and capacities in hours, so the two go through hoursText
 * and capacityText before they meet in one text. The longer texts are built from the shorter ones,
 * which keeps a figure written the same way in the rail, the cells and the labels. Everything here
 * is pure: the callers hold the state and pass in finished values.
 */
import { HOUR_MS, MINUTE_MS } from '../../../bridge/time/time-units'
import { shortUtcDay } from '../../../renderer/shared/dates/utc-day'
import { dayMonthLabel } from '../../../renderer/shared/tasks/days'
import { formatDuration } from '../../../renderer/shared/tasks/durations'
import { roundCents } from '../../kit/rounding'

export const WORKLOAD_REDESIGN_COPY = {
  today: 'Today',
  earlier: 'Earlier weeks',
  later: 'Later weeks',
  layoutGroup: 'Layout',
  grid: 'Workload by person and week',
  assignee: 'Person',
  thisWeek: 'This week',
  unassigned: 'Unassigned',
  nothingDue: 'Nothing due in these weeks',
  noEstimate: 'No estimate',
  cantMove: 'You can view this task but not move it.',
  notOverACell: 'Not over a week',
  dragInstructions:
    'Press Space to pick up the task. Left and Right choose a week, Up and Down a person. Press Space or Enter to drop it, or Escape to cancel.',

  noDateTitle: 'Tasks without a date',
  noDateEmpty: 'Every task has a date.',
  dueThisWeek: 'This week',
  dueSaving: 'Saving the date…',

  capacitySaving: 'Saving the hours…',
  capacitySaveFailed: 'Couldn’t save the weekly hours.',
  capacityMaybeSaved: 'We couldn’t reach Vemra, so the weekly hours may or may not have been saved.',

  addTask: 'Add task',
  pickList: 'Add a task to',
  addTaskViewOnly: 'You can view these Lists but not add tasks.',
}

/**
 * The type below is derived from these values, so a layout added here widens WorkloadLayout too.
 * That needs the "as const": without it each value would be a plain string.
 */
export const LAYOUT_OPTIONS = [
  { value: 'grid', label: 'Weeks' },
  { value: 'people', label: 'People' },
] as const
export type WorkloadLayout = (typeof LAYOUT_OPTIONS)[number]['value']

export const TIMELINE_TASK_CARD_COPY = {
  status: 'Status',
  assignee: 'Assignee',
  dates: 'Dates',
  estimate: 'Estimate',
  priority: 'Priority',
  list: 'List',
  close: 'Close',
  openTask: 'Open task',
  noDates: 'No dates',
  noStart: 'No start',
  noDue: 'No due date',
}

export const TIMELINE_TASK_EDIT_COPY = { saved: 'Task changed', undo: 'Undo' }

/** What a screen reader says during a drag. */
export const WORKLOAD_DRAG_SAYS = {
  pickedUp: (title: string) => `Picked up ${title}.`,
  over: (title: string, where: string) => `${title}: ${where}.`,
  moved: (title: string, where: string) => `Moved ${title} to ${where}.`,
  stayed: (title: string) => `${title} stays where it was.`,
  cancelled: (title: string) => `Cancelled. ${title} is back.`,
}

/** "6h", "1h 30m". */
export function hoursText(durationMs: number): string {
  // Rounding to whole minutes comes first, so that the test for zero sees the value that would be
  // written: 20 seconds round to 0 and read "0h". It also takes away the noise of fractional hours
  // before formatDuration gets the number.
  const rounded = Math.round(durationMs / MINUTE_MS) * MINUTE_MS
  return rounded === 0 ? '0h' : formatDuration(rounded)
}

/** Weekly hours may have a fraction, and those of several weeks the noise of adding it up. */
const withTwoDecimals = (hours: number) => roundCents(hours).toString()
export const capacityText = (hours: number) => `${withTwoDecimals(hours)}h`

const ofHours = (loadMs: number, hours: number) => `${hoursText(loadMs)} / ${capacityText(hours)}`
export const railLoadText = ofHours
export const cellLoadText = ofHours

export const peopleHeaderText = (rangeText: string) => `Work due ${rangeText}`
/**
 * The total and the weekly hours are both given by the caller, and nothing is multiplied here:
 * 91.2, 3 and 30.4 read "of 91.2h in 3 weeks, at 30.4h a week".
 */
export const peopleCapacityText = (totalHours: number, weeks: number, weeklyHours: number) =>
  `of ${capacityText(totalHours)} in ${weeks} weeks, at ${capacityText(weeklyHours)} a week`
export const busiestWeekText = (weekLabel: string, loadMs: number, weeklyHours: number) =>
  `Busiest: ${weekLabel}, ${ofHours(loadMs, weeklyHours)}`

/** Percent of its hours that a load fills. Any load fills hours of 0. */
export function meterPercent(loadMs: number, capacityHours: number): number {
  // Hours of 0 are settled here because the division below would give Infinity, or NaN for a load
  // of 0.
  if (capacityHours <= 0) return loadMs > 0 ? 100 : 0
  // The cap keeps an overfull week inside its meter: 5 hours of 10 give 50, while 15 of 10 would
  // give 150 and give 100. That a week is over can't be told from this number.
  return Math.min(100, (loadMs / (capacityHours * HOUR_MS)) * 100)
}

export const capacityMenuTitle = (name: string) => `Weekly hours of ${name}`
export const capacityChoiceText = (hours: number) => `${withTwoDecimals(hours)} hours a week`
/**
 * With a load text of "12h / 30h", the name Ada and 30 hours this reads "12h / 30h. Weekly hours
 * of Ada: 30. Change".
 */
export const capacityButtonLabel = (name: string, weeklyHours: number, loadText: string) =>
  `${loadText}. ${capacityMenuTitle(name)}: ${withTwoDecimals(weeklyHours)}. Change`

export const noDateMoreText = (count: number) => `And ${count} more`
export const dueThisWeekLabel = (title: string) => `Due this week: ${title}`
export const dueToastText = (day: string) => `Due ${dayMonthLabel(day)}`
export const moveToastText = (person: string, dueDay: string) => `Moved to ${person}, due ${dayMonthLabel(dueDay)}`
export const statusToastMessage = (label: string) => `Status changed to ${label}`
export const assigneeToastMessage = (label: string | null) => (label === null ? 'Unassigned' : `Assigned to ${label}`)

const DATE_RANGE_SEPARATOR = '→'

/**
 * Two missing dates give one phrase, not two joined by an arrow. With one missing, its side says
 * so: a due date alone reads "No start → " and then the day.
 */
export function taskCardDatesText(start: string | null, due: string | null): string {
  const { noDates, noStart, noDue } = TIMELINE_TASK_CARD_COPY
  if (!start && !due) return noDates
  const day = (iso: string | null, none: string) => (iso && shortUtcDay(iso)) ?? none
  return `${day(start, noStart)} ${DATE_RANGE_SEPARATOR} ${day(due, noDue)}`
}
export const datesToastMessage = (start: string | null, due: string | null) => `Dates: ${taskCardDatesText(start, due)}`

type NamedBar = {
  readonly title: string
  readonly estimateMs: number | null
  readonly done: boolean
  /** The due day of a late task. */
  readonly lateDue: string | null
}

/** What a screen reader calls a task's bar. */
export function barName({ title, estimateMs, done, lateDue }: NamedBar): string {
  // Rounds to tenths of an hour: 180,000 ms are 0.05 hours, which times 10 is 0.5, rounds to 1 and
  // gives 0.1. The singular below is chosen after the rounding, so 3,500,000 ms also read "1
  // hour". Null means no estimate, whereas an estimate of 0 reads "0 hours".
  const hours = estimateMs === null ? null : Math.round((estimateMs / HOUR_MS) * 10) / 10
  const estimate = hours === null ? 'no estimate' : `${hours} ${hours === 1 ? 'hour' : 'hours'}`
  // The filter drops the parts that are false or null, so a task that is neither done nor late
  // leaves no stray commas.
  return [title, estimate, done && 'done', lateDue && `late, due ${dayMonthLabel(lateDue)}`].filter(Boolean).join(', ')
}
