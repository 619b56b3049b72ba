/*
 * Checks the form that a draft's time takes on either side of midnight, within the week, after it,
 * and when unreadable.
 */
import { expect, test } from 'vitest'
import { emailWhen } from './email-row-text'

// The times carry no offset, so both sides are read as local time. 3 March is seven calendar days
// back, where the weekday gives way to the date.
test.each([
  ['2026-03-10T00:05:00', '00:05'],
  ['2026-03-09T23:50:00', 'Yesterday'],
  ['2026-03-04T08:00:00', 'Wed'],
  ['2026-03-03T23:59:00', '3 Mar'],
  ['soon', null],
])('ten minutes after midnight on 10 March, a draft of %s shows %s', (createdAt, text) => {
  expect(emailWhen(createdAt, Date.parse('2026-03-10T00:10:00'))).toBe(text)
})
