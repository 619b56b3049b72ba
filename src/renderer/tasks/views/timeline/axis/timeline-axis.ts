import type { CSSProperties } from 'react'
import { clamp } from '../../../../../bridge/clamp'
import type { Task } from '../../../../../bridge/tasks/task'
import { addDays } from '../../../../shared/dates/day-text'
import { dayOfMonth, monthName, yearOf } from '../../../../shared/tasks/date-range'
import { dayMonthLabel, daysBetween, daysSinceMonday } from '../../../../shared/tasks/days'
import { WEEKDAYS } from '../../../common/tasks-copy'

/** The lanes show `days` days from `from`, each `ppd` pixels wide. */
export type TimelineAxis = { readonly from: string; readonly days: number; readonly ppd: number }

/** In percent of the lanes. A milestone's `left` is its centre. */
export type TimelineMark =
  | { readonly kind: 'milestone'; readonly left: number }
  | { readonly kind: 'bar'; readonly left: number; readonly width: number }

const WEEKS_MIN_PPD = 7

const percentOf = (count: number, axis: TimelineAxis) => (100 * count) / axis.days

/** The middle of a day's column in percent, or null for a day that is off the axis. */
export function dayMiddle(day: string, axis: TimelineAxis): number | null {
  const index = daysBetween(axis.from, day)
  return index < 0 || index >= axis.days ? null : percentOf(index + 0.5, axis)
}

/** The day at a pixel of the lanes, held between the first and the last. */
export function dayAt({ from, days, ppd }: TimelineAxis, laneX: number): string {
  return addDays(from, clamp(Math.floor(laneX / ppd), 0, days - 1))
}

export function timelineMark(
  { startDay, dueDay, milestone }: Pick<Task, 'startDay' | 'dueDay' | 'milestone'>,
  axis: TimelineAxis,
): TimelineMark | null {
  const last = dueDay ?? startDay
  if (last === null) return null
  if (milestone || startDay === null) {
    const left = dayMiddle(last, axis)
    return left === null ? null : { kind: 'milestone', left }
  }
  const edges = [daysBetween(axis.from, startDay), daysBetween(axis.from, last) + 1]
  const start = Math.max(0, Math.min(...edges))
  const end = Math.min(axis.days, Math.max(...edges))
  return end > start ? { kind: 'bar', left: percentOf(start, axis), width: percentOf(end - start, axis) } : null
}

/** `left` is in pixels. */
export function axisTicks({ from, days, ppd }: TimelineAxis) {
  return Array.from({ length: days }, (_, index) => addDays(from, index)).flatMap((day, index) => {
    const label = tickLabel(day, ppd, index === 0)
    return label === null ? [] : [{ day, left: index * ppd, label }]
  })
}

function tickLabel(day: string, ppd: number, isFirst: boolean): string | null {
  const startsMonth = day.endsWith('-01')
  if (ppd >= 100) return `${WEEKDAYS[daysSinceMonday(day)]} ${dayMonthLabel(day)}`
  if (ppd >= 30) return startsMonth || isFirst ? dayMonthLabel(day) : dayOfMonth(day)
  if (ppd >= WEEKS_MIN_PPD) return daysSinceMonday(day) === 0 ? dayMonthLabel(day) : null
  const month = Number(day.slice(5, 7)) - 1
  if (!startsMonth || (ppd < 1.5 && month % 3 !== 0)) return null
  return month === 0 ? `${monthName(day)} ${yearOf(day)}` : monthName(day)
}

/** A lane's background: a line at every Monday, and shaded weekends. Nothing where weeks are too narrow. */
export function weekGrid({ from, ppd }: TimelineAxis, weekends: boolean): CSSProperties | undefined {
  if (ppd < WEEKS_MIN_PPD) return undefined
  const shade = weekends ? 'color-mix(in srgb, var(--primary) 3.5%, transparent)' : 'transparent'
  return {
    backgroundImage: `linear-gradient(to right, var(--divider) 1px, transparent 1px ${5 * ppd}px, ${shade} 0)`,
    backgroundSize: `${7 * ppd}px 100%`,
    backgroundPositionX: -daysSinceMonday(from) * ppd,
  }
}
