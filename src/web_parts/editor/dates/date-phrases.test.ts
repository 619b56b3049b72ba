/*
 * Checks which day or moment a typed phrase stands for, through the same two steps for each case:
 * `whenForQuery` handles the query and calls the English parser with a fixed time and zone.
 * Expected values are a plain day, a UTC moment, or null where the query must not be read as a
 * date.
 */
import { expect, test } from 'vitest'
import { parseEnglishWhen } from './parse-english-when'
import { whenForQuery } from './when-for-query'

function read(query: string, now: string, timeZone: string) {
  const when = whenForQuery(query, (phrase) => parseEnglishWhen(phrase, { nowMs: Date.parse(now), timeZone }))
  return when && (when.kind === 'day' ? when.day : when.at)
}

// The clock reads 10:00, so "9am" goes to the next day while "11am" stays on this one. Berlin is
// two hours ahead of UTC until the clocks go back, which makes 11:00 there 09:00Z.
test.each([
  ['today', '2026-10-21'],
  ['tomorrow', '2026-10-22'],
  ['monday', '2026-10-26'],
  ['friday!', '2026-10-23'],
  ['last friday', '2026-10-16'],
  ['this past friday', '2026-10-16'],
  ['march 3', '2027-03-03'],
  ['11/9', '2026-11-09'],
  ['9am', '2026-10-22T07:00:00Z'],
  ['11am', '2026-10-21T09:00:00Z'],
  ['today 9am', '2026-10-21T07:00:00Z'],
  ['friday 3pm', '2026-10-23T13:00:00Z'],
  ['next friday 3pm', '2026-10-30T14:00:00Z'], // The clocks have gone back by then.
  ['3pm EST', '2026-10-21T20:00:00Z'],
  ['next fr', '2026-10-30'],
  ['friday at', '2026-10-23'],
  ['friday 3:', '2026-10-23'],
  ['tomo', null],
  ['lunch friday', null],
  ['friday notes', null],
  ['monday to friday', null],
  ['march 3 20271', null],
  ['april 31', null],
  ['  ', null],
])('at 10:00 on Wednesday 21 October in Berlin, "%s" is %s', (query, expected) => {
  expect(read(query, '2026-10-21T08:00:00Z', 'Europe/Berlin')).toBe(expected)
})

// One instant, two calendars: 03:30Z on the 22nd is still the 21st in New York but already 14:30
// on the 22nd in Sydney, so "tomorrow" differs by a day.
test.each([
  ['tomorrow', 'America/New_York', '2026-10-22'],
  ['tomorrow', 'Australia/Sydney', '2026-10-23'],
  ['tonight', 'America/New_York', '2026-10-21'],
  ['this morning', 'America/New_York', '2026-10-21'],
])('at 23:30 in New York, "%s" for a writer in %s is %s', (query, timeZone, expected) => {
  expect(read(query, '2026-10-22T03:30:00Z', timeZone)).toBe(expected)
})

// A month after the 31st ends on the last day that February has, the 28th, while two months on
// keeps the 31st.
test.each([
  ['next month', '2027-02-28'],
  ['in a month 9am', '2027-02-28T08:00:00Z'],
  ['in 2 months', '2027-03-31'],
  ['a month after march 5', '2027-04-05'],
  ['end of next quarter', null],
])('on 31 January, "%s" is %s', (query, expected) => {
  expect(read(query, '2027-01-31T09:00:00Z', 'Europe/Berlin')).toBe(expected)
})
