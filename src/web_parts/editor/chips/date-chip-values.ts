/*
 * Converts between the attributes of date and reminder chips and the targets of their links.
 * Reading goes through the link parsers, so attributes face the same checks as a stored link.
 * Writing builds the content of a new chip, with a label in the given time zone.
 */
import type { JSONContent } from '@tiptap/core'
import type { Attrs } from '@tiptap/pm/model'
import {
  DATE_CHIP_SCHEME,
  type DateTarget,
  parseDateChipTarget,
  parseReminderChipTarget,
  REMINDER_CHIP_SCHEME,
  type ReminderTarget,
} from '../../../bridge/markdown/chip-links'
import { randomUuidV4 } from '../../runtime/random-uuid-v4'
import { chipMomentText, labelOf } from '../dates/chip-times'

export const DATE_CHIP_NODE_NAME = 'dateChip'
export const REMINDER_CHIP_NODE_NAME = 'reminderChip'

/** Reads a date chip's `value`, which is `{ day }` or `{ at }`. */
export function dateChipValueOf(value: unknown): DateTarget | null {
  // `Object` turns null and undefined into an empty object, which can be destructured.
  const { day, at } = Object(value)
  const [kind, text] = typeof day === 'string' ? ['day', day] : ['moment', at]
  const target = typeof text === 'string' ? parseDateChipTarget(DATE_CHIP_SCHEME + text) : null
  // The kind must fit the field: `{ at: '2026-10-09' }` parses as a day and so gives null.
  return target?.kind === kind ? target : null
}

export function dateChipAttrValue(when: DateTarget) {
  return when.kind === 'day' ? { day: when.day } : { at: when.at }
}

/** Null for a malformed reminder. */
export function reminderChipOf({ chipId, at }: Attrs): ReminderTarget | null {
  return parseReminderChipTarget(`${REMINDER_CHIP_SCHEME}${chipId}?at=${at}`)
}

export function dateChipContent(when: DateTarget, timeZone: string): JSONContent {
  return { type: DATE_CHIP_NODE_NAME, attrs: { value: dateChipAttrValue(when), label: labelOf(when, timeZone) } }
}

/** A new reminder, with an id of its own. */
export function reminderChipContent(at: string, timeZone: string): JSONContent {
  // Each call draws a new id, so calling it again for the same moment makes a second reminder.
  return { type: REMINDER_CHIP_NODE_NAME, attrs: { chipId: randomUuidV4(), at, label: chipMomentText(at, timeZone) } }
}
