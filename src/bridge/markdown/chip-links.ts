import { isLowerCaseUuid, isUuid } from '../is-uuid'
import { escapeLinkText, textAfter } from './link-text'

export const DATE_CHIP_SCHEME = 'date:'
export const REMINDER_CHIP_SCHEME = 'remind:'
const REMINDER_TIME_SEPARATOR = '?at='
const REMINDER_ANCHOR_PREFIX = '#reminder-'

const DAY = /^\d{4}-\d\d-\d\d$/
const TIME_OF_DAY = /^T(?:[01]\d|2[0-3]):[0-5]\d:[0-5]\dZ$/

/** A day is "2026-10-09", a moment "2026-10-09T07:00:00Z". */
export type DateTarget =
  { readonly kind: 'day'; readonly day: string } | { readonly kind: 'moment'; readonly at: string }
export type ReminderTarget = { readonly chipId: string; readonly at: string }
export type ChipReading =
  DateTarget | { readonly kind: 'reminder'; readonly at: string } | { readonly kind: 'unparsed' }

/** `[@<label>](<href>)`, with the href of `dateChipTarget` or `reminderChipTarget`. */
export function chipMarkdown(label: string, href: string): string {
  return `[@${escapeLinkText(label)}](${href})`
}

export function dateChipTarget(value: { readonly day: string } | { readonly at: string }): string {
  if ('day' in value) {
    if (!isCalendarDay(value.day)) throw new RangeError('dateChipTarget: not a calendar day (YYYY-MM-DD)')
    return DATE_CHIP_SCHEME + value.day
  }
  if (!isMoment(value.at)) throw new RangeError('dateChipTarget: not a moment (YYYY-MM-DDTHH:MM:SSZ)')
  return DATE_CHIP_SCHEME + value.at
}

export function parseDateChipTarget(href: unknown): DateTarget | null {
  const value = textAfter(DATE_CHIP_SCHEME, href) ?? ''
  if (isCalendarDay(value)) return { kind: 'day', day: value }
  return isMoment(value) ? { kind: 'moment', at: value } : null
}

export function reminderChipTarget({ chipId, at }: ReminderTarget): string {
  if (!isLowerCaseUuid(chipId)) throw new RangeError('reminderChipTarget: chipId is not a lowercase uuid')
  if (!isMoment(at)) throw new RangeError('reminderChipTarget: at is not a moment (YYYY-MM-DDTHH:MM:SSZ)')
  return REMINDER_CHIP_SCHEME + chipId + REMINDER_TIME_SEPARATOR + at
}

export function parseReminderChipTarget(href: unknown): ReminderTarget | null {
  const [chipId, at = '', ...more] = textAfter(REMINDER_CHIP_SCHEME, href)?.split(REMINDER_TIME_SEPARATOR) ?? []
  return isLowerCaseUuid(chipId) && isMoment(at) && more.length === 0 ? { chipId, at } : null
}

/** From the hash of an address that opens a document at a reminder. */
export function reminderChipIdFromAnchorHash(hash: unknown): string | null {
  const chipId = textAfter(REMINDER_ANCHOR_PREFIX, hash)
  return isUuid(chipId) ? chipId.toLowerCase() : null
}

function dateChipTargetOrUnparsed(href: unknown): ChipReading {
  return parseDateChipTarget(href) ?? { kind: 'unparsed' }
}

function reminderChipTargetOrUnparsed(href: unknown): ChipReading {
  const reminder = parseReminderChipTarget(href)
  return reminder ? { kind: 'reminder', at: reminder.at } : { kind: 'unparsed' }
}

/** What a link shows as a chip, or null if it is no chip. A malformed chip is still one, so that no link syntax shows. */
export function chipReadingOf(href: string): ChipReading | null {
  const scheme = href.slice(0, href.indexOf(':') + 1).toLowerCase()
  if (scheme === DATE_CHIP_SCHEME) return dateChipTargetOrUnparsed(href)
  return scheme === REMINDER_CHIP_SCHEME ? reminderChipTargetOrUnparsed(href) : null
}

function isCalendarDay(text: string): boolean {
  // `Date` carries 30 February over into March, so the day must read back the same.
  return DAY.test(text) && new Date(text).toJSON()?.startsWith(text) === true
}

function isMoment(text: string): boolean {
  return isCalendarDay(text.slice(0, 10)) && TIME_OF_DAY.test(text.slice(10))
}
