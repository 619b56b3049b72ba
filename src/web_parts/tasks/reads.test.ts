/*
 * Checks how four page reads treat bodies that are partly malformed. Bad items drop out of their
 * lists, some bad fields fall back to a plain value, and a body without its essentials gives null.
 * The fixtures mix good and bad entries, so an expectation shows what survives. `toMatchObject`
 * ignores extra fields of an object but compares the length of an array, which is how a dropped
 * item is proved.
 */
import { expect, test } from 'vitest'
import { overviewOf } from './overview/overview-read'
import { recurringOf } from './recurring/recurring-read'
import { tableOf } from './table/table-read'
import { readWorkload } from './workload/workload-read'

const WINDOW = { weekStart: '2026-03-02', weekEnd: '2026-03-08', today: '2026-03-04' }
/**
 * The second status has a number as its key and no label, so it must not appear among the columns
 * read.
 */
const LIST = { id: 'l', name: 'Seats', statuses: [{ key: 'open', label: 'To do' }, { key: 7 }], folderName: 'Hall' }

test('a workload keeps what it can read, and offers the lists that take tasks', () => {
  // Of the three lists only the first is offered, as `closed` takes no tasks and `unnamed` lacks a
  // name. The string `yes` doesn't grant the right to edit, and a capacity that isn't a record
  // becomes an empty one.
  const read = readWorkload({
    redesign: true,
    window: WINDOW,
    workload: { tasks: [{ id: 't' }], undatedTasks: 7, weeklyCapacityHoursByUserId: 'none' },
    canEditCapacity: 'yes',
    lists: [LIST, { ...LIST, id: 'closed', canAdd: false }, { id: 'unnamed' }],
    members: [{ userId: 'u', name: 'Maren' }, null],
  })
  expect(read).toMatchObject({
    workload: { tasks: [{ id: 't' }], undatedTasks: null, undatedCount: null, weeklyCapacityHoursByUserId: {} },
    canEditCapacity: false,
    editableTaskIds: [],
    addTo: [{ id: 'l', statusColumns: [{ key: 'open', label: 'To do', color: '' }], clientName: 'Hall' }],
    members: [{ userId: 'u', displayName: 'Maren' }],
  })
})

// In turn: no `workload` key, a day that February doesn't have, a flag that isn't a boolean, and
// no body at all.
test.each([
  [{ redesign: true, window: WINDOW }],
  [{ redesign: true, window: { ...WINDOW, today: '2026-02-30' }, workload: null }],
  [{ redesign: 'yes', window: WINDOW, workload: null }],
  [undefined],
])('%o is no workload', (body) => {
  expect(readWorkload(body)).toBeNull()
})

const CARD = { id: 'c', cardType: 'lists', position: 1 }
/**
 * The fields of a case are spread last, so they override the valid body.
 */
const overview = (fields: object) => ({
  overview: { redesign: true, cards: [CARD], layoutSaved: true, canCreateList: true, ...fields },
})

// Dropping a card without an id turns `saved` to false, although the body says the layout was
// saved. In the last case the only card is unreadable, and the whole read is null.
test.each([
  [
    overview({}),
    { saved: true, read: { cards: [{ id: 'c', config: {} }], data: { lists: null }, canCreateList: true } },
  ],
  [overview({ cards: [CARD, { ...CARD, id: null }] }), { saved: false, read: { cards: [{ id: 'c' }] } }],
  [overview({ redesign: false }), { saved: true, read: { redesign: false } }],
  [overview({ cards: [{ ...CARD, position: '1' }] }), null],
])('an Overview that was sent as %o', (body, expected) => {
  if (expected) expect(overviewOf(body)).toMatchObject(expected)
  else expect(overviewOf(body)).toBeNull()
})

const TASK = { id: 't', title: 'Scan the hall', status: 'open' }

test('a Table names the lists that were cut short', () => {
  // `gone` matches no list but stays, with an empty name, while 7 drops out.
  const body = {
    lists: [LIST],
    tasks: [TASK, { id: 'untitled' }],
    customFields: [],
    truncatedListIds: ['l', 'gone', 7],
  }
  expect(tableOf(body)).toMatchObject({
    tasks: [{ ...TASK, priority: 'none' }],
    truncatedLists: [
      { id: 'l', name: 'Seats' },
      { id: 'gone', name: '' },
    ],
    userOptions: [],
  })
  // Single bad tasks are tolerated; a null in place of their list is not.
  expect(tableOf({ ...body, tasks: null })).toBeNull()
})

test('one bad entry of the recurring work costs itself alone', () => {
  const task = { id: 't', title: 'Count the chairs', key: 'TW-1', cadenceLabel: 'Every week', status: 'open' }
  const body = { recurring: { workspaceTasks: [task, { ...task, title: null }], agentSchedules: [7] } }
  expect(recurringOf(body)).toMatchObject({ workspaceTasks: [{ id: 't', dueDate: null }], agentSchedules: [] })
  // Here `agentSchedules` is absent, which voids the whole read, unlike the list with one bad
  // entry above.
  expect(recurringOf({ recurring: { workspaceTasks: [] } })).toBeNull()
})
