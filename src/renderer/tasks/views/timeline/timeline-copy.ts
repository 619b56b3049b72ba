/*
 * Holds the timeline's texts, grouped by the part of the screen that shows them, and builds those
 * that depend on data. Texts shared with the rest of the tasks screen are taken from the common
 * copy, so a change there reaches the timeline too. The functions at the end turn versions and
 * date changes into labels, and they fall back to a plainer text where a name or a single date is
 * missing.
 */
import type { TimelineVersion } from '../../../../bridge/tasks/saved-views'
import { dateRange } from '../../../shared/tasks/date-range'
import { TASKS_COPY } from '../../common/tasks-copy'
import { NO_DATE, noDateShowingFirst } from '../day-controls'
import type { TaskDates } from './rows/task-dates'

/**
 * The short form, with neither year nor time, for labelling a version that has no name.
 */
const VERSION_DAY = new Intl.DateTimeFormat('en-US', { month: 'short', day: 'numeric' })
/**
 * `h23` counts hours from 0 to 23, so midnight reads 00:00 and not 24:00. Without a time zone
 * given, both formats use that of the person's computer.
 */
const VERSION_TIME = new Intl.DateTimeFormat('en-US', { dateStyle: 'medium', timeStyle: 'short', hourCycle: 'h23' })

export const TIMELINE_COPY = {
  move: 'Move through time',
  back: 'Earlier',
  forward: 'Later',
  zoom: 'Zoom',
  missedDrop: 'Drop the task on a day to schedule it.',
  previewLocked: 'Go back to now to change dates.',
  zoomStatus: (label: string) => `Zoom: ${label}`,
  showingBars: (shown: number, total: number) => `Showing ${shown} of ${total} tasks in these days.`,
}

/**
 * The refusal under the colours uses the common text for a refused save, as does the one for
 * scheduling below.
 */
export const TIMELINE_MENU_COPY = {
  menuLabel: 'Task actions',
  delete: 'Delete',
  barColor: 'Bar color',
  colorOff: TASKS_COPY.saveRefused,
}

export const MILESTONE_COPY = {
  addTo: (listName: string) => `Add milestone to ${listName}`,
  card: 'New milestone',
  name: 'Milestone name',
  day: 'Day',
  save: 'Add milestone',
  saving: 'Adding…',
  notAvailable: 'Adding milestones from the app needs a newer version of Vemra.',
}

export const NO_DATE_COPY = {
  title: NO_DATE,
  close: 'Close the tasks without a date',
  noList: 'Other tasks',
  none: 'Every task has a date.',
  cannotSchedule: TASKS_COPY.saveRefused,
  grip: (title: string) => `Drag ${title} onto the timeline`,
  scheduleToday: (day: string) => `Schedule for today, ${day}`,
  scheduleTodayFor: (title: string) => `Schedule ${title} for today`,
  showingFirst: noDateShowingFirst,
}

export const VERSIONS_COPY = {
  panel: 'Versions',
  close: 'Close versions',
  loading: 'Loading versions…',
  notAvailable: 'Timeline versions need a newer version of Vemra.',
  failed: 'Couldn’t load the versions.',
  tryAgain: TASKS_COPY.tryAgain,
  none: 'No versions yet. They appear as dates change.',
  current: 'Current',
  restoredFrom: (time: string) => `Restored from ${time}`,
  rename: 'Name this version',
  nameLabel: 'Version name',
  save: 'Save',
  nameRefused: 'You can view this timeline but not name its versions.',
  nameFailed: 'Couldn’t save the name. Try again.',
  restored: 'Version restored.',
  nothingRestored: 'The timeline already had these dates.',
  changedSince: 'The timeline changed meanwhile. Look again before you restore.',
  isCurrent: 'This is already the current version.',
  refused: 'You can view this timeline but not restore it.',
  restoreFailed: 'Couldn’t confirm the restore. Check the timeline before you try again.',
  previewing: (label: string) => `Previewing “${label}”`,
  restoring: 'Restoring…',
  restore: 'Restore',
  backToNow: 'Back to now',
}

/**
 * Text that can't be parsed as a date is returned unchanged, because formatting an invalid date
 * would throw.
 */
export function versionTime(at: string, format = VERSION_TIME): string {
  return Number.isNaN(Date.parse(at)) ? at : format.format(Date.parse(at))
}

/**
 * An empty name counts as none, which is why this is `||` and not `??`. An unnamed version of
 * `2026-03-07T10:00Z` reads "Version of Mar 7" in UTC.
 */
export const versionLabel = ({ name, at }: TimelineVersion) => name || `Version of ${versionTime(at, VERSION_DAY)}`

/**
 * A single change names its dates. A start on the 3rd and a due day on the 5th are given as that
 * range, and if one of the two is missing, the other stands for both ends. Three changes give
 * "Dates set for 3 tasks".
 */
export function datesSetMessage(after: readonly TaskDates[]): string {
  const only = after.length === 1 ? after[0] : undefined
  const first = only?.startDay ?? only?.dueDay
  return first ? `Dates set to ${dateRange(first, only?.dueDay ?? first)}` : `Dates set for ${after.length} tasks`
}
