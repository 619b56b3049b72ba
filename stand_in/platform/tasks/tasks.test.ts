// The app's tasks service against the platform's routes.
import { afterEach, assert, beforeEach, expect, test } from 'vitest'
import type { BriefRequest } from '../../../src/bridge/tasks/brief'
import type { Task } from '../../../src/bridge/tasks/task'
import { PEOPLE, type Person } from '../company/people'
import { requestAs } from '../request-as'
import { type Platform, startPlatform } from '../start-platform'
import { placeNamed, tasksFor } from './tasks-for'

const { maren, noor, priya, tomasz, chloe, daniel } = PEOPLE

let platform: Platform
// The tests move, rename and share places in the stored records, so each one starts its own
// platform and sees nothing of the others' changes.
beforeEach(async () => {
  platform = await startPlatform({ plain: true })
})
afterEach(() => platform.stop())

/**
 * Each call signs in a new service, but all of them talk to the same platform, so what one person
 * writes another can read. It is a function because `platform` is replaced before each test.
 */
const as = (person: Person) => tasksFor(platform, person)
/**
 * Looks in the store itself, without access checks, so a test can get the id of a place that the
 * person may not see.
 */
const place = (name: string) => placeNamed(platform, name)

/** Each space with its folder rows, and with the lists that show directly under it. */
async function outline(person: Person) {
  const tree = await as(person).tree()
  assert(tree.status === 'ok')
  // A folder without a row gives way to the names of its lists, so folder and list names stand
  // mixed in one array, in the tree's order.
  const rows = tree.spaces.map(({ name, folders }) => [
    name,
    folders.flatMap((folder) => (folder.row ? folder.name : folder.lists.map((list) => list.name))),
  ])
  return Object.fromEntries(rows)
}

test('people see only what they may, and the rest is not found', async () => {
  expect(Object.keys(await outline(maren))).toEqual(['Projects', 'Studio', 'Handbook', 'Leadership'])
  expect(Object.keys(await outline(priya))).toEqual(['Projects', 'Studio', 'Handbook'])
  // The same spot in two people's trees: daniel sees the folder Finance, while priya, who has no
  // way into the folder, sees a list there directly.
  expect((await outline(daniel)).Studio).toEqual(['Finance', 'Instruments', 'Office'])
  expect((await outline(priya)).Studio).toEqual(['Expense claims', 'Instruments', 'Office'])
  expect(await outline(chloe)).toEqual({ Projects: ['Main hall'] })

  for (const name of ['Hiring', 'Finance', 'Invoices', 'Moving day']) {
    expect(await as(priya).view({ view: 'list', ...place(name).scope })).toEqual({ status: 'not-found' })
  }
  // Refused, not missing: priya can see this list, but her role is too low to rename it or add to
  // it.
  expect(await as(priya).rename(place('First week'), 'Mine')).toEqual({ status: 'refused' })
  expect(await as(priya).view({ view: 'list', ...place('First week').scope })).toMatchObject({
    data: { lists: [{ canAdd: false }] },
  })
})

// Asks the route directly and searches the raw answer, since the views hold their people in
// different places.
test.each(['table', 'workload', 'list'])('a task can be given to "Vemra" in the %s', async (view) => {
  const { spaceId, listId } = place('Main hall').scope
  const path = `/api/desktop/tasks/views/${view}?spaceId=${spaceId}&listId=${listId}`
  expect(JSON.stringify(await requestAs(platform, maren, 'GET', path))).toContain('"label":"Vemra"')
})

test('a list pages to its end with every task once', async () => {
  const { id, scope } = place('Seat measurements')
  const first = await as(priya).view({ view: 'list', ...scope })
  assert(first.status === 'ok' && first.data.view === 'list' && first.data.sections[0])
  const { tasks, nextCursor, categoryTotals = {} } = first.data.sections[0]
  const all: Task[] = [...tasks]
  // The cursor moves on inside the loop, and null marks the last page.
  for (let cursor = nextCursor; cursor !== null; ) {
    const page = await as(priya).listMore({ ...scope, sectionListId: id, cursor })
    assert(page.status === 'ok')
    all.push(...page.tasks)
    cursor = page.nextCursor
  }
  // Both numbers are needed: a task that came twice while another was left out would give 300 and
  // 299.
  expect([all.length, new Set(all.map((task) => task.id)).size]).toEqual([300, 300])
  // The total came with the first page, yet has to count the done tasks of all pages.
  expect(categoryTotals.done).toBe(all.filter(({ status }) => status.done).length)
  expect(await as(priya).listMore({ ...scope, sectionListId: id, cursor: 'x' })).toEqual({ status: 'cursor-gone' })
})

test.each(['Seat measurements', 'Harbour Hall'])('every column of the board of %s pages to its total', async (name) => {
  const { scope } = place(name)
  const board = await as(priya).view({ view: 'board', ...scope })
  assert(board.status === 'ok' && board.data.view === 'board')
  for (const { status, total, ...column } of board.data.columns) {
    const ids = column.tasks.map(({ id }) => id)
    // A column has a set of cursors instead of one, and an empty set means that it is at its end.
    // A column that fits in the first answer skips the loop.
    for (let { cursors } = column; Object.keys(cursors).length > 0; ) {
      const page = await as(priya).boardMore({ ...scope, status: status.key, cursors })
      assert(page.status === 'ok')
      ids.push(...page.tasks.map(({ id }) => id))
      cursors = page.cursors
    }
    expect([ids.length, new Set(ids).size]).toEqual([total, total])
  }
})

test.each(['calendar', 'timeline'] as const)('the %s has tasks that are due today', async (view) => {
  const answer = await as(priya).view({ view, ...place('Main hall').scope })
  assert(answer.status === 'ok' && answer.data.view === view)
  // Today is taken from the answer's own window, so the test doesn't depend on the clock or time
  // zone of the machine.
  expect(answer.data.tasks.map(({ dueDay }) => dueDay)).toContain(answer.data.window.today)
  expect(answer.data.unscheduled.total).toBe(1)
})

test('folders and lists move beside the neighbour that is named', async () => {
  const tasks = as(maren)
  await tasks.moveFolder(place('Kiyose Library').id, place('Studio').id, { beforeId: place('Finance').id })
  await tasks.reorderInTree({ kind: 'list', id: place('Instruments').id }, { afterId: place('Office').id })
  // Finance has no row for maren, but still works as a neighbour: Kiyose Library lands before it,
  // and so before Expense claims, which shows in its place.
  expect((await outline(maren)).Studio).toEqual(['Kiyose Library', 'Expense claims', 'Office', 'Instruments'])
  const elsewhere = { afterId: place('Tenders').id }
  expect(await tasks.moveList(place('Office').id, place('Harbour Hall').id, elsewhere)).toEqual({ status: 'try-again' })
})

test('a space whose name was taken meanwhile is restored under another, with its new initial', async () => {
  const tasks = as(maren)
  const { id } = place('Office move')
  // Differs from the archived space's name only in case, and that is enough for the name to count
  // as taken.
  await tasks.createSpace({ name: 'office MOVE', swatch: null, defaultRole: 'member', isPrivate: false })
  // The name is already taken here, yet priya hears only that she is refused: the role is checked
  // before the name.
  expect(await as(priya).restoreSpace(id)).toEqual({ status: 'refused' })
  expect(await tasks.restoreSpace(id)).toEqual({ status: 'name-taken' })
  expect(await tasks.restoreSpace(id, 'The move')).toEqual({ status: 'ok' })
  // The id stays the same, while the letter follows the new name, from "Office move" to "The
  // move".
  expect(await tasks.tree()).toMatchObject({
    spaces: expect.arrayContaining([expect.objectContaining({ id, letter: 'T' })]),
  })
})

test('sharing opens a place, and keeps a lead', async () => {
  expect(await as(noor).addMember(place('Hiring'), { userId: tomasz.id }, 'viewer')).toEqual({ status: 'refused' })
  expect(await as(maren).addMember(place('Hiring'), { email: tomasz.email }, 'viewer')).toEqual({ status: 'ok' })
  // Being added to one list is enough for the space above it to show, with nothing else in it.
  expect((await outline(tomasz)).Leadership).toEqual(['Hiring'])
  expect(await as(maren).removeMember(place('Leadership'), maren.id)).toEqual({ status: 'last-lead' })
  expect(await as(maren).setMemberRole(place('Projects'), maren.id, 'viewer')).toEqual({ status: 'not-self' })

  const { id } = place('Main hall')
  expect(await as(maren).inviteGuest(id, priya.email)).toEqual({ status: 'already-member' })
  const before = await as(maren).listGuests(id)
  assert(before.status === 'ok')
  // An invitation that was taken up is removed by its user, and one that is still open by its own
  // id.
  for (const { id: invitationId, userId } of before.guests) {
    await as(maren).removeGuest(id, userId ? { userId } : { invitationId })
  }
  await as(maren).inviteGuest(id, 'new@example.org')
  // `toMatchObject` compares the length of arrays, so this holds only because the earlier guests
  // were removed first.
  expect(await as(maren).listGuests(id)).toMatchObject({ guests: [{ email: 'new@example.org', pending: true }] })
})

// A space, a folder and a list, since each kind of place has a brief.
test.each(['Projects', 'Harbour Hall', 'Main hall'])(
  'the brief of %s refuses a stale save, folds saves into one revision, and restores',
  async (name) => {
    const { kind, id: placeId } = place(name)
    // Hands back the parsed body whatever the route decided, so a conflict can be read in the same
    // way as a success.
    async function ask(action: BriefRequest['action'], body: object | null, revisionId: string | null = null) {
      const answer = await as(priya).briefRequest({
        kind,
        placeId,
        action,
        revisionId,
        body: body && JSON.stringify(body),
      })
      assert(answer.kind === 'answer')
      return JSON.parse(answer.body ?? '')
    }
    const opened = await as(priya).brief({ kind, placeId })
    assert(opened.status === 'ok')
    const first = await ask('save', { contentMarkdown: 'One', baseLastEditedAt: opened.brief.lastEditedAt })
    expect(first.brief.marks).toEqual([])
    const baseLastEditedAt = first.brief.lastEditedAt
    const { lastEditedAt } = (await ask('save', { contentMarkdown: 'Two', baseLastEditedAt })).brief
    // Sends the base that the save of "Two" has already used up. The conflict names the time of
    // that later save, which the restore below then has to give.
    expect(await ask('save', { contentMarkdown: 'Stale', baseLastEditedAt })).toMatchObject({
      error: 'conflict',
      serverLastEditedAt: lastEditedAt,
    })

    const { contentMarkdown, marks } = opened.brief
    // Newest first. The saves of "One" and "Two" share revision 0, so revision 1 is the brief as
    // it was opened; without the folding, "One" would stand here and the next check would fail.
    const { id } = (await ask('revisions', null)).revisions[1]
    expect(await ask('revision', null, id)).toMatchObject({ revision: { contentMarkdown, isCurrent: false } })
    // The marks have to come back with the text, although the saves in between had left none.
    expect(await ask('restore', { expectedLastEditedAt: lastEditedAt }, id)).toMatchObject({
      status: 'restored',
      brief: { contentMarkdown, marks },
    })
  },
)
