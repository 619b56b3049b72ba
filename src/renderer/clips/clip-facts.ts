/*
 * Puts a clip's facts into one line of text: its length, its day and time, and its source if it
 * has one. The caller passes `today`, so the words follow the caller's date.
 */
import type { Clip } from '../../bridge/clips/clip'
import { clipLength } from '../../bridge/clips/clip-length'
import { MONTH_ABBREVIATIONS } from '../shared/dates/day-text'
import { daysBetween } from '../shared/dates/local-day'
import { CLIPS_COPY } from './clips-copy'

const TIME = new Intl.DateTimeFormat('en-US', { hour: 'numeric', minute: '2-digit' })

/** "Today", "Yesterday", "Mar 5" or "Dec 30, 2023", by the local calendar. */
export function clipDay(createdAt: string, today: Date): string {
  const made = new Date(createdAt)
  const daysAgo = daysBetween(made, today)
  if (daysAgo === 0) return CLIPS_COPY.today
  if (daysAgo === 1) return CLIPS_COPY.yesterday
  const day = `${MONTH_ABBREVIATIONS[made.getMonth()]} ${made.getDate()}`
  // Seen on Jan 5, 2024, a clip of Dec 30, 2023 gets its year. One of Jan 2 doesn't.
  return made.getFullYear() === today.getFullYear() ? day : `${day}, ${made.getFullYear()}`
}

/** "0:42 · Today 2:07 PM · Whole screen". */
export function metaOf({ durationMs, createdAt, source }: Clip, today: Date): string {
  const facts = [clipLength({ durationMs }), `${clipDay(createdAt, today)} ${TIME.format(new Date(createdAt))}`]
  // An empty name also falls back to the label of the source's kind.
  if (source) facts.push(source.name || CLIPS_COPY.sources[source.kind])
  return facts.join(' · ')
}
