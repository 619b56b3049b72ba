/*
 * Puts a repeat rule into one English phrase: `freq` picks the unit, `interval` its number, and a
 * day follows only where it fits the frequency.
 */
import type { RepeatRule } from './task-detail'

/** By a rule's `weekday`. */
export const WEEKDAY_NAMES = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday']

const UNITS = { daily: 'day', weekly: 'week', monthly: 'month' }

/** "Every week on Monday", "Every 3 months on day 15". */
export function ruleText({ freq, interval, weekday, monthday }: RepeatRule): string {
  const every = interval === 1 ? `Every ${unitOf(freq, 1)}` : `Every ${interval} ${unitOf(freq, interval)}`
  // Compared with undefined because 0 is Sunday, which a plain truth test would drop.
  if (freq === 'weekly' && weekday !== undefined) return `${every} on ${WEEKDAY_NAMES[weekday] ?? ''}`
  return freq === 'monthly' && monthday !== undefined ? `${every} on day ${monthday}` : every
}

export function unitOf(freq: RepeatRule['freq'], count: number): string {
  return count === 1 ? UNITS[freq] : `${UNITS[freq]}s`
}
