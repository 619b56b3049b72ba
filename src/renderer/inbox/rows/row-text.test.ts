/*
 * Checks the wording of ages, project durations, due days and reasons for missing buttons, with
 * many cases right where one wording gives way to the next. The current time or day is passed in,
 * so the clock has no influence.
 */
import { expect, test } from 'vitest'
import { rowOf } from '../inbox-fixtures'
import { formatTaskDue } from '../tasks/task-text'
import { inboxNotHere, shortAge, sinceWords } from './row-text'

// The first time lies five minutes ahead and still reads as now. 00:30 at +02:00 on 5 March is
// 22:30 UTC on 4 March.
test.each([
  ['2026-03-20T12:05:00Z', 'now'],
  ['2026-03-20T11:00:01Z', '59m'],
  ['2026-03-20T11:00:00Z', '1h'],
  ['2026-03-13T12:00:01Z', '6d'],
  ['2026-03-05T00:30:00+02:00', 'Mar 4'],
  ['2025-12-31T12:00:00Z', 'Dec 31, 2025'],
  ['soon', null],
])('the age of %s is %s', (createdAt, age) => {
  expect(shortAge(createdAt, Date.parse('2026-03-20T12:00:00Z'))).toBe(age)
})

// 364 days give floor(364 / 30) = 12 months; one more day gives a year.
test.each([
  ['2026-12-31', '0d'],
  ['2026-12-02', '4w'],
  ['2026-12-01', '1mo'],
  ['2026-01-01', '12mo'],
  ['2025-12-31', '1y'],
  ['2027-01-01', null],
])('a project since %s has run %s', (since, text) => {
  expect(sinceWords(since, '2026-12-31')).toBe(text)
})

test.each([
  ['2026-12-31', 'Today'],
  ['2027-01-01', 'Tomorrow'],
  ['2026-03-05', 'Thu 5 Mar'],
  ['2027-01-02', 'Sat 2 Jan 2027'],
  ['2026-02-30', null],
])('a task due on %s says %s', (dueDay, text) => {
  expect(formatTaskDue(dueDay, '2026-12-31')).toBe(text)
})

test("the server's reason wins, unless it says nothing", () => {
  const fullOf = (cannotDecideSentence: string) =>
    inboxNotHere(rowOf('decision', 'd1', { canDecide: false, cannotDecideSentence }))?.full
  expect(fullOf(' Ask Daniel. ')).toBe('Ask Daniel.')
  expect(fullOf('Decide this in Vemra.')).toBe(fullOf(''))
})
