/*
 * Checks the rules that shape the list before it is drawn: sorting, grouping, progress and the
 * flat run of items. The first three share the four tasks of `TASKS`, whose missing values, mixed
 * spelling and unlisted status each aim at an edge case. Results are compared as ids joined by
 * spaces, so a failed case shows the whole order at once.
 */
import { expect, test } from 'vitest'
import type { Task } from '../../../../bridge/tasks/task'
import { DONE, HALL, OPEN, taskFixture } from '../../common/task-fixtures'
import { groupTasks } from './group-tasks'
import { listItems } from './list-items'
import { listProgress } from './list-progress'
import { sortTasks } from './sort-tasks'

const idsOf = (tasks: readonly Task[]) => tasks.map(({ id }) => id).join(' ')
/**
 * This status is missing from the `[OPEN, DONE]` given to the sort and the grouping, so task a has
 * to come after the listed ones.
 */
const CANCELLED = { ...DONE, key: 'cancelled', done: false }

const TASKS = [
  taskFixture('a', { title: 'Row 10', fields: { size: 'b' }, assignee: { id: '2', name: 'ada' }, status: CANCELLED }),
  taskFixture('b', { title: 'row 2', fields: { size: '10' }, dueDay: '2026-01-02', priority: 'low', status: DONE }),
  taskFixture('c', { title: 'Ärm', fields: { size: '9' }, dueDay: '2025-12-31', assignee: { id: '1', name: 'Ada' } }),
  taskFixture('d', { title: 'Seat', priority: 'urgent' }),
]

// Titles compare without regard to case and by number, so "row 2" precedes "Row 10". Sizes run 9,
// 10, b. Descending isn't a plain reversal: d has no size and stays last, and c and d, equal in
// status, keep their order. A column without a sort, such as `image`, leaves the tasks as they
// were.
test.each([
  ['title', 'c b a d', 'd a b c'],
  ['status', 'c d b a', 'a b c d'],
  ['due', 'c b a d', 'b c a d'],
  ['priority', 'd b a c', 'b d a c'],
  ['field:size', 'c b a d', 'b c a d'],
  ['image', 'a b c d', 'a b c d'],
])('sorts by %s, with empty values last in both directions', (field, ascending, descending) => {
  expect(idsOf(sortTasks(TASKS, { field, dir: 'asc' }, [OPEN, DONE]))).toBe(ascending)
  expect(idsOf(sortTasks(TASKS, { field, dir: 'desc' }, [OPEN, DONE]))).toBe(descending)
})

// Ada with id 1 and ada with id 2 stay two groups, and the tasks without an assignee come last.
test.each([
  ['status', ['c d', 'b', 'a']],
  ['priority', ['d', 'b', 'a c']],
  ['assignee', ['c', 'a', 'b d']],
] as const)('groups by %s', (grouping, expected) => {
  expect(groupTasks(TASKS, grouping, [OPEN, DONE]).map(({ tasks }) => idsOf(tasks))).toEqual(expected)
})

test('progress leaves cancelled tasks out, and is unknown for a part of a list', () => {
  expect(listProgress({ tasks: TASKS, nextCursor: null })).toEqual({ done: 1, total: 3 })
  expect(listProgress({ tasks: TASKS, nextCursor: 'more' })).toBeNull()
  // Totals make a partly loaded list measurable: 5 + 1 + 2 gives 8, with the 9 cancelled left out.
  const categoryTotals = { open: 5, active: 1, done: 2, cancelled: 9 }
  expect(listProgress({ tasks: TASKS, nextCursor: 'more', categoryTotals })).toEqual({ done: 2, total: 8 })
})

test('a loop among subtasks ends, and a failure stands under its row', () => {
  const [a, b] = ['a', 'b'].map((id) => taskFixture(id, { subtasks: { count: 2, done: 0 } })) as [Task, Task] // Two ids.
  const section = { list: HALL, tasks: [a], nextCursor: 'more' }
  const shape = {
    section,
    groups: groupTasks([a], 'none', []),
    open: true,
    folded: new Set<string>(),
    addingStatus: null,
    note: false,
  }
  // Every row is open and gets a and b as its subtasks, so a contains itself. The expected keys
  // hold b once below a, and neither task again below b, which is what ends the loop.
  const tree = { isOpen: () => true, levelOf: () => ({ status: 'ready', tasks: [a, b] }) as const }
  const items = listItems([shape], { compact: false, failed: new Set(['b']), tree })
  expect(items.map(({ key }) => key)).toEqual([
    'section:Hall',
    'row:Hall:a',
    'row:Hall:a:b',
    'failure:row:Hall:a:b',
    'add:Hall',
    'more:Hall',
  ])
})
