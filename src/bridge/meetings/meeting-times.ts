// What the tray, the cards and the agenda say about a meeting's time. `now` is in milliseconds.

import { counted } from '../counted'
import { MINUTE_MS } from '../time/time-units'
import type { UpcomingMeeting } from './upcoming-meeting'

type Times = Pick<UpcomingMeeting, 'startsAt' | 'endsAt'>

export function isInProgress({ startsAt, endsAt }: Times, now: number): boolean {
  return Date.parse(startsAt) <= now && now < Date.parse(endsAt)
}

/** A meeting without a length never ends. */
export function hasEnded({ startsAt, endsAt }: Times, now: number): boolean {
  return Date.parse(endsAt) > Date.parse(startsAt) && now >= Date.parse(endsAt)
}

/** To the nearest minute, and at least 1. */
export function minutesUntil(startsAt: string, now: number): number {
  return Math.max(1, Math.round((Date.parse(startsAt) - now) / MINUTE_MS))
}

/** Null for a meeting that doesn't start within the hour. */
export function startsWhenShort(startsAt: string, now: number): string | null {
  if (Date.parse(startsAt) <= now) return startedWords(startsAt, now, (minutes) => `${minutes} min`)
  const minutes = minutesUntil(startsAt, now)
  return minutes < 60 ? `in ${minutes} min` : null
}

export function startsWhen(startsAt: string, now: number): string {
  const spelled = (minutes: number) => counted(minutes, 'minute')
  if (Date.parse(startsAt) <= now) return startedWords(startsAt, now, spelled)
  return `Starts in ${spelled(minutesUntil(startsAt, now))}`
}

/** Like `startsWhenShort`, and in hours beyond that. */
export function startsIn(startsAt: string, now: number): string {
  return startsWhenShort(startsAt, now) ?? `in ${hoursAndMinutes(minutesUntil(startsAt, now))}`
}

/** Null for a meeting without a length. */
export function meetingLength(startsAt: string, endsAt: string): string | null {
  const minutes = Math.round((Date.parse(endsAt) - Date.parse(startsAt)) / MINUTE_MS)
  return minutes > 0 ? hoursAndMinutes(minutes) : null
}

function hoursAndMinutes(minutes: number): string {
  const [hours, rest] = [Math.floor(minutes / 60), minutes % 60]
  if (hours === 0) return `${rest} min`
  return rest === 0 ? `${hours} h` : `${hours} h ${rest} min`
}

/** Whole minutes, rounded down. */
export function minutesSince(startsAt: string, now: number): number {
  return Math.floor((now - Date.parse(startsAt)) / MINUTE_MS)
}

function startedWords(startsAt: string, now: number, spell: (minutes: number) => string): string {
  const minutes = minutesSince(startsAt, now)
  return minutes < 1 ? 'Starting now' : `Started ${spell(minutes)} ago`
}

/** Local midnight. Counted in days, because a day on which the clocks change doesn't have 24 hours. */
export const endOfToday = (date: Date) => new Date(date.getFullYear(), date.getMonth(), date.getDate() + 1)
export const endOfTomorrow = (date: Date) => endOfToday(endOfToday(date))
