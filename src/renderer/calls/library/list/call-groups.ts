import type { CallListItem } from '../../../../bridge/calls/call-list'
import { daysBetween } from '../../../shared/dates/local-day'

export type CallGroup = {
  readonly key: string
  readonly label: string
  readonly items: readonly CallListItem[]
  /** Only when the whole group is known. */
  readonly count?: number
}

/** What grouping needs beyond the calls themselves. */
type PageFacts = {
  readonly monthCounts: Readonly<Record<string, number>>
  readonly hasNextPage: boolean
}

const CALL_RECENT_GROUP_LABELS = {
  today: 'Today',
  yesterday: 'Yesterday',
  'this-week': 'Earlier this week',
  'last-week': 'Last week',
}
const NO_DATE = 'No date'
const MONTH_FORMAT = new Intl.DateTimeFormat('en-US', { month: 'long', year: 'numeric', timeZone: 'UTC' })
type RecentKey = keyof typeof CALL_RECENT_GROUP_LABELS

/** Days and weeks for what is recent, months for what came before. */
export function groupCallsByDay(
  calls: readonly CallListItem[],
  today: Date,
  { monthCounts, hasNextPage }: PageFacts,
): readonly CallGroup[] {
  const lastMonday = new Date(today.getFullYear(), today.getMonth(), today.getDate() - daysSinceMonday(today) - 7)
  const groups = new Map<string, { label: string; items: CallListItem[]; count?: number }>()
  for (const call of calls) {
    const recent = recentKeyOf(call, today)
    const month = monthKeyOf(call)
    const key = recent ?? `month-${month}`
    const group = groups.get(key)
    if (group) {
      group.items.push(call)
      continue
    }
    const endsAt = monthEndMs(month)
    const isPast = endsAt !== null && endsAt <= lastMonday.getTime()
    const label = recent ? CALL_RECENT_GROUP_LABELS[recent] : monthLabel(month)
    groups.set(key, { label, items: [call], count: !recent && isPast ? monthCounts[month] : undefined })
  }
  const isWhole = (place: number) => place < groups.size - 1 || !hasNextPage
  return [...groups].map(([key, group], place) => ({
    key,
    ...group,
    count: key in CALL_RECENT_GROUP_LABELS && isWhole(place) ? group.items.length : group.count,
  }))
}

/** This week or the last one. */
export const isRecentCall = (call: CallListItem, today: Date) => recentKeyOf(call, today) !== null

/** "2026-03" as "March 2026". */
export function monthLabel(month: string): string {
  const firstDay = new Date(`${month}-01T00:00:00Z`)
  if (Number.isNaN(firstDay.getTime())) return NO_DATE
  return MONTH_FORMAT.format(firstDay)
}

/** The end of a month in UTC, as the server counts months. */
export function monthEndMs(monthKey: string): number | null {
  const [year, month] = monthKey.split('-').map(Number)
  if (year === undefined || month === undefined || !Number.isInteger(year) || !Number.isInteger(month)) return null
  return month >= 1 && month <= 12 ? Date.UTC(year, month) : null
}

function recentKeyOf({ startedAtISO }: CallListItem, today: Date): RecentKey | null {
  if (!startedAtISO) return null
  const daysAgo = daysBetween(new Date(startedAtISO), today)
  const daysThisWeek = daysSinceMonday(today)
  if (daysAgo <= 0) return 'today'
  if (daysAgo === 1) return 'yesterday'
  if (daysAgo <= daysThisWeek) return 'this-week'
  return daysAgo <= daysThisWeek + 7 ? 'last-week' : null
}

/** The UTC month, as the server counts. Sliced from the text: parsing ten thousand dates would take a frame. */
function monthKeyOf({ startedAtISO }: CallListItem): string {
  if (!startedAtISO) return ''
  return (startedAtISO.endsWith('Z') ? startedAtISO : new Date(startedAtISO).toISOString()).slice(0, 7)
}

const daysSinceMonday = (day: Date) => (day.getDay() + 6) % 7
