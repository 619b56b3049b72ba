import type { DateTarget } from '../../../bridge/markdown/chip-links'
import { localTimeZone } from '../../../bridge/time/local-time'
import { instantForWallClock, wallClockAt } from '../../../bridge/time/wall-clock'
import { formatYmd, MONTH_ABBREVIATIONS, MONTH_NAMES, parseYmd } from '../../../renderer/shared/dates/day-text'

/** When a reminder is due that was given a day alone. */
const DEFAULT_REMINDER_TIME = '09:00'
const TIME_VALUE = /^([01]\d|2[0-3]):([0-5]\d)/

/** A day and a time as the writer's clock shows them. `time` is "HH:MM", or empty for none. */
export type Picked = { readonly day: string; readonly time: string }

let knownZone: { readonly name: string; readonly offset: number } | undefined

/** Every chip asks, and asking the system is slow. So it is asked again only once the computer's offset has changed. */
export function writerTimeZone(): string {
  const offset = new Date().getTimezoneOffset()
  if (knownZone?.offset !== offset) knownZone = { name: localTimeZone(), offset }
  return knownZone.name
}

export const isChipYear = (year: number) => year >= 1000 && year <= 9999

/** "2026-10-09T07:00:00Z", or null for an instant that this form can't hold. */
export function chipMoment(instantMs: number): string | null {
  const date = new Date(instantMs)
  return isChipYear(date.getUTCFullYear()) ? `${date.toISOString().slice(0, 19)}Z` : null
}

export const todayIn = (nowMs: number, timeZone: string) => pickedWhenAt(nowMs, timeZone).day

export const stillToCome = (at: string | null, nowMs: number) => at !== null && Date.parse(at) > nowMs

export function pickedWhenFor(when: DateTarget, timeZone: string): Picked {
  return when.kind === 'day' ? { day: when.day, time: '' } : pickedWhenAt(Date.parse(when.at), timeZone)
}

/** The day alone when there is no time. */
export function pickedDate(picked: Picked, timeZone: string): DateTarget | null {
  if (picked.time === '') return { kind: 'day', day: picked.day }
  const at = momentOf(picked, timeZone)
  return at === null ? null : { kind: 'moment', at }
}

export function pickedReminderAt({ day, time }: Picked, timeZone: string): string | null {
  return momentOf({ day, time: time || DEFAULT_REMINDER_TIME }, timeZone)
}

/** "October 9, 2026" for a day, "Oct 10, 2026, 9:00 AM" for a moment. */
export function labelOf(when: DateTarget, timeZone: string): string {
  return when.kind === 'day' ? longDayLabel(when.day) : chipMomentText(when.at, timeZone)
}

export function longDayLabel(ymd: string): string {
  const parts = parseYmd(ymd)
  return parts ? `${MONTH_NAMES[parts.month - 1]} ${parts.day}, ${parts.year}` : ymd
}

export function chipMomentText(at: string, timeZone: string): string {
  const { year, month, day, hour, minute } = wallClockAt(Date.parse(at), timeZone)
  const time = `${hour % 12 || 12}:${twoDigits(minute)} ${hour < 12 ? 'AM' : 'PM'}`
  return `${MONTH_ABBREVIATIONS[month - 1]} ${day}, ${year}, ${time}`
}

function pickedWhenAt(instantMs: number, timeZone: string): Picked {
  const { year, month, day, hour, minute } = wallClockAt(instantMs, timeZone)
  return { day: formatYmd(year, month, day), time: `${twoDigits(hour)}:${twoDigits(minute)}` }
}

function momentOf({ day, time }: Picked, timeZone: string): string | null {
  const parts = parseYmd(day)
  const [, hour, minute] = TIME_VALUE.exec(time) ?? []
  if (!parts || !hour) return null
  return chipMoment(instantForWallClock({ ...parts, hour: Number(hour), minute: Number(minute) }, timeZone))
}

const twoDigits = (number: number) => String(number).padStart(2, '0')
