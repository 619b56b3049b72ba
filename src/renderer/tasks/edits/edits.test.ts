/*
 * Checks the functions that lay drafts, added tasks, moves and deletes over a view that was read,
 * and those that word a drop or a failure. Small views are built from shared fixtures, passed
 * through one or more of these functions, and compared by the order of their titles and by their
 * totals. No test writes to the shared fixtures; a case that needs another value spreads one into
 * a new record or makes its own.
 */
import { assert, expect, test } from 'vitest'
import type { Task } from '../../../bridge/tasks/task'
import type { TaskViewData } from '../../../bridge/tasks/task-view'
import { DONE, HALL, OPEN, taskFixture } from '../common/task-fixtures'
import { TASKS_COPY, UNDO_COPY } from '../common/tasks-copy'
import { dropAnnouncement, dropPlace, targetAnnouncement } from './drop-place'
import { placed } from './placed'
import { deleteFailure, saveFailure, THROWN, undoFailure } from './save-failure'
import { changeOf, savedValues, type TaskDraft } from './task-draft'
import { withEdits } from './with-edits'
import { hiddenWithSubtasks, withoutTasks } from './without-tasks'

/**
 * `lists` holds just `HALL`, so `withEdits` leaves out an added task whose `listId` is another
 * one.
 */
const PLACE = { scope: { spaceId: 's', folderId: null, listId: HALL.id }, lists: [HALL], members: [] }
const filter = { offered: false, conditions: [], fields: [] }
const [a, b, c] = [taskFixture('a'), taskFixture('b'), taskFixture('c')]
const drafts = (byId: Record<string, TaskDraft>) => new Map(Object.entries(byId))
/**
 * A fixture's title is its id, so the joined string shows which tasks there are and in what order:
 * 'ba' means b before a. A missing section gives ''.
 */
const titles = (tasks: readonly Task[] = []) => tasks.map(({ title }) => title).join('')

// A null is a change of its own and has to reach the request, an agent goes under a key other than
// a person's, and a place is left out because `changeOf` reads the draft's own fields alone.
test.each<[TaskDraft, object]>([
  [
    { assignee: null, dueDay: null },
    { assigneeId: null, dueDay: null },
  ],
  [{ assignee: { id: 'x', name: 'X', agent: { picture: null } } }, { assigneeAgentId: 'x' }],
  [{ status: DONE, place: { afterId: 'b' } }, { status: 'done' }],
])('the change of %j', (draft, change) => {
  // The strict comparison also fails on a key that is present but undefined, which the looser one
  // would let through.
  expect(changeOf(draft)).toStrictEqual(change)
})

test("after a save the server's values stay, for the draft's fields only", () => {
  const place = { afterId: 'b' }
  // The saved task's 'a' replaces the typed ' A '. The draft's color doesn't survive, because the
  // saved task has none, and the key itself has to be absent.
  expect(savedValues({ title: ' A ', timelineColor: 'red' }, a)).toStrictEqual({ title: 'a' })
  // With no saved task to read from, the place is all that stays.
  expect(savedValues({ title: 'A', place }, null)).toStrictEqual({ place })
})

test('a list shows an added task once, and drafts and deletes reach its subtasks', () => {
  const subtasks = { a: [taskFixture('x', { parentId: 'a' }), taskFixture('y', { parentId: 'a' })] }
  const sections = [{ list: HALL, tasks: [a, b], nextCursor: null, subtasks }]
  const data: TaskViewData = { ...PLACE, view: 'list', sections, fields: [], filter }
  // The task belongs to a list outside `lists`, which leaves nothing to lay over. `toBe` asks for
  // the very same record, not an equal one.
  expect(withEdits(data, drafts({}), [taskFixture('z', { listId: 'elsewhere' })])).toBe(data)

  // b is already in the section and must not appear twice, while c goes last, which gives 'abc'.
  // The draft renames x one level down, and y is taken out there.
  const edited = withoutTasks(withEdits(data, drafts({ x: { title: 'X' } }), [b, c]), new Set('y'))
  assert(edited.view === 'list')
  expect([titles(edited.sections[0]?.tasks), titles(edited.sections[0]?.subtasks?.a)]).toEqual(['abc', 'X'])
})

// With a null list, a stays in the section that already shows it and goes after b: 'ba'. With
// 'Seats' it leaves the first section, and as its anchor b isn't in the second, it goes last
// there.
test.each([
  [null, ['ba', '']],
  ['Seats', ['b', 'a']],
])('a row that stands in a further list of its task, after a move that names the list %s', (listId, expected) => {
  const sections = [
    { list: HALL, tasks: [taskFixture('a', { listId: 'elsewhere' }), b], nextCursor: null },
    { list: { ...HALL, id: 'Seats' }, tasks: [], nextCursor: null },
  ]
  const data: TaskViewData = { ...PLACE, view: 'list', sections, fields: [], filter }
  const moved = placed(data, { ids: ['a'], listId, status: null, at: { afterId: 'b' } })
  assert(moved.view === 'list')
  expect(moved.sections.map(({ tasks }) => titles(tasks))).toEqual(expected)
})

test('a card follows its status and its place, and the totals follow the cards', () => {
  const columns = [
    { status: OPEN, total: 60, tasks: [a, b, c], cursors: {} },
    { status: DONE, total: 1, tasks: [taskFixture('d', { status: DONE })], cursors: {} },
  ]
  // a goes to the other column. b's new status has no column here, so its card stays where it was
  // read.
  const edits = drafts({
    a: { status: DONE },
    b: { status: { ...OPEN, key: 'gone' } },
  })
  const moves = [{ taskId: 'c', place: { beforeId: 'b' } }]
  const edited = withEdits({ ...PLACE, view: 'board', columns, filter, narrowing: null }, edits, [], moves)
  assert(edited.view === 'board')
  // The totals count cards beyond the loaded ones, so they shift by the difference: 60 + 2 - 3 =
  // 59 and 1 + 2 - 1 = 2. The card that came in stands after d.
  expect(edited.columns.map(({ tasks, total }) => `${titles(tasks)} ${total}`)).toEqual(['cb 59', 'da 2'])
})

test('a task without a due day leaves the calendar, but stays on the timeline while it has a start', () => {
  const days = {
    ...PLACE,
    window: { from: '2026-03-01', to: '2026-03-31', today: '2026-03-07' },
    tasks: [taskFixture('a', { startDay: '2026-03-02', dueDay: '2026-03-07' })],
    unscheduled: { total: 5, tasks: [] },
  }
  // Clearing the due day leaves the start day. The calendar needs a due day, so its unscheduled
  // total goes from 5 to 6, while the timeline keeps the bar and both its totals.
  const edits = drafts({ a: { dueDay: null } })
  const calendar = withEdits({ ...days, view: 'calendar', occurrences: [], narrowing: null }, edits, [])
  const timeline = withEdits({ ...days, view: 'timeline', totalBars: 1, dependencies: [] }, edits, [])
  expect(calendar).toMatchObject({ tasks: [], unscheduled: { total: 6 } })
  expect(timeline).toMatchObject({ tasks: [{ id: 'a' }], unscheduled: { total: 5 }, totalBars: 1 })
  expect(withoutTasks(timeline, new Set('a'))).toMatchObject({ tasks: [], totalBars: 0 })
})

test('descendants are hidden in any order', () => {
  // The grandchild comes before its parent, and that before a, so a single pass from front to back
  // that looks for parents already found would miss c.
  const tasks = [{ ...c, parentId: 'b' }, { ...b, parentId: 'a' }, a, taskFixture('d')]
  expect(hiddenWithSubtasks(tasks, new Set('a'))).toEqual(new Set('abc'))
})

// The first column is the order after a read during the drag; the order at pickup is 'abc' in each
// case. In 'bac' a already stands after b, and in 'ac' the anchor is gone, so neither leaves
// anything to save.
test.each([
  ['abc', 'a', 'b', { afterId: 'b' }],
  ['abc', 'c', 'b', { beforeId: 'b' }],
  ['abc', 'a', 'a', null],
  ['bac', 'a', 'b', null],
  ['ac', 'a', 'b', null],
])('with the column now %s, %s dropped on %s goes to %j', (now, taskId, overId, place) => {
  expect(dropPlace([...'abc'], [...now], taskId, overId)).toEqual(place)
})

// The landing has the same `place` in each case, which shows that it is spoken only when the card
// stays in its own column.
test.each([
  [null, 'A can’t be dropped here.', 'A was not moved.'],
  ['open', 'A will go above B.', 'A dropped above B.'],
  ['done', 'A will go to DONE.', 'A dropped in DONE.'],
])('a card over the column %s', (overColumnKey, target, drop) => {
  const landing = { title: 'A', fromColumnKey: 'open', overColumnKey, place: { side: 'above', next: 'B' } } as const
  const name = (key: string) => key.toUpperCase()
  expect([targetAnnouncement(landing, name), dropAnnouncement(landing, name)]).toEqual([target, drop])
})

test('only what may not have arrived can be sent again, and an add or a delete says that it may have', () => {
  const dates = { status: 'invalid', field: 'dates' } as const
  expect(saveFailure(dates)).toEqual({ message: TASKS_COPY.saveDatesRefused, canRetry: false })
  expect(saveFailure(dates, true).message).toBe(TASKS_COPY.addDatesRefused)
  expect(saveFailure(THROWN, true)).toEqual({ message: TASKS_COPY.addUnconfirmed, canRetry: true })
  // `isRefused` means that nothing was changed, so even an add gets the plain failure text instead
  // of the one that leaves its outcome open.
  expect(saveFailure({ ...THROWN, isRefused: true }, true).message).toBe(TASKS_COPY.saveFailed)
  expect(deleteFailure({ status: 'unavailable', retryAfterMs: null })).toBe(UNDO_COPY.deleteMaybe)
  expect(undoFailure({ status: 'not-undone', message: 'Changed since.' })).toBe('Changed since.')
})
