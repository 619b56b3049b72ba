/*
 * Checks the week arithmetic against an independent calendar and then pins the edges by hand.
 * Every day from 2000 to 2027 goes through `date` once, as the file loads, and the answers serve
 * as the expected values of the first test. The later tests need no outside program, so they still
 * run where that one is skipped. They cover texts that are no day, years without a week 53, spans
 * across a year's end, and the notes that a payload gives about its weeks.
 */
import { execFileSync } from 'node:child_process'
import { expect, test } from 'vitest'
import { addDays } from '../../../../renderer/shared/dates/day-text'
import { epochDay } from './calendar-days'
import {
  isoWeekMonday,
  isoWeekNumber,
  isoWeekOf,
  lastCompleteWeekStarts,
  lastCompleteWeeksSpan,
  shortWeekLabels,
  weekSpanLabel,
  weekStartOf,
} from './iso-weeks'
import {
  COMPARISON_WHOLE_WEEKS_NOTE,
  FIXED_WEEKS_NOTE,
  readWholeWeeks,
  WHOLE_WEEKS_KEY,
  weekInProgressOpening,
  wholeWeekComparisonNotes,
} from './whole-weeks'

// 28 years hold every pairing of a weekday with a leap year.
const DAYS = Array.from({ length: 28 * 365 + 7 }, (_, index) => addDays('2000-01-01', index))

/** `date` of GNU, which the build servers have. Another `date` has no such option. */
function gnuWeeks(): string[] | null {
  // A missing program and a non-zero exit both throw here, and either becomes null, which skips
  // the comparison instead of failing it.
  try {
    const input = DAYS.map((day) => `${day} 12:00`).join('\n')
    // `%G` is the ISO year, `%V` the week in two digits and `%u` the weekday from 1 for Monday.
    // 2000-01-01 gives "2000-01-01 1999 52 6", a Saturday in the last week of 1999.
    const args = ['--utc', '--file=-', '+%Y-%m-%d %G %V %u']
    return execFileSync('date', args, { input, encoding: 'utf8', stdio: 'pipe' }).trim().split('\n')
  } catch {
    return null
  }
}

/**
 * Read at load, because `skipIf` needs its answer while the tests are being declared.
 */
const expectedWeeks = gnuWeeks()

test.skipIf(!expectedWeeks)('weeks agree with GNU date for every day of 28 years', () => {
  const weeks = DAYS.map((day) => {
    const week = isoWeekOf(day)
    return `${day} ${week?.isoYear} ${String(week?.week).padStart(2, '0')} ${week?.weekday}`
  })
  expect(weeks).toEqual(expectedWeeks)
  // The way back: year and week number must lead to the same Monday that the day itself leads to.
  const mondays = DAYS.map((day) => isoWeekMonday(isoWeekOf(day)?.isoYear ?? 0, isoWeekNumber(day)))
  expect(mondays).toEqual(DAYS.map(weekStartOf))
})

test.each([
  ['2026-02-30', null, 0],
  ['2026-3-2', null, 0],
  ['', null, 0],
  ['1970-01-02', 1, 1],
  ['2020-12-31', 18_627, 53],
])('%j is day %s of week %s', (day, dayNumber, week) => {
  expect([epochDay(day), isoWeekNumber(day)]).toEqual([dayNumber, week])
})

test('there is no Monday of a week that the year lacks', () => {
  // Week 1 of 2021 starts on Jan 4, so week 0 lands on 2020-12-28 and week 53 on 2022-01-03. Both
  // Mondays belong to another ISO year.
  expect([0, 53, 54].map((week) => isoWeekMonday(2021, week))).toEqual([null, null, null])
  expect(isoWeekMonday(2026, 53)).toBe('2026-12-28')
})

test.each([
  ['2026-03-08', 'Mar 2–8'],
  ['2026-03-31', 'Mar 30–Apr 5'],
  ['2026-01-01', 'Dec 29–Jan 4'],
])('the week of %s reads %s', (day, label) => {
  expect(weekSpanLabel(day)).toBe(label)
})

// 2026-03-08 is a Sunday, the last day of its week, and even then that week is left out.
test('the week of today is never complete', () => {
  expect(lastCompleteWeekStarts('2026-03-08', 2)).toEqual(['2026-02-16', '2026-02-23'])
  expect(lastCompleteWeekStarts('2026-03-02', 1)).toEqual(['2026-02-23'])
  expect(lastCompleteWeeksSpan('2026-03-08', 2)).toEqual({ start: '2026-02-16', end: '2026-03-01' })
  expect(() => lastCompleteWeekStarts('2026-03-08', 1.5)).toThrow(/got 1.5$/)
  expect(() => lastCompleteWeekStarts('today', 1)).toThrow(RangeError)
})

// The refused axes are a single week, a gap of two weeks and a run of Tuesdays.
test.each([
  [
    ['2026-12-21', '2026-12-28', '2027-01-04'],
    ['W52', 'W53', 'W1'],
  ],
  [['2026-03-02'], null],
  [['2026-03-02', '2026-03-16'], null],
  [['2026-03-03', '2026-03-10'], null],
])('the axis %j reads %j', (labels, short) => {
  expect(shortWeekLabels(labels)).toEqual(short)
})

test('a comparison says that it uses whole weeks, in place of the note on the unfinished one', () => {
  const unfinished = `${weekInProgressOpening('2026-03-09')}, up to Mar 11.`
  const payload = (record: object) => ({ [WHOLE_WEEKS_KEY]: record })
  expect(wholeWeekComparisonNotes(payload({ inProgressWeek: '2026-03-09' }))).toEqual([COMPARISON_WHOLE_WEEKS_NOTE])
  expect(
    wholeWeekComparisonNotes(
      payload({ notes: [FIXED_WEEKS_NOTE, unfinished, 'Another note.'], inProgressWeek: '2026-03-09' }),
    ),
  ).toEqual(['Another note.', COMPARISON_WHOLE_WEEKS_NOTE])
  // A blank note, a number and a day that doesn't exist are each dropped, and with nothing left
  // there is no record at all.
  expect(readWholeWeeks(payload({ notes: [' ', 7], inProgressWeek: '2026-02-30' }))).toBeNull()
})

// Only the months of the two end days are looked at. A month is "unfinished" when the payload
// stops before its last day, while a late start alone just narrows the days that count.
test.each([
  ['2026-11-01', '2027-01-02', ['January 2027 is unfinished here and counts only Jan 1–2.']],
  ['2026-11-03', '2027-01-31', ['November 2026 counts only Nov 3–30.']],
  ['2026-11-03', '2026-11-09', ['November 2026 is unfinished here and counts only Nov 3–9.']],
  ['2026-11-01', '2027-01-31', undefined],
])('a payload by month from %s to %s names the months that it holds in part', (since, until, notes) => {
  expect(readWholeWeeks({ grain: 'month', since, until })?.notes).toEqual(notes)
})
