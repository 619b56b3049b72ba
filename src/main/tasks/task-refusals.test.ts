// The refusals that the local platform never gives: an older server's, and those of routes that it lacks.
import { expect, test } from 'vitest'
import type { ApiAnswer } from '../backend/api/api-answer'
import { accepted, refused, tasksAnswering } from './tasks-answering'
import { newStatusKey } from './writes/create-status-changes'

type Run = (tasks: ReturnType<typeof tasksAnswering>['tasks']) => Promise<unknown>

/**
 * A scope of a whole space: folder and list are null, not absent.
 */
const SCOPE = { spaceId: 's', folderId: null, listId: null }
/**
 * Has no `group` or `density`, so the saved view cases can supply them. An unknown "new" or a
 * missing value is read as "status" and "comfortable", and a missing `sort` as null, while a view
 * with `v: 2` is given up as a whole and yields `saved: null`.
 */
const LAYOUT = { v: 1, sort: null, conditions: [], subtasks: 'collapsed', hiddenColumns: [], columnOrder: [] }
/**
 * Has no `value`, as a condition that only asks whether a field is set needs none; it is read back
 * with `value: null`.
 */
const IS_SET = { field: 'due', op: 'set' }
/**
 * This one answer is interpreted by what the call had sent. With `isMilestone` or `estimateMs` in
 * the request it becomes "not-available"; with only a start day to blame, it becomes "invalid" for
 * the dates.
 */
const INVALID_BODY = refused(400, 'invalid_body')
/**
 * Carries a start day on purpose: the milestone case then shows that the newer field is considered
 * before the dates.
 */
const NEW = { listId: 'l', title: 'A', startDay: '2026-03-07' }

// biome-ignore format: one case per line
test.each<[Run, ApiAnswer, object]>([
  [(tasks) => tasks.create({ ...NEW, isMilestone: true }), INVALID_BODY, { status: 'not-available' }],
  [(tasks) => tasks.create(NEW), INVALID_BODY, { status: 'invalid', field: 'dates' }],
  [(tasks) => tasks.update('t', { estimateMs: null }), INVALID_BODY, { status: 'not-available' }],
  [(tasks) => tasks.update('t', { startDay: '2026-03-07' }), INVALID_BODY, { status: 'invalid', field: 'dates' }],
  [(tasks) => tasks.update('t', { fields: {} }), refused(400, 'invalid_custom_fields', { message: 'No' }), { status: 'field-refused', message: 'No' }],
  [(tasks) => tasks.place('t', { afterId: 'u' }), accepted({ task: null, changeId: 'c' }), { status: 'not-placed' }],
  [(tasks) => tasks.place('t', { afterId: 'u' }), accepted({ task: null, changeId: null }), { status: 'ok', task: null }],
  [(tasks) => tasks.deleteTask('t', null), refused(405, null), { status: 'not-available' }],
  [(tasks) => tasks.detail('t'), refused(405, null), { status: 'not-available' }],
  [(tasks) => tasks.addableLists(), refused(404, 'not_found'), { status: 'not-available' }],
  [(tasks) => tasks.bulkMove({ restore: [] }), refused(409, 'bulk_move_partial'), { status: 'partial', notPutBackIds: [] }],
  [(tasks) => tasks.removeTime('t', 'e'), refused(404, 'entry_not_found'), { status: 'entry-gone' }],
  [(tasks) => tasks.history('t', null), refused(404, 'issue_not_found'), { status: 'not-found' }],
  [(tasks) => tasks.history('t', null), refused(404, 'not_found'), { status: 'not-available' }],
  [(tasks) => tasks.follow('t', 'u'), refused(400, 'invalid_follower', { message: 'No' }), { status: 'not-linked', message: 'No' }],
  [(tasks) => tasks.unshare('t', 's'), accepted(null), { status: 'ok', publicLink: null }],
  [(tasks) => tasks.savedListView(SCOPE), accepted({ view: { v: 2 }, updatedAt: 'x' }), { status: 'ok', saved: null }],
  [(tasks) => tasks.savedListView(SCOPE), accepted({ view: { ...LAYOUT, group: 'new', density: 'new' }, updatedAt: 'x' }), { status: 'ok', saved: { view: { ...LAYOUT, group: 'status', density: 'comfortable' }, updatedAt: 'x' } }],
  [(tasks) => tasks.savedListView(SCOPE), accepted({ view: { ...LAYOUT, sort: undefined, conditions: [IS_SET] }, updatedAt: 'x' }), { status: 'ok', saved: { view: { ...LAYOUT, conditions: [{ ...IS_SET, value: null }], group: 'status', density: 'comfortable' }, updatedAt: 'x' } }],
  [(tasks) => tasks.restoreTimelineVersion(SCOPE, 'v', 3), refused(400, null), { status: 'current' }],
  [(tasks) => tasks.restoreTimelineVersion(SCOPE, 'v', 3), refused(409, 'any'), { status: 'changed-since' }],
])('case %#: %s', async (run, answer, expected) => {
  // The whole result is compared, so an additional defined field fails the case. Some rows differ
  // in a single detail: a null task with change id "c" was not placed, but with a null change id
  // the call is "ok"; a 404 for the history means a missing task only with the code
  // "issue_not_found".
  expect(await run(tasksAnswering(answer).tasks)).toEqual(expected)
})

test('"blocked by" is written as the other task\'s "blocks", and read back', async () => {
  // The source is in capitals while the calls below use "other", so the direction can only be
  // recognised if ids are compared without regard to case.
  const links = [{ id: 'k', linkType: 'blocks', sourceIssueId: 'OTHER' }]
  const { tasks, sent } = tasksAnswering(accepted({ links }))
  await tasks.addLink('mine', 'other', 'blocked-by')
  // The two tasks swap roles: the request goes to the links of "other" and names "mine" as its
  // target.
  expect(sent[0]).toMatchObject({ path: '/api/desktop/tasks/other/links', body: { targetIssueId: 'mine' } })
  // The same link is read from both ends. Seen from "mine", which is not the source, "blocks"
  // turns into "blocked-by"; `other` is null because the reply holds no details of that task.
  expect(await tasks.links('mine')).toMatchObject({ data: [{ kind: 'blocked-by', other: null }] })
  expect(await tasks.links('other')).toMatchObject({ data: [{ kind: 'blocks' }] })
})

// A name is trimmed, lowercased and joined with underscores; "Ü" leaves nothing usable, so the
// number 2 supplies "status_2". Taken keys get the next free suffix. A key has at most 40
// characters: 41 letters are cut to 40, and as that key is taken, 38 letters plus "-2" make 40
// again.
test.each([
  [' On Hold ', [], 'on_hold'],
  ['Ü', [], 'status_2'],
  ['a', ['a', 'a-2'], 'a-3'],
  ['a'.repeat(41), ['a'.repeat(40)], `${'a'.repeat(38)}-2`],
])('the key of the new status "%s"', (name, taken, key) => {
  expect(newStatusKey(name, 2, new Set(taken))).toBe(key)
})
