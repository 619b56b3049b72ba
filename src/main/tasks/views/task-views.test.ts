/*
 * Covers the views from both directions: how a request becomes a query, and how replies, refusals
 * and stored filters are read. The query and filter tests call plain functions, while the others
 * go through a service with prepared answers. Several fixtures deliberately hold more than a view
 * accepts, so that the tests show what is left out.
 */
import { expect, test } from 'vitest'
import { filtersFromParams, filtersToParams, type TaskNarrowing } from '../../../bridge/tasks/task-narrowing'
import type { TaskViewRequest } from '../../../bridge/tasks/task-view'
import { accepted, refused, tasksAnswering } from '../tasks-answering'
import { boardMoreQuery, viewQuery } from './view-queries'
import { boardReplySchema } from './view-replies'

const LIST = { spaceId: 's', folderId: 'f', listId: 'l' }
/**
 * With a list id the query names only the list; with null here it names the folder instead.
 */
const FOLDER = { ...LIST, listId: null }
const FOLDER_ID = '0f0d1c9e-1111-4111-8111-00000000000a'
const days = { from: '2026-03-02', to: '2026-03-08' }
const conditions = [{ field: 'priority', op: 'any_of', value: ['high'] }]
const NO_FILTERS = { status: [], assignee: [], due: null, folder: [] }
const narrowing: TaskNarrowing = { filters: { ...NO_FILTERS, status: ['open'] }, q: ' hall ', viewId: null }
/**
 * Offers every option at once, so each row below shows which of them its view picks.
 */
const everything = { conditions, days, narrowing, subtasks: 'expanded' } as const

// The calendar takes the days and the status filter but not the search text, and the timeline
// takes only the days. `subtasks` is sent for a list but not for a folder. A time zone accompanies
// conditions and the preset "today". When a saved view is named, empty filters are sent as empty
// strings; otherwise they are left out, as is a blank search.
test.each<[TaskViewRequest, object]>([
  [{ view: 'list', ...LIST, conditions: [] }, { listId: 'l' }],
  [
    { view: 'list', ...LIST, ...everything },
    { listId: 'l', conditions: JSON.stringify(conditions), subtasks: 'expanded', tz: expect.any(String) },
  ],
  [{ view: 'list', ...FOLDER, subtasks: 'expanded' }, { folderId: 'f' }],
  [
    { view: 'board', ...LIST, ...everything },
    { listId: 'l', conditions: JSON.stringify(conditions), status: 'open', q: ' hall ', tz: expect.any(String) },
  ],
  [
    { view: 'calendar', ...LIST, ...everything },
    { listId: 'l', ...days, status: 'open' },
  ],
  [
    { view: 'timeline', ...LIST, ...everything },
    { listId: 'l', ...days },
  ],
  [
    {
      view: 'board',
      ...LIST,
      narrowing: { filters: { ...NO_FILTERS, due: { kind: 'preset', preset: 'today' } }, q: ' ', viewId: 'v' },
    },
    { listId: 'l', status: '', assignee: '', folder: '', due: 'today', viewId: 'v', tz: expect.any(String) },
  ],
])('a view sends only what belongs to it (%#)', (request, query) => {
  expect(viewQuery(request)).toEqual({ spaceId: 's', ...query })
})

// The narrowing asks for "open" but the column is "done", and the column wins. Each cursor is
// prefixed with its list, so "1" for list a becomes "a:1".
test('a board page names its column, not the narrowed statuses, and one cursor per list', () => {
  const query = boardMoreQuery({ ...FOLDER, status: 'done', cursors: { a: '1', b: '2' }, narrowing })
  expect(query).toEqual({ spaceId: 's', folderId: 'f', status: 'done', cursor: ['a:1', 'b:2'], q: ' hall ' })
})

test('filters are read back as written, and what cannot be read is dropped', () => {
  const params = {
    status: 'open,in_progress',
    assignee: 'unassigned,user:u1',
    due: 'custom:2026-03-02..2026-03-08',
    folder: FOLDER_ID,
  }
  expect(filtersToParams(filtersFromParams(params))).toEqual(params)
  // The readable part survives: "x" is no folder id and is dropped, while the id in capitals is
  // kept in lowercase.
  expect(filtersFromParams({ folder: `x,${FOLDER_ID.toUpperCase()}` }).folder).toEqual([FOLDER_ID])
  // Three unreadable due filters: wrong case, a range without an end, and a range that ends before
  // it starts. The status and assignee beside them are unreadable too, so nothing remains.
  for (const due of ['TODAY', 'custom:2026-03-02', 'custom:2026-03-08..2026-03-02']) {
    expect(filtersFromParams({ status: 'To do', assignee: 'agent:a1', due })).toEqual(NO_FILTERS)
  }
})

test.each([
  [refused(404, null), 'not-available'],
  [refused(404, 'not_found'), 'not-found'],
  [refused(503, null), 'unavailable'],
  [refused(403, null), 'forbidden'],
])('a refused view (%#) is logged once', async (answer, status) => {
  const { tasks, logged, workspace } = tasksAnswering(answer)
  expect(await tasks.view({ view: 'list', ...LIST })).toMatchObject({ status })
  // Other parts log under their own prefixes, so only "tasks." entries are compared; the array
  // must match in length, which proves the single entry.
  expect(logged.filter(([event]) => event.startsWith('tasks.'))).toMatchObject([
    ['tasks.not_read', { route: 'tasks-list' }],
  ])
  // Polled because the workspace may be given up only after the view has answered. Of these
  // refusals, only the 403 does that.
  await expect.poll(() => workspace.get() === null).toBe(status === 'forbidden')
})

test('only the rows of a list carry pictures, and an occurrence without a day is dropped', async () => {
  const task = {
    ...{ id: 't', key: 'T-1', title: 'Measure', priority: 'none', position: 1, canEdit: true, canDelete: true },
    status: { key: 'open', label: 'To do' },
    assignee: { type: 'agent', id: 'a', name: 'Survey', avatarUrl: '/survey.png' },
    pictures: { total: 2, images: [{ id: 'p1', url: 'signed' }] },
  }
  const occurrence = { sourceTaskId: 't', title: 'Measure', priority: 'none' }
  // The answers are used in order: the first serves `listMore`, the second the calendar.
  const { tasks, logged } = tasksAnswering(
    accepted({ tasks: [task], nextCursor: null }),
    accepted({
      ...{ scope: LIST, lists: [], members: [], window: { ...days, today: days.from } },
      ...{ tasks: [task], unscheduled: { total: 0, tasks: [] } },
      occurrences: [
        { ...occurrence, id: 'o1', dueDate: null },
        { ...occurrence, id: 'o2', dueDate: '2026-03-03T00:00:00.000Z' },
      ],
    }),
  )
  expect(await tasks.listMore({ ...LIST, sectionListId: 'l', cursor: 'c' })).toMatchObject({
    tasks: [{ picture: 'picture of p1', pictureCount: 2, assignee: { agent: { picture: 'face at /survey.png' } } }],
  })
  // The same task had a picture in the list, so the null comes from the view and not from the
  // data. Of the occurrences, only o2 has a date, and its time is cut to the day.
  expect(await tasks.view({ view: 'calendar', ...LIST })).toMatchObject({
    data: { tasks: [{ picture: null }], occurrences: [{ id: 'o2', dueDay: '2026-03-03' }], narrowing: null },
  })
  // The single entry stems from o1, whose due date is null; leaving out the calendar's pictures
  // logs nothing.
  expect(logged).toEqual([['tasks.date_unreadable', { route: 'tasks-calendar' }]])
})

test('a column without further cards has no cursor', () => {
  // Parsing removes the null for "open", so a missing key is the one sign that a column has ended.
  expect(boardReplySchema.shape.nextCursors.parse({ open: null, done: '20' })).toEqual({ done: '20' })
})
