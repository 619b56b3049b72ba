/*
 * Runs `rowDropPlan` through a table of drops and checks the plan for each. A case names the
 * dragged ids and only those parts of the target and layout that differ from the defaults: a drop
 * on the Hall section itself, unsorted and ungrouped. The fixtures a, b and c live in Hall and are
 * open, which the expected requests rely on.
 */
import { expect, test } from 'vitest'
import { DONE, HALL, OPEN, taskFixture } from '../../common/task-fixtures'
import { rowDropPlan } from './row-drop-plan'

const ORDER = [...'abc'].map((id) => taskFixture(id))
const SORT = { field: 'title', dir: 'asc' } as const
/**
 * A list that the fixtures don't live in. Together with `standing: ORDER` it stands for a section
 * that shows tasks whose home is Hall.
 */
const SEATS = { ...HALL, id: 'Seats', name: 'Seats' }
const above = (taskId: string) => ({ taskId, side: 'above' }) as const
const below = (taskId: string) => ({ taskId, side: 'below' }) as const
/**
 * Shared by the reorders outside a status group, which name neighbours. Dropping a below b turns a
 * b c into b a c, hence b above and c below.
 */
const flat = { listId: 'Hall', placement: 'flat' }

// biome-ignore format: one case per line
test.each([
  ['on a carried row', 'ab', { over: above('b') }, {}, { kind: 'none' }],
  ['where it stands', 'a', { over: above('b') }, {}, { kind: 'none' }],
  ['on a subtask', 'a', { over: above('sub') }, {}, { kind: 'none' }],
  ['on its own section', 'a', {}, {}, { kind: 'none' }],
  ['while sorted', 'a', { over: below('c') }, { sort: SORT }, { kind: 'refused' }],
  ['between two rows', 'a', { over: below('b') }, {}, { request: { ...flat, aboveId: 'b', belowId: 'c' } }],
  ['above the first', 'c', { over: above('a') }, {}, { request: { ...flat, belowId: 'a' } }],
  ['in a further list of the task, where it was picked up', 'a', { over: below('b'), list: SEATS, standing: ORDER }, {}, { request: { ...flat, aboveId: 'b', belowId: 'c' } }],
  ['in another status', 'a', { over: below('d'), groupStatus: DONE }, { group: 'status' }, { request: { listId: 'Hall', status: 'done', afterId: 'd' } }],
  ['in another status while sorted', 'a', { over: below('d'), groupStatus: DONE }, { group: 'status', sort: SORT }, { request: { listId: 'Hall', status: 'done' } }],
  ['several in another status', 'ab', { over: below('d'), groupStatus: DONE }, { group: 'status' }, { target: { status: 'done' }, destination: 'Done' }],
  ['several in their own group', 'ab', { over: below('c'), groupStatus: OPEN }, { group: 'status' }, { target: { listId: 'Hall' } }],
  ['several with one that only stands in this list', 'ab', { over: below('c'), groupStatus: OPEN, list: SEATS, standing: ORDER }, { group: 'status' }, { target: { status: 'open' } }],
  ['the same without groups of a status', 'ab', { over: below('c'), list: SEATS, standing: ORDER }, {}, { kind: 'refused' }],
  ['in another list by priority', 'a', { over: below('d'), list: SEATS }, { group: 'priority' }, { target: { listId: 'Seats' }, show: { ids: ['a'], listId: 'Seats', status: null, at: null } }],
] as const)('a drop %s', (_name, ids, target, layout, expected) => {
  // `ids` is a string, so 'ab' picks both a and b. They come in the order of `ORDER`, whatever the
  // order of the letters.
  const dragged = ORDER.filter(({ id }) => ids.includes(id))
  const plan = rowDropPlan(dragged, { list: HALL, groupStatus: null, over: null, ...target }, ORDER, { sort: null, group: 'none', ...layout })
  // Only the named keys of a plan are compared, but the value under each must match in full: an
  // `aboveId` in the request of 'above the first' would fail the case.
  expect(plan).toEqual(expect.objectContaining(expected))
})
