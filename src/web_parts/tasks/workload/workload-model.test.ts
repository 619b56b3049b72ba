/*
 * Checks the rules of the workload page without rendering it: how tasks fall into rows and weeks,
 * when hours are exceeded, what a drop changes, and how filters and labels are read and written.
 * Most cases build tasks with the small helpers at the top, which pass plain records through
 * workloadTasksOf as the page's own data would be. Today is a fixed Wednesday in the second of two
 * weeks, so that the first week is past and the second is current.
 */
import { expect, test } from 'vitest'
import { HOUR_MS } from '../../../bridge/time/time-units'
import { describeRecurrence } from './add/recurrence-picker'
import {
  applyWorkloadFilters,
  isInDueWindow,
  parseFiltersFromSearchParams,
  serializeFiltersToSearchParams,
} from './classic/workload-filters'
import { cardTaskOf, drawnTask, moveForDrop } from './edits/workload-edits'
import { weeklyCapacityHours } from './model/use-workload-capacity'
import { dueThisWeekDay, pressDayYmd, weekCountForWidth, weekRangeLabel } from './model/weeks'
import { buildPeopleBlocks, buildWorkloadRows } from './model/workload-rows'
import { workloadTasksOf } from './model/workload-task'
import { barName, railLoadText } from './workload-copy'

const WEEKS = ['2026-03-02', '2026-03-09']
const TODAY = '2026-03-11' // A Wednesday.
const person = (id: string) => ({ kind: 'human', id, label: id.toUpperCase(), role: null })
/**
 * Gives a list, as workloadTasksOf does, which is why callers spread it or take its first element.
 * The given fields come last and so replace the defaults.
 */
const task = (id: string, fields: object) =>
  workloadTasksOf([{ id, title: id, status: 'open', assignee: person('ada'), ...fields }])

const input = { roster: [{ userId: 'ada', displayName: 'Ada' }], weekStarts: WEEKS, todayYmd: TODAY }
const rowsOf = (tasks: ReturnType<typeof task>, more: object = {}) =>
  buildWorkloadRows({ ...input, tasks, capacityFor: () => 10, ...more })
/**
 * Reduces each row to its label and one string of task ids per week, in the order of the bars. An
 * empty string is a week without bars.
 */
const outline = (rows: ReturnType<typeof rowsOf>) =>
  rows.map(({ person: { label }, cells }) => [label, ...cells.map(({ bars }) => bars.map((bar) => bar.task.id).join())])

test('people have their weeks, and late work lies in the current one', () => {
  // Four of these aren't drawn for Ada in the current week or at all: "far" is due after both
  // weeks, "dropped" is cancelled, the agent's task belongs to no person, and "was done" stays in
  // its past week because finished work isn't late.
  const rows = rowsOf([
    ...task('later', { dueDate: '2026-03-13' }),
    ...task('late', { dueDate: '2026-01-05' }),
    ...task('was done', { dueDate: '2026-03-03', status: 'done' }),
    ...task('far', { dueDate: '2026-04-01' }),
    ...task('dropped', { dueDate: TODAY, status: 'closed', statusCategory: 'cancelled' }),
    ...task('agent’s', { dueDate: TODAY, assignee: { ...person('bot'), kind: 'agent' } }),
    ...task('nobody’s', { dueDate: TODAY, assignee: { kind: 'unassigned' } }),
    ...task('guest’s', { dueDate: TODAY, assignee: person('eve') }),
  ])
  // Ada's name comes from the roster, since the task itself calls her "ADA". Eve isn't on the
  // roster and has a row only because of her task.
  expect(outline(rows)).toEqual([
    ['Ada', 'was done', 'late,later'],
    ['EVE', '', 'guest’s'],
    ['Unassigned', '', 'nobody’s'],
  ])
  expect(rows[0]?.cells[1]?.bars.map(({ late }) => late)).toEqual([true, false])
  // The blocks of people leave out the row of unassigned work.
  expect(buildPeopleBlocks(rows).map((block) => block.person.label)).toEqual(['Ada', 'EVE'])
})

test('people without a name are unnamed members, with or without tasks', () => {
  const tasks = task('a', { dueDate: TODAY, assignee: { ...person('eve'), label: null } })
  const rows = rowsOf(tasks, { roster: [{ userId: 'ada', displayName: '' }] })
  expect(rows.map((row) => row.person.label)).toEqual(['Unnamed member', 'Unnamed member'])
})

test.each([
  [10 * HOUR_MS, false],
  [10 * HOUR_MS + 1, true],
])('a week of %d ms against 10 hours is over: %s', (timeEstimateMs, over) => {
  const [row] = rowsOf(task('a', { dueDate: TODAY, timeEstimateMs }))
  // Exactly 10 hours still fit, and one millisecond more doesn't. The flag of the whole row stays
  // false in both cases, as it isn't raised by a single full week.
  expect([row?.cells[1]?.over, row?.over]).toEqual([over, false])
})

test('weekly hours with a fraction that are filled exactly aren’t over, and are written without noise', () => {
  const weekStarts = [...WEEKS, '2026-03-16']
  const tasks = weekStarts.flatMap((dueDate) => task(dueDate, { dueDate, timeEstimateMs: 30.4 * HOUR_MS }))
  // Today lies in the first week here, so no task is late and each week holds its own 30.4 hours.
  // Three of them make 91.2, and the 0.2 are the 12 minutes in the expected text.
  const [row] = rowsOf(tasks, { weekStarts, todayYmd: '2026-03-02', capacityFor: () => 30.4 })
  expect([row?.over, railLoadText(row?.totalMs ?? 0, row?.capacityTotalHours ?? 0)]).toEqual([false, '91h 12m / 91.2h'])
})

test('the current week counts at least the late work that the server knows of', () => {
  const work = (id: string, dueDate: string, hours: number) => task(id, { dueDate, timeEstimateMs: hours * HOUR_MS })
  const tasks = [...work('before', '2026-02-02', 4), ...work('now', TODAY, 3)]
  // The tasks show only 4 late hours, but the server counts 10. The larger number replaces the 4
  // and the 3 hours due today are added: 10 + 3 = 13, not 7 or 17.
  const [row] = rowsOf(tasks, { lateMsByAssignee: { ada: 10 * HOUR_MS } })
  expect(row?.cells.map(({ loadMs }) => loadMs / HOUR_MS)).toEqual([0, 13])
})

test.each([
  [{ ada: 12 }, 'harvest', 12],
  [{}, 'harvest', 30],
  [{}, undefined, 20],
])('with the chosen hours %o and the origin %s somebody has %d hours', (stored, origin, hours) => {
  // Hours chosen for the person win. Without them the given 30 count only if there is an origin,
  // and otherwise the default of 20 applies.
  expect(weeklyCapacityHours('ada', { ada: 30 }, origin, stored)).toBe(hours)
})

const cell = { id: '', userId: 'eve', weekStart: '2026-03-16', label: 'Eve', row: 0, week: 0 }
const EVE = { assigneeUserId: 'eve', assigneeAgentId: null }

// The target week begins 7 days after the one the task is drawn in. Wednesday the 11th moves to
// Wednesday the 18th, and the planned start moves by the same 7 days and keeps its time. The
// Sunday lands on Friday the 20th, not on Sunday the 22nd. A task without a planned start gets
// none.
test.each([
  ['a Wednesday', '2026-03-11', '2026-03-09T08:30:00.000Z', '2026-03-18', '2026-03-16T08:30:00.000Z'],
  ['a Sunday', '2026-03-15', null, '2026-03-20', undefined],
])('a drop moves %s into the other week', (_day, due, start, newDue, newStart) => {
  const [one] = task('a', { dueDate: `${due}T00:00:00.000Z`, plannedStartAt: start })
  expect(one && moveForDrop(cardTaskOf(one), cell, '2026-03-09')).toEqual({
    ...EVE,
    dueDate: `${newDue}T00:00:00.000Z`,
    ...(newStart && { plannedStartAt: newStart }),
  })
})

test('a drop in the same week changes the person alone, and a late task keeps its day', () => {
  // The bar of a late task lies in the current week, far from its due day. The week passed to
  // moveForDrop is therefore the one it is drawn in, and equal weeks must leave dueDate out of the
  // change.
  const [late] = task('a', { dueDate: '2026-01-05' })
  expect(late && moveForDrop(cardTaskOf(late), cell, cell.weekStart)).toEqual(EVE)
})

test('a task with an edit shows its new status and assignee', () => {
  const [one] = task('a', { dueDate: TODAY })
  const context = {
    personName: () => null,
    agentName: () => 'Survey',
    statusColumns: () => [{ key: 'lost', label: 'Lost', color: '', category: 'cancelled' }],
  }
  // The category isn't part of the edit: it is looked up in the status columns by the key "lost".
  const edit = { status: 'lost', assigneeUserId: null, assigneeAgentId: 'bot' }
  expect(one && drawnTask(one, edit, context)).toMatchObject({
    statusCategory: 'cancelled',
    assignee: { kind: 'agent', id: 'bot', label: 'Survey' },
  })
  expect(one && drawnTask(one, { assigneeUserId: null }, context).assignee.kind).toBe('unassigned')
})

test.each([
  ['2026-03-11', '2026-03-13'],
  ['2026-03-14', '2026-03-14'],
])('work for the week of %s is due on %s', (day, due) => {
  // Wednesday gives the Friday of its week. On a Saturday that Friday has passed, so the day
  // itself is used.
  expect(dueThisWeekDay(day)).toBe(due)
})

test('days and widths', () => {
  // The later of the two days wins, so a page left open past midnight moves on to the new day.
  // Months count from 0 in Date, so the 2 is March.
  expect(pressDayYmd('2026-03-12', new Date(2026, 2, 11))).toBe('2026-03-12')
  expect(pressDayYmd('2026-03-10', new Date(2026, 2, 11))).toBe('2026-03-11')
  expect([weekRangeLabel('2026-03-02'), weekRangeLabel('2026-03-30')]).toEqual(['2 to 8 Mar', '30 Mar to 5 Apr'])
  // Even a very narrow page shows one week, and a very wide one no more than six.
  expect([100, 552, 870, 5000].map(weekCountForWidth)).toEqual([1, 2, 4, 6])
})

test.each([
  [5_400_000, null, 'Tune, 1.5 hours'],
  [HOUR_MS, null, 'Tune, 1 hour'],
  [180_000, null, 'Tune, 0.1 hours'],
  [null, '2026-03-05T00:00:00Z', 'Tune, no estimate, late, due 5 Mar'],
])('a bar with %s ms, late since %s, is named "%s"', (estimateMs, lateDue, name) => {
  expect(barName({ title: 'Tune', estimateMs, lateDue, done: false })).toBe(name)
})

test('filters are read from an address, piece by piece, and written back', () => {
  // Each filter has a piece that must be skipped without spoiling its neighbours: a status with a
  // space, an unknown kind of assignee, a third part of the range and empty folders.
  const address =
    'status=open,Bad Key&assignee=user:u,agent:a,unassigned,team:t&due=custom:2026-03-01..2026-03-05..x&folder=,f,,'
  const filters = parseFiltersFromSearchParams(new URLSearchParams(address))
  expect(filters).toEqual({
    status: ['open'],
    assignee: [{ kind: 'user', userId: 'u' }, { kind: 'agent', agentId: 'a' }, { kind: 'unassigned' }],
    due: { kind: 'custom', range: { start: '2026-03-01', end: '2026-03-05' } },
    folder: ['f'],
  })
  expect(parseFiltersFromSearchParams(serializeFiltersToSearchParams(filters))).toEqual(filters)
  expect(parseFiltersFromSearchParams(new URLSearchParams('due=someday')).due).toBeNull()
})

test.each([
  ['today', [TODAY], ['2026-03-10', '2026-03-12']],
  ['overdue', ['2026-03-10'], [TODAY]],
  ['this_week', ['2026-03-09', '2026-03-15'], ['2026-03-08', '2026-03-16']],
  ['this_month', ['2026-03-01', '2026-03-31'], ['2026-02-28', '2026-04-01']],
] as const)('due %s takes %o and not %o', (preset, taken, left) => {
  const takes = (day: string) => isInDueWindow(day, { kind: 'preset', preset }, TODAY)
  // Each preset is tested at its edges: all days of the first list must pass and not one of the
  // second.
  expect([taken.every(takes), left.some(takes)]).toEqual([true, false])
})

test('a task passes every filter that is set', () => {
  const tasks = [...task('a', { dueDate: TODAY, folderId: 'f' }), ...task('b', { dueDate: TODAY })]
  const passing = (address: string) =>
    applyWorkloadFilters(tasks, parseFiltersFromSearchParams(new URLSearchParams(address)), TODAY).map(({ id }) => id)
  expect(passing('')).toEqual(['a', 'b'])
  expect(passing('status=open&assignee=user:ada&due=today&folder=f')).toEqual(['a'])
  // The kind counts as well as the id: Ada is a person, so an agent with her id matches nothing.
  expect(passing('assignee=agent:ada')).toEqual([])
  // 30 February doesn't exist. Such a range lets no task through, although today would lie between
  // its ends if they were compared as text.
  expect(passing('due=custom:2026-02-30..2026-12-31')).toEqual([])
})

test.each([
  [{ freq: 'daily', interval: 1 }, 'Daily'],
  [{ freq: 'weekly', interval: 2, weekday: 0 }, 'Every 2 weeks on Sunday'],
  [{ freq: 'monthly', interval: 1, monthday: 22 }, 'Monthly on the 22nd'],
  [{ freq: 'monthly', interval: 3, monthday: 13 }, 'Every 3 months on the 13th'],
] as const)('%o reads "%s"', (rule, text) => {
  expect(describeRecurrence(rule)).toBe(text)
})
