/*
 * Pins how scheduled triggers are read, shown and stored. The table of stored rules carries each
 * one through the whole loop: stored params are judged readable, turned into the draft of text
 * fields, turned back into params, and the draft is checked for anything that holds it back. The
 * other tests cover the parsers for days and phrases, the clean-up when a choice changes, and the
 * wording of the reasons shown for unfinished drafts.
 */
import { expect, test } from 'vitest'
import { triggerParamsBlockReason } from './block-reasons'
import {
  isCalendarDay,
  readScheduledRepeat,
  scheduledRuleUnreadableReason,
  scheduledTriggerDraftParams,
  triggerPayloadParams,
} from './scheduled-triggers'

/**
 * Must have the shape of a UUID, since that is how ids are told from names. A plain word here
 * would be stored as a field's name.
 */
const FIELD = '0b7a1c52-7d0e-4a53-9f3e-1c2d3e4f5a6b'

// 2023-02-29 has the right shape but no such day exists, while 2024-2-09 already fails on its
// one-digit month.
test.each([
  ['2024-02-29', true],
  ['2023-02-29', false],
  ['2024-13-01', false],
  ['2024-02-00', false],
  ['2024-2-09', false],
])('%s is a calendar day: %s', (text, isDay) => {
  expect(isCalendarDay(text)).toBe(isDay)
})

// A week without a named day means Monday, which is 1 because the count starts at Sunday with 0.
// Day 29 is refused although some months have it.
test.each([
  ['  EVERY   week ', { cadence: 'weekly', weekday: 1 }],
  ['Every week on Sunday', { cadence: 'weekly', weekday: 0 }],
  ['Every week on Someday', null],
  ['Every month on 28', { cadence: 'monthly', monthday: 28 }],
  ['Every month on 29', null],
  ['daily', { cadence: 'daily' }],
  ['now and then', null],
  [7, null],
])('the phrase %o', (phrase, repeat) => {
  expect(readScheduledRepeat(phrase)).toEqual(repeat)
})

// What a stored schedule shows in the builder, and what is stored when it is saved again.
test.each<{ key: string; stored: object; draft: Record<string, string>; saved: object }>([
  {
    key: 'every',
    stored: { repeat: 'Every week on Friday', at: '4:05 pm', starts: '2025-02-30' },
    draft: { cadence: 'weekly', weekday: '5', monthday: '', at: '16:05', starts: '' },
    saved: { cadence: 'weekly', weekday: 5, hour: 16, minute: 5 },
  },
  {
    key: 'every',
    stored: { cadence: 'monthly', monthday: 15, hour: 0, minute: 30, startsOn: '2026-03-01' },
    draft: { cadence: 'monthly', weekday: '', monthday: '15', at: '00:30', starts: '2026-03-01' },
    saved: { cadence: 'monthly', monthday: 15, hour: 0, minute: 30, startsOn: '2026-03-01' },
  },
  {
    key: 'date_is_before_after',
    stored: { amount: ' 3 ', relation: 'after', dateField: 'due_date' },
    draft: { amount: '3', relation: 'after', dateField: 'due_date' },
    saved: { n: 3, unit: 'day', direction: 'after', anchor: 'due_date' },
  },
  {
    key: 'date_is_before_after',
    stored: { n: 1, unit: 'day', direction: 'before', anchor: 'custom_field', fieldId: FIELD },
    draft: { amount: '1', relation: 'before', dateField: 'custom_field', fieldId: FIELD },
    saved: { n: 1, unit: 'day', direction: 'before', anchor: 'custom_field', fieldId: FIELD },
  },
  {
    key: 'date_custom_field_arrives',
    stored: { fieldId: FIELD, field: 'Opening' },
    draft: { field: FIELD, fieldName: 'Opening' },
    saved: { fieldId: FIELD, field: 'Opening' },
  },
  {
    key: 'date_custom_field_arrives',
    stored: { fieldId: 'Select', field: 'Opening' },
    draft: { field: 'Opening', fieldName: '' },
    saved: { field: 'Opening' },
  },
])('$key with $stored', ({ key, stored, draft, saved }) => {
  expect(scheduledRuleUnreadableReason(key, { ...stored })).toBeNull()
  expect(scheduledTriggerDraftParams(key, { ...stored })).toEqual(draft)
  // Starts from the expected draft, which the line above has just shown to equal the real one, so
  // the two lines together prove the round trip.
  expect(triggerPayloadParams(key, draft)).toEqual(saved)
  expect(triggerParamsBlockReason(key, draft)).toBeNull()
})

test('changing the cadence or the anchor leaves nothing of the old one behind', () => {
  // The weekday '2' is left from a weekly choice and must not be stored with a monthly one. `note`
  // belongs to no schedule form, so it has to survive.
  const monthly = { cadence: 'monthly', weekday: '2', monthday: '15', at: '09:30', starts: '', note: 'kept' }
  expect(triggerPayloadParams('every', monthly)).toEqual({
    ...{ cadence: 'monthly', monthday: 15, hour: 9, minute: 30 },
    note: 'kept',
  })
  const anchored = { amount: '1', relation: 'before', dateField: 'due_date', fieldId: FIELD }
  expect(triggerPayloadParams('date_is_before_after', anchored)).not.toHaveProperty('fieldId')
})

test('a stored schedule without a time is shown without one', () => {
  // Without an hour the structured form doesn't parse, and there is no phrase to fall back on, so
  // the draft is put together from the parts that can be read.
  const draft = scheduledTriggerDraftParams('every', { cadence: 'weekly', weekday: 2 })
  expect(draft).toEqual({ cadence: 'weekly', weekday: '2', monthday: '', at: '', starts: '' })
  expect(triggerParamsBlockReason('every', draft)).toBe('Choose a time of day for this schedule')
})

// The '3.5' row stops at the amount, while the row with a good amount but no date field gets the
// general reason.
test.each([
  ['every', { at: '09:00' }, 'Choose how often this repeats'],
  ['every', { cadence: 'weekly', at: '09:00' }, 'Choose the day of the week this repeats on'],
  ['every', { cadence: 'monthly', monthday: '29', at: '09:00' }, 'Choose the day of the month this repeats on'],
  ['every', { cadence: 'daily', at: '09:00', starts: '2026-02-30' }, 'Choose a start date that exists'],
  ['date_custom_field_arrives', { field: ' ' }, 'Choose the date field this watches'],
  ['date_is_before_after', { amount: '3.5' }, 'Enter the offset as a whole number of days'],
  ['date_is_before_after', { amount: '3', relation: 'before' }, 'Finish the schedule of this trigger'],
  ['priority_changed', { from: 'medium', to: 'medium' }, 'Choose two different priorities'],
  ['status_changed', { from: 'any', to: 'any' }, null],
])('%s with %o is held back by: %s', (key, draft, reason) => {
  expect(triggerParamsBlockReason(key, draft)).toBe(reason)
})
