/*
 * Checks the pure helpers behind task values: days, lengths of time, custom fields as the views
 * and the panel show them, typed numbers, and the merge of a person's edit with what is stored.
 * Most tests are tables of input and expected result. Two change global state, the time zone and
 * number formatting, and each has its own way to put it back.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import type { ListField, PanelField } from '../../../bridge/tasks/task-fields'
import { HOUR_MS, MINUTE_MS } from '../../../bridge/time/time-units'
import { addDays } from '../../shared/dates/day-text'
import { daysOfMonth, daysSinceMonday, isLate, monthStart, monthTitle, shortDay } from '../../shared/tasks/days'
import { formatDuration, parseDuration } from '../../shared/tasks/durations'
import { fieldSortValue, fieldText } from './field-text'
import { fieldAfterSave, fieldShown, type NumberField, ownFieldChange, readNumber } from './panel-field-values'
import { tidyTitle, valueText } from './task-text'

afterEach(() => vi.unstubAllEnvs())

// The zones lie on both sides of UTC, so a helper that used local time would fail in one of them:
// midnight UTC on March 1 is still February 28 in Los Angeles. Two days from March 7 also cross
// the change of clocks there, and January 31 plus a month must not spill over into March.
test.each(['America/Los_Angeles', 'Pacific/Auckland', 'Pacific/Kiritimati'])('a day is the same day in %s', (zone) => {
  vi.stubEnv('TZ', zone)
  expect(shortDay('2026-03-01T00:00:00.000Z')).toBe('Mar 1')
  expect(addDays('2026-03-07', 2)).toBe('2026-03-09')
  expect(daysSinceMonday('2026-03-01')).toBe(6)
  expect(monthTitle(monthStart('2026-01-31', 1))).toBe('February 2026')
  expect(daysOfMonth('2028-02-10').at(-1)).toBe('2028-02-29')
  expect(isLate('2026-03-01', '2026-03-01', false)).toBe(false)
})

// A bare number counts as minutes. A length of zero is refused like unreadable text, and so are
// days, signs and 75 minutes after a colon.
test.each([
  ...['1h 30m', '1:30', '90', '1.5H', ' 1 hour 30 min '].map((text) => [text, 90 * MINUTE_MS] as const),
  ...['', '0', '0:00', 'soon', '1d 4h', '-2h', '2h or so', '1:75', '9'.repeat(20)].map((text) => [text, null] as const),
])('the length "%s" is %s', (text, expected) => {
  expect(parseDuration(text)).toBe(expected)
})

test('every length that is written is read back the same', () => {
  expect(formatDuration(90 * MINUTE_MS)).toBe('1h 30m')
  // Steps of one percent cover the range in about two thousand lengths. `Math.ceil` keeps each
  // length whole and makes it grow by at least 1, so the small ones are tried one by one.
  for (let durationMs = 1; durationMs < 10_000 * HOUR_MS; durationMs = Math.ceil(durationMs * 1.01)) {
    expect(parseDuration(formatDuration(durationMs))).toBe(durationMs)
  }
})

/**
 * The bounds are narrow so that a single typed number can break just one rule; cases with larger
 * numbers lift `max`.
 */
const NUMBER: NumberField = {
  id: 'n',
  name: 'N',
  type: 'number',
  min: 1,
  max: 10,
  precision: 1,
  progress: false,
  value: 2,
}

// "3.10" equals 3.1 but is refused, since the typed places count. The money case passes with -1000
// because `readNumber` returns before it checks limits.
test.each<[string, NumberField, object]>([
  [' ', NUMBER, { value: null }],
  ['2.5', NUMBER, { value: 2.5 }],
  ['1,250', { ...NUMBER, max: null }, { value: 1250 }],
  ['0x5', NUMBER, { error: 'Enter a number.' }],
  ['0', NUMBER, { error: 'Must be at least 1.' }],
  ['11', NUMBER, { error: 'Must be at most 10.' }],
  ['3.10', NUMBER, { error: 'Use at most 1 decimal place.' }],
  ['2.5', { ...NUMBER, precision: 0 }, { error: 'Must be a whole number.' }],
  ['-1e3', { id: 'm', name: 'M', type: 'money', currency: 'EUR', value: null }, { value: -1000 }],
])('the typed number "%s"', (typed, field, expected) => {
  expect(readNumber(typed, field)).toEqual(expected)
})

// "12.500" is 12500 here. `Number` reads it as 12.5, which differs, so its three digits aren't
// counted as decimal places. "1,250" could mean either 1250 or 1.25 and is refused.
test.each([
  ['12.500', { value: 12_500 }],
  ['1.250,5', { value: 1250.5 }],
  ['1,2500', { error: 'Use at most 1 decimal place.' }],
  ['1,250', { error: 'Write 1250 or 1,2500.' }],
])('the typed number "%s", where 1.5 is written 1,5', (typed, expected) => {
  // The mock sits on the prototype and so affects every number; it is restored even when the
  // expectation fails.
  const locale = vi.spyOn(Number.prototype, 'toLocaleString').mockReturnValue('1,5')
  onTestFinished(() => locale.mockRestore())
  expect(readNumber(typed, { ...NUMBER, max: null })).toEqual(expected)
})

// `fieldShown` falls back to the stored value, so the panel lists "gone", while `fieldText` drops
// what has no option.
test('the panel shows a label whose option was deleted, and the views leave it out', () => {
  const options = [{ value: 'a', label: 'Stage', tone: null }]
  const inPanel: PanelField = { id: 'f', name: 'F', type: 'labels', options, value: [] }
  expect(fieldShown(fieldAfterSave(inPanel, ['a', 'gone']), [])).toBe('Stage, gone')
  expect(fieldText(['a', 'gone'], { ...inPanel, listId: 'l', currency: null }, [])).toBe('Stage')
})

// Text and sort key are checked together because they may differ: " 42 " is shown with its spaces
// but sorts as 42.
test.each([
  ['text', ' 42 ', ' 42 ', 42],
  ['date', '2026-03-07T00:00:00Z', 'Mar 7', 20260307],
  ['date', 'soon', null, null],
  ['money', 12.5, '€12.50', 12.5],
  ['money', '12', null, null],
  ['checkbox', true, null, 0],
  ['checkbox', false, null, null],
  ['person', 'p', 'Priya', 'Priya'],
])('in a view, the %s %j shows as %j and sorts as %j', (type, value, text, key) => {
  const field: ListField = { id: 'f', listId: 'l', name: 'F', type, options: [], currency: 'EUR' }
  const people = [{ id: 'p', name: 'Priya' }]
  expect([fieldText(value, field, people), fieldSortValue(value, field, people)]).toEqual([text, key])
})

test.each([
  [tidyTitle(' Tune\n the  canopy '), 'Tune the canopy'],
  [valueText('priority', 'very_high'), 'very high'],
  [valueText('dueDate', '2026-03-07T00:00:00Z'), 'Mar 7'],
  [valueText('timeEstimateMs', HOUR_MS), '1h'],
])('%s', (text, expected) => {
  expect(text).toBe(expected)
})

// Parts are matched by name and by the address before its "?", so A from the first read is the
// same file as A from the second. A goes, C stays, and B comes back with the newer signature.
test('removing a file keeps what a colleague has added, also if addresses are signed anew for each read', () => {
  const files = (read: number, ...names: string[]) =>
    names.map((name) => ({ name, url: `https://files.example/${name}?signed=${read}` }))
  const field = (value: ReturnType<typeof files>) => ({ id: 'f', name: 'Plans', type: 'files', value }) as const
  const opened = field(files(1, 'A', 'B'))
  expect(ownFieldChange(opened, files(1, 'B'), field(files(2, 'A', 'B', 'C')))).toEqual(files(2, 'B', 'C'))
})
