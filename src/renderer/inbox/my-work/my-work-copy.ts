/*
 * Holds the wording of the my work box: fixed labels in one object, and small functions for the
 * greeting, the date and the line below it. The functions take the hour, time or count from the
 * caller, and none reads the clock itself.
 */
import { counted } from '../../../bridge/counted'
import type { MyWorkGlanceKey, MyWorkView } from '../../../bridge/inbox/my-work'

type DayPart = 'morning' | 'afternoon' | 'evening'

/**
 * Always in English, whatever the system's language. No time zone is set, so the day is the local
 * one.
 */
const LONG_DATE = new Intl.DateTimeFormat('en-US', { weekday: 'long', month: 'long', day: 'numeric' })

export const MY_WORK_COPY = {
  tab: 'My work',
  newPill: 'New',
  newTask: 'New task',
  loading: 'Loading your work…',
  failed: "Couldn't load your work.",

  glanceLabel: 'At a glance',
  glance: {
    overdue: 'Overdue',
    dueToday: 'Due today',
    inProgress: 'In progress',
    highPriority: 'High priority',
    recentlyDone: 'Recently done',
  } satisfies Record<MyWorkGlanceKey, string>,
  noFigure: '–',

  viewSwitchLabel: 'My work views',
  views: {
    open: 'Open',
    today: 'Today',
    upcoming: 'Upcoming',
    overdue: 'Overdue',
    done: 'Done',
  } satisfies Record<MyWorkView, string>,
  groupByLabel: 'Group:',
  groupByValue: 'Due date',

  columnTask: 'Task',
  columnStatus: 'Status',
  columnAssignee: 'Assignee',
  columnDue: 'Due',
  overdueSrText: '(overdue)',

  panelLoading: 'Loading the task…',
  panelFailed: "Couldn't load this task.",
  panelGone: 'This task may have been deleted or moved.',
}

/**
 * Expects a local hour from 0 to 23. Evening is what remains, so it also covers the night: both 18
 * and 2 give evening.
 */
export function dayPartFor(hour: number): DayPart {
  if (hour >= 5 && hour < 12) return 'morning'
  return hour >= 12 && hour < 18 ? 'afternoon' : 'evening'
}

/** Null for somebody who is known only by an e-mail address. */
export function firstNameOf(name: string): string | null {
  // Trimming comes first, as a leading space would otherwise make the first part empty. "Noor
  // Haddad" gives "Noor"; a blank name gives null.
  const [first = ''] = name.trim().split(/\s/)
  return first === '' || first.includes('@') ? null : first
}

export const myWorkGreeting = (dayPart: DayPart, firstName: string | null) =>
  firstName === null ? `Good ${dayPart}` : `Good ${dayPart}, ${firstName}`

export const localLongDate = (now: number) => LONG_DATE.format(now)

/**
 * Zero is put in words, as "Nothing due in the next 7 days".
 */
export function myWorkSubtitle(date: string, nextSevenDays: number): string {
  const tasks = counted(nextSevenDays, 'task')
  return `${date} · ${nextSevenDays === 0 ? 'Nothing' : tasks} due in the next 7 days`
}
