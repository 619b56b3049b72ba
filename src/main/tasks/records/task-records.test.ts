/*
 * Checks how server replies become the rows, lists and filter fields that the page shows. Tasks
 * and lists first go through the reply schemas, so a result here covers the schemas' defaults and
 * fallbacks together with the mapping after them. Statuses and filters are handed to their mappers
 * directly. The date tests call the day helpers on their own.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { calendarDay, midnightUtc, taskDaysSchema } from './task-days'
import { toList, toListFilter, toStatus, toTask } from './task-records'
import { sentListSchema, sentTaskSchema } from './task-replies'

const OPEN = { key: 'open', label: 'To do', color: null }
/**
 * Parses a task with little more than its required fields. `more` is spread last, so a test can
 * override any of them.
 */
const sentTask = (more: object) =>
  sentTaskSchema.parse({
    ...{ id: 't', key: 'T-1', title: 'Measure', status: OPEN, priority: 'none', position: 1 },
    ...{ canEdit: true, canDelete: true, ...more },
  })

// Without this, the time zone stubbed below would stay in force for later tests.
afterEach(() => vi.unstubAllEnvs())

// A known category beats the key, so `done` with `active` counts as open. A null or unknown
// category leaves the decision to the key.
test.each([
  ['open', 'done', { closed: true, done: true }],
  ['cancelled', null, { closed: true, done: false }],
  ['done', 'active', { closed: false, done: false }],
  ['done', 'unheard-of', { closed: true, done: true }],
])('the status %s of the category %s', (key, category, expected) => {
  expect(toStatus({ ...OPEN, key, category })).toMatchObject(expected)
})

test('a row keeps only the field values that it can show', () => {
  // 0 and false must survive, so the mapping can't simply test for truthiness.
  const kept = { zero: 0, text: '0', off: false, labels: ['a'] }
  const customFields = { ...kept, blank: '  ', none: null, empty: [], mixed: ['a', 1], record: {} }
  const task = toTask(sentTask({ customFields, subtasks: { count: 0, done: 0 } }), () => {})
  expect(task.fields).toEqual(kept)
  expect(task).toMatchObject({ subtasks: null, pictureCount: 0 })
})

test('an unreadable date costs the row only that date', () => {
  const onUnreadable = vi.fn()
  // The first has the shape of a date but names no real day, and the second is no text. Each
  // reports once, hence two calls.
  const task = toTask(sentTask({ dueDate: '2026-02-30T00:00:00Z', startDate: 7 }), onUnreadable)
  expect(task).toMatchObject({ dueDay: null, startDay: null })
  expect(onUnreadable).toHaveBeenCalledTimes(2)
})

test('a word that only a newer server knows costs the row one thing', () => {
  const assignee = { type: 'team', id: 'u', name: 'Crew' }
  const task = toTask(sentTask({ priority: 'critical', assignee }), () => {})
  expect(task).toMatchObject({ priority: 'none', assignee: { id: 'u', name: 'Crew' } })
})

test.each([{}, { name: null }, { name: '' }])('somebody with %j is still the assignee', (named) => {
  const task = toTask(sentTask({ assignee: { type: 'user', id: 'u', ...named } }), () => {})
  expect(task.assignee).toMatchObject({ id: 'u', name: 'Unnamed member' })
})

// One zone lies behind UTC and one ahead, so a slip into local time would show in either
// direction. On this day the clocks change in Los Angeles.
test.each(['America/Los_Angeles', 'Pacific/Kiritimati'])('a day is read back as written in %s', (zone) => {
  vi.stubEnv('TZ', zone)
  expect(calendarDay(midnightUtc('2026-03-08'))).toBe('2026-03-08')
})

// Both ends count: the 2nd to the 8th makes seven days, and the 9th would be the eighth. A
// reversed range and an unknown key fail too.
test.each([
  [{ from: '2026-03-02', to: '2026-03-02' }, true],
  [{ from: '2026-03-02', to: '2026-03-08' }, true],
  [{ from: '2026-03-02', to: '2026-03-09' }, false],
  [{ from: '2026-03-02', to: '2026-03-01' }, false],
  [{ from: '2026-03-02', to: '2026-03-03', view: 'x' }, false],
])('a window of at most a week: %o', (days, passes) => {
  expect(taskDaysSchema(7).safeParse(days).success).toBe(passes)
})

test('a filter option takes the tone of its status, by key and then by label', () => {
  const statuses = [{ key: 'review', label: 'In review', color: '#4b3e77' }]
  const list = toList(sentListSchema.parse({ id: 'l', name: 'Hall', statuses }))
  // In order: a match by key despite another label, a match by label despite case and spaces, no
  // match so that the swatch decides, and a match without a swatch, which gets no tone.
  const options = [
    { value: 'review', label: 'Other', swatch: '#f00' },
    { value: 'x', label: ' IN REVIEW ', swatch: '#f00' },
    { value: 'y', label: 'Y', swatch: '#f00' },
    { value: 'review', label: 'In review' },
  ]
  const fields = [{ key: 'status', label: 'Status', type: 'enum' as const, options }]
  const offer = toListFilter({ offered: true, conditions: [], fields }, [list])
  expect(offer.fields[0]?.options?.map(({ tone }) => tone)).toEqual(['purple', 'purple', 'red', undefined])
})
