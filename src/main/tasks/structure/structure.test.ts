/*
 * Runs the tasks service against prepared answers and checks both ends of it: the route and body
 * that a structure call sends, and the status or tree that comes out of a reply. Each case builds
 * its own service, so recorded requests, log entries and the chosen workspace never carry over to
 * the next one.
 */
import { expect, test } from 'vitest'
import { accepted, refused, tasksAnswering } from '../tasks-answering'

type Tasks = ReturnType<typeof tasksAnswering>['tasks']
type Run = (tasks: Tasks) => Promise<unknown>

const LIST = { kind: 'list', id: 'l' } as const
/**
 * One body serves every row of the first table: the id stands at the top and also under `space`
 * and `client`, so calls that read differently shaped replies can all end in "ok".
 */
const ANY_PLACE = accepted({ id: 'new', space: { id: 'new' }, client: { id: 'new' } })

// The icon comes from the name: " école" skips the space and gives "É", and "🎻 Hall" gives the
// whole emoji. A null swatch adds no colour when a space is created, but `recolor` must send the
// null, since that is what clears the colour.
test.each<[string, Run, object]>([
  [
    'POST spaces',
    (tasks) => tasks.createSpace({ name: ' école', swatch: null, defaultRole: 'member', isPrivate: false }),
    { name: ' école', icon: 'É' },
  ],
  [
    'POST spaces',
    (tasks) => tasks.createSpace({ name: '🎻 Hall', swatch: 'red', defaultRole: 'viewer', isPrivate: true }),
    { name: '🎻 Hall', icon: '🎻', color: '#b42318', defaultMemberRole: 'viewer', isPrivate: true },
  ],
  [
    'POST lists',
    (tasks) => tasks.createList({ spaceId: 's', folderId: 'f', name: 'A' }),
    { name: 'A', agencyClientId: 'f' },
  ],
  ['POST folders/f/move', (tasks) => tasks.moveFolder('f', 's', null), { spaceId: 's' }],
  ['PATCH folders/f', (tasks) => tasks.recolor({ kind: 'folder', id: 'f' }, null), { color: null }],
  ['PATCH lists/..%2Ftree', (tasks) => tasks.rename({ kind: 'list', id: '../tree' }, 'A'), { name: 'A' }],
])('%s (%#)', async (route, run, body) => {
  const { tasks, sent } = tasksAnswering(ANY_PLACE)
  expect(await run(tasks)).toMatchObject({ status: 'ok' })
  expect(`${sent[0]?.method} ${sent[0]?.path.replace('/api/desktop/tasks/', '')}`).toBe(route)
  expect(sent[0]?.body).toEqual(body)
})

// Percent-encoding leaves dots as they are, and a URL resolves "." and ".." as steps in the path.
// Such ids therefore have to be rejected, whereas "../tree" above becomes one harmless segment
// once its slash is encoded.
test.each<Run>([
  (tasks) => tasks.remove({ kind: 'list', id: '..' }),
  (tasks) => tasks.members({ kind: 'space', id: '.' }),
  (tasks) => tasks.removeMember(LIST, '..'),
  (tasks) => tasks.brief({ kind: 'list', placeId: '..' }),
])('an id that would reach another route is never sent (%#)', async (run) => {
  const { tasks, sent } = tasksAnswering(ANY_PLACE)
  // The async wrapper turns an error thrown before any promise exists into a rejection, so either
  // way of failing is caught.
  await expect(async () => run(tasks)).rejects.toThrow('Not an id')
  expect(sent).toEqual([])
})

// The code can outweigh the status: a 404 without a code means that the route is unknown, while a
// 410 with "list_not_found" means that the place is gone.
test.each<[string, Run, number, string | null]>([
  ['refused', (tasks) => tasks.rename(LIST, 'A'), 403, 'forbidden'],
  ['not-available', (tasks) => tasks.rename(LIST, 'A'), 404, null],
  ['not-found', (tasks) => tasks.rename(LIST, 'A'), 410, 'list_not_found'],
  ['try-again', (tasks) => tasks.moveList('l', 'f', null), 409, 'sort_order_collision'],
  ['changed-meanwhile', (tasks) => tasks.restoreList('l'), 409, 'changed_meanwhile'],
  ['already-member', (tasks) => tasks.addMember(LIST, { userId: 'u' }, 'member'), 409, 'already_member'],
])('a write answers %s and keeps the workspace', async (word, run, status, code) => {
  const { tasks, logged, workspace } = tasksAnswering(refused(status, code))
  expect(await run(tasks)).toEqual({ status: word })
  expect(logged).toMatchObject([['tasks.not_saved', { status, code }]])
  // Even the 403 case must leave the workspace chosen: a refused write concerns one place.
  expect(workspace.get()).not.toBeNull()
})

test('a "not_found" means no guests for this list, and no tree on this server', async () => {
  const { tasks } = tasksAnswering(refused(404, 'not_found'))
  expect(await tasks.listGuests('l')).toEqual({ status: 'off' })
  expect(await tasks.tree()).toEqual({ status: 'not-available' })
})

test('a place that can’t be read costs the tree only itself', async () => {
  const lists = [{ id: 'l' }, { id: 'm', name: 'Hall' }]
  const spaces = [
    { id: 's', name: 'S', folders: [{ id: 'f', name: 'F', lists }] },
    { id: 't', name: null },
  ]
  const { tasks } = tasksAnswering(accepted({ spaces }))
  // Arrays have to match in length too, so this also proves that list "l", which has no name, and
  // space "t", whose name is null, were dropped.
  expect(await tasks.tree()).toMatchObject({ spaces: [{ id: 's', folders: [{ lists: [{ id: 'm' }] }] }] })
})

test('a space was archived on the day that the server wrote', async () => {
  // The first time is already 07:30 on 8 March in UTC. Expecting the 7th shows that the day is
  // taken as written, without conversion to another zone.
  const spaces = ['2026-03-07T23:30:00-08:00', 'last week', null].map((at) => ({ id: 's', name: 'S', archivedAt: at }))
  expect(await tasksAnswering(accepted({ spaces })).tasks.archivedSpaces()).toMatchObject({
    spaces: [{ archivedDay: '2026-03-07' }, { archivedDay: null }, { archivedDay: null }],
  })
})
