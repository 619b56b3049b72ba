/*
 * Turns a task's due day and title into what the list shows: a bucket, a due text, and a fallback
 * for a blank title. Days are strings that begin with the year, and today is passed in by the
 * caller.
 */
import { inboxCalendarDay } from '../../../bridge/inbox/inbox-calendar-day'
import { addDays, MONTH_ABBREVIATIONS, WEEKDAY_ABBREVIATIONS } from '../../shared/dates/day-text'
import { INBOX_TASK_COPY } from '../inbox-copy'

export const TASK_BUCKETS = ['overdue', 'today', 'week', 'later', 'undated'] as const
export type TaskBucket = (typeof TASK_BUCKETS)[number]

export const TASK_BUCKET_LABELS: Readonly<Record<TaskBucket, string>> = {
  overdue: 'Overdue',
  today: 'Due today',
  week: 'Next 7 days',
  later: 'Later',
  undated: 'No due date',
}

export function taskBucketOf(dueDay: string | null, today: string): TaskBucket {
  if (dueDay === null) return 'undated'
  if (dueDay < today) return 'overdue'
  if (dueDay === today) return 'today'
  // The seventh day still counts: with today at 2025-03-05, 2025-03-12 is `week` and 2025-03-13 is
  // `later`.
  return dueDay <= addDays(today, 7) ? 'week' : 'later'
}

export const taskTitle = ({ title }: { readonly title: string }) => title.trim() || INBOX_TASK_COPY.untitled

/** "Today", "Tomorrow", "Wed 5 Mar", and with its year when that is another one. */
export function formatTaskDue(dueDay: string | null, today: string): string | null {
  const day = inboxCalendarDay(dueDay)
  if (day === null) return null
  if (day === today) return INBOX_TASK_COPY.today
  if (day === addDays(today, 1)) return INBOX_TASK_COPY.tomorrow
  // A date without a time is parsed as midnight UTC, so local getters could give the day before.
  const date = new Date(day)
  const text = `${WEEKDAY_ABBREVIATIONS[date.getUTCDay()]} ${date.getUTCDate()} ${MONTH_ABBREVIATIONS[date.getUTCMonth()]}`
  return day.slice(0, 4) === today.slice(0, 4) ? text : `${text} ${day.slice(0, 4)}`
}
