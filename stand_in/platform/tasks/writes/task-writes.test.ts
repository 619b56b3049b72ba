// The app's task writes against the platform's routes.
import { afterEach, assert, beforeEach, expect, test } from 'vitest'
import { PEOPLE, type Person } from '../../company/people'
import { type Platform, startPlatform } from '../../start-platform'
import { customFieldsJson } from '../task-json'
import { placeNamed, tasksFor, taskTitled } from '../tasks-for'

/**
 * Their rights differ, and the tests lean on it: Maren may write to the lists used here, Chloe
 * sees 'Main hall' but may not write to it, and Tomasz doesn't see the hiring list.
 */
const { maren, chloe, tomasz } = PEOPLE
const ECHO = 'Find the late echo under the balcony'
const ORGAN = 'Ask whether the organ stays where it is'

let platform: Platform
// Each test starts its own platform, so tasks that one test adds, moves or deletes can't change
// what another finds.
beforeEach(async () => {
  platform = await startPlatform({ plain: true })
})
afterEach(() => platform.stop())

const as = (person: Person) => tasksFor(platform, person)
const place = (name: string) => placeNamed(platform, name)
const task = (title: string) => taskTitled(platform, title)

/**
 * Fails the test unless the answer is 'ok', and narrows its type so that callers can read the data
 * without a check of their own.
 */
async function ok<Answer extends { readonly status: string }>(asked: Promise<Answer>) {
  const answer = await asked
  assert.equal(answer.status, 'ok')
  return answer as Extract<Answer, { status: 'ok' }> // Checked above.
}

async function titlesIn(name: string) {
  const { data } = await ok(as(maren).view({ ...place(name).scope, view: 'list' }))
  // The data is a union over the kinds of view, and this narrows it to the one with sections.
  assert(data.view === 'list')
  return data.sections.flatMap(({ tasks }) => tasks.map(({ title }) => title))
}

test('on the board of a folder, a card keeps its place beside a card of another list', async () => {
  async function toDo() {
    const { data } = await ok(as(maren).view({ ...place('Harbour Hall').scope, view: 'board' }))
    assert(data.view === 'board')
    // Only the first column is read, so both cards of the test below must stand in it.
    return data.columns[0]?.tasks ?? []
  }
  // A card from another list is needed, as the test is about an order that crosses lists.
  const other = (await toDo()).find(({ listId }) => listId !== place('Main hall').id)
  assert(other)
  await ok(as(maren).place(task(ORGAN).id, { afterId: other.id }))
  const ids = (await toDo()).map(({ id }) => id)
  // The moved card must come directly after its anchor, not just somewhere below it.
  expect(ids[ids.indexOf(other.id) + 1]).toBe(task(ORGAN).id)
})

test('a task is added, found, changed, moved and deleted, and every write moves the change mark', async () => {
  const tasks = as(maren)
  const hall = place('Main hall')
  const marks = new Set<unknown>()
  // Wraps a write and checks the list's mark after it. The mark must differ from those after all
  // earlier writes, which is why they are kept in a set.
  async function write<Answer extends { readonly status: string }>(asked: Promise<Answer>) {
    const answer = await ok(asked)
    const mark = (await ok(tasks.listChanges([hall.id]))).marks[hall.id]
    expect(marks).not.toContain(mark)
    // A second read without a write in between must give the same mark, or reading alone would
    // look like a change.
    expect((await ok(tasks.listChanges([hall.id]))).marks[hall.id]).toBe(mark)
    marks.add(mark)
    return answer
  }

  const added = await write(tasks.create({ listId: hall.id, title: 'Tune the canopy', dueDay: '2027-03-07' }))
  const { id } = added.task
  expect(added.task).toMatchObject({ dueDay: '2027-03-07', status: { key: 'open' } })
  // The words are in another order and case than in the title, and the search must still find it.
  const found = await ok(tasks.searchTasks(hall.scope.spaceId, 'CANOPY tune'))
  expect(found.tasks).toMatchObject([{ id, listName: 'Main hall', parentId: null }])

  const { agents, manager } = platform.company
  // Takes one ordinary agent and then the manager, which company.agents doesn't include. The
  // status is 'done' in both rounds, so only the first round changes it, as the history below
  // shows.
  for (const agent of [...agents.slice(0, 1), manager]) {
    const toAgent = await write(tasks.update(id, { assigneeAgentId: agent.id, status: 'done' }))
    expect(toAgent.task.assignee).toMatchObject({ id: agent.id, name: agent.name, agent: {} })
  }
  const toPerson = await write(tasks.update(id, { assigneeId: tomasz.id }))
  // An exact match, so no agent key may be left over from the assignee before.
  expect(toPerson.task.assignee).toEqual({ id: tomasz.id, name: tomasz.name })

  const subtask = await write(tasks.addSubtask(id, { title: 'Hang it' }))
  // The time is given as a day only and comes back as noon UTC on that day.
  await write(tasks.addTime(id, { durationMs: 60_000, startedOn: '2027-03-01' }))
  expect((await ok(tasks.detail(id))).detail).toMatchObject({
    subtasks: { [id]: [{ title: 'Hang it' }] },
    time: { totalMs: 60_000, entries: [{ startedAt: '2027-03-01T12:00:00.000Z', userName: maren.name }] },
  })

  // The two lists have different statuses: the task was 'done' and becomes 'won' in 'Tenders'. Its
  // subtask has to move along with it.
  await write(tasks.moveTask(id, place('Tenders').id))
  expect(task('Tune the canopy').status).toBe('won')
  expect(task('Hang it').list.name).toBe('Tenders')
  const { entries } = await ok(tasks.history(id, null))
  // Newest first. From the bottom: the add, the first agent together with 'done', the manager,
  // Tomasz, the logged minute and the move. The added subtask leaves no entry in its parent's
  // history.
  expect(entries.map(({ fieldName }) => fieldName)).toEqual([
    'List',
    'Time',
    'Assignee',
    'Assignee',
    'Status, Assignee',
    'Created',
  ])

  await ok(tasks.deleteTask(id, null))
  // Deleting a task that is already gone still counts as 'ok' for the app.
  await ok(tasks.deleteTask(id, null))
  // The subtask was never deleted by itself, so this shows that it went with its parent.
  expect(await tasks.detail(subtask.task.id)).toEqual({ status: 'not-found' })
})

test('rights, statuses, people, dates and field rules are enforced', async () => {
  const { id, list } = task(ECHO)
  const progress = list.fields.find(({ name }) => name === 'Progress')?.id ?? ''
  const hiring = task('Plan the first month of Mateus')
  const synced = task(ECHO).timeEntries.find((entry) => entry.synced)?.id ?? ''
  const tasks = as(maren)

  // Chloe can see the task, so she is told 'refused'. Tomasz can't see the hiring task, so for him
  // it is 'not-found', and its list is no valid target for a move.
  expect(await as(chloe).update(id, { title: 'Mine' })).toEqual({ status: 'refused' })
  expect(await as(chloe).deleteTask(id, null)).toEqual({ status: 'refused' })
  expect(await as(tomasz).detail(hiring.id)).toEqual({ status: 'not-found' })
  expect(await as(tomasz).moveTask(id, hiring.list.id)).toEqual({ status: 'invalid-list' })
  // 'won' is a status of 'Tenders' and not of this task's list.
  expect(await tasks.update(id, { status: 'won' })).toEqual({ status: 'invalid', field: 'status' })
  // Tomasz can't be given a task that he can't see, even by someone who can.
  expect(await tasks.update(hiring.id, { assigneeId: tomasz.id })).toEqual({ status: 'invalid', field: 'assignee' })
  // Only the due day is sent, so the refusal comes from comparing it with the start day that the
  // task already has.
  expect(await tasks.update(id, { dueDay: '2001-01-01' })).toEqual({ status: 'invalid', field: 'dates' })
  expect(await tasks.update(id, { fields: { [progress]: 101 } })).toMatchObject({ status: 'field-refused' })
  const budget = list.fields.find(({ name }) => name === 'Budget')?.id ?? ''
  const pay = (currency: string) => tasks.update(id, { fields: { [budget]: { amount: 5, currency } } })
  // The budget is in EUR. An amount in USD isn't cut down to a bare number, so it fails the
  // field's check, while the same amount in EUR is stored.
  expect([await pay('USD'), await pay('EUR')]).toMatchObject([{ status: 'field-refused' }, { status: 'ok' }])
  const model = list.fields.find(({ name }) => name === 'Model')?.id ?? ''
  await ok(tasks.update(id, { fields: { [model]: { url: 'PRJ-8' } } }))
  // The store holds the link bare, and the JSON for the app wraps it in an object again.
  expect([task(ECHO).fields[model], customFieldsJson(task(ECHO))[model]]).toEqual(['PRJ-8', { url: 'PRJ-8' }])
  expect(await tasks.removeTime(id, synced)).toMatchObject({ status: 'synced' })
  expect(await tasks.addField(list.id, { name: 'phase', type: 'text' })).toMatchObject({ field: 'name' })
})

test('a change is undone once, and not after its field has changed again', async () => {
  const tasks = as(maren)
  const { id } = task(ORGAN)
  const renamed = await ok(tasks.update(id, { title: 'Organ' }))
  const raised = await ok(tasks.update(id, { priority: 'high' }))
  // Changes the priority a second time, so the undo of 'high' must be refused, while the title
  // hasn't changed since its own change.
  await ok(tasks.update(id, { priority: 'low' }))

  expect(await tasks.undo(id, raised.changeId ?? '')).toMatchObject({ status: 'not-undone' })
  // Undo puts back just the field of its change: the title returns, and the later priority 'low'
  // stays.
  expect((await ok(tasks.undo(id, renamed.changeId ?? ''))).task).toMatchObject({ title: ORGAN, priority: 'low' })
  // The title is already back, and a second undo of the same change must not go through.
  expect(await tasks.undo(id, renamed.changeId ?? '')).toMatchObject({ status: 'not-undone' })
})

test('a bulk update reports what it left, and its undo leaves what changed since', async () => {
  const tasks = as(maren)
  const [echo, report, tender] = [ECHO, 'First report from the site measurements', 'Courtrooms, Ghent'].map(task)
  assert(echo && report && tender)
  const patch = { status: 'done', assigneeUserId: maren.id }
  const { updated, failed } = await ok(
    tasks.bulkUpdate({ updates: [echo, report, tender].map(({ id }) => ({ id, patch })) }),
  )
  // 'done' isn't a status in the tender's list, so that update is left out and the other two still
  // go through.
  expect(failed).toEqual([{ id: tender.id, reason: 'invalid' }])

  // Changes one of the updated tasks again, so that its values no longer match what the bulk
  // update left behind.
  await ok(tasks.update(echo.id, { status: 'open' }))
  // Each undo carries the values to put back and those that it expects to find. Echo is 'open'
  // where 'done' is expected, so it is left alone with the reason 'changed'.
  const updates = updated.map(({ id, previous, current }) => ({ id, patch: previous, expected: current }))
  expect((await ok(tasks.bulkUpdate({ updates, undo: true }))).failed).toEqual([{ id: echo.id, reason: 'changed' }])
  expect(report).toMatchObject({ status: 'in_progress', assignee: { type: 'agent' } })
})

test('tasks are placed, moved together and put back', async () => {
  const tasks = as(maren)
  const before = await titlesIn('Main hall')
  const ids = [ORGAN, ECHO].map((title) => task(title).id)

  const target = { listId: place('Tenders').id }
  const { moved } = await ok(tasks.bulkMove({ ids, target, beforeId: task('Courtrooms, Ghent').id }))
  // One task of 'Tenders' stands ahead of the anchor, so the slice starts at 1. The moved tasks
  // keep the order of the ids sent.
  expect((await titlesIn('Tenders')).slice(1, 4)).toEqual([ORGAN, ECHO, 'Courtrooms, Ghent'])
  // Each task goes back by its own previous place, and the whole order of the list must be as
  // before, not just its members.
  await ok(tasks.bulkMove({ restore: moved.map(({ id, previous }) => ({ id, ...previous })) }))
  expect(await titlesIn('Main hall')).toEqual(before)

  await ok(tasks.place(task(ORGAN).id, { beforeId: task(ECHO).id }))
  expect((await titlesIn('Main hall'))[0]).toBe(ORGAN)
  // The anchor belongs to another list. The task stays in 'Main hall' and comes last there, so the
  // order is shared between lists.
  await ok(tasks.place(task(ORGAN).id, { afterId: task('Courtrooms, Ghent').id }))
  expect((await titlesIn('Main hall')).at(-1)).toBe(ORGAN)
  // aboveId names the task that ends up above the moved one, so ORGAN comes second, after ECHO.
  await ok(tasks.reorder(task(ORGAN).id, { listId: place('Main hall').id, placement: 'flat', aboveId: task(ECHO).id }))
  expect((await titlesIn('Main hall'))[1]).toBe(ORGAN)
})

test('whoever lost the whole workspace isn’t told that they can view the list', async () => {
  const { company } = platform
  const { membershipsOf, workspaces } = company
  const moon = { listId: place('Main hall').id, title: 'Hang the moon' }
  // The counterpart to the case below: Chloe still has the workspace and lacks only the right to
  // write, which gives 'refused'.
  expect(await as(chloe).create(moon)).toEqual({ status: 'refused' })

  // Calls the function taken out of the company above. Reading it from the company at this point
  // would make the replacement call itself without end.
  const remaining: typeof membershipsOf = (person) =>
    membershipsOf(person).filter(({ workspace }) => workspace.id !== workspaces.tidewell.id)
  // Replaces the function on the running platform's own company, so Maren loses the workspace from
  // here on.
  Object.assign(company, { membershipsOf: remaining })
  const tasks = as(maren)
  tasks.setActive(true)
  expect(await tasks.create(moon)).toEqual({ status: 'forbidden' })
})

test('a new set of statuses asks where the tasks of removed ones go', async () => {
  const tasks = as(maren)
  const { id } = place('Tenders')
  const kept = (key: string) => ({ key, label: key, color: null })
  // A null key asks for a new column. Its label has stray spaces, which must be gone from the
  // label and the key in the answer. The statuses 'writing', 'submitted' and 'lost' are left out
  // and so removed.
  const columns = [kept('won'), { key: null, label: ' On  hold ', color: null }, kept('spotted')]
  const { list } = task('Courtrooms, Ghent')
  list.statuses = [...list.statuses].reverse() // By a colleague, since the dialog was opened.
  const before = list.statuses

  platform.faults.add({ kind: 'lose', method: 'PUT', times: 1 }) // Before the change itself is sent.
  expect(await tasks.changeStatuses(id, { columns })).toEqual({ status: 'unavailable', retryAfterMs: null })
  // The same request now arrives, and is held back because three of the removed statuses still
  // have tasks.
  expect(await tasks.changeStatuses(id, { columns })).toMatchObject({ status: 'in-use', affected: { length: 3 } })
  // Neither the lost request nor the one held back may have changed the statuses.
  expect(list.statuses).toEqual(before)

  // Names a remaining status for each of the three removed ones.
  const reassign = { writing: 'spotted', submitted: 'spotted', lost: 'won' }
  expect((await ok(tasks.changeStatuses(id, { columns, reassign }))).columns).toMatchObject([
    { key: 'won', done: true, color: 'green' },
    { key: 'on_hold', label: 'On hold', color: 'default' },
    { key: 'spotted' },
  ])
  expect(task('Courtrooms, Ghent').status).toBe('spotted')
  // 'lost' was removed just above, so a dialog that still lists it must be told that the column is
  // gone.
  expect(await tasks.changeStatuses(id, { columns: [kept('lost')] })).toMatchObject({ code: 'column_gone' })
})

test('a saved view is not written over a newer one, and a saved filter comes back as it was', async () => {
  const tasks = as(maren)
  const { scope } = place('Main hall')
  const layout = { sort: null, conditions: [], hiddenColumns: [], columnOrder: [] }
  const view = { ...layout, v: 1, group: 'status', subtasks: 'collapsed', density: 'compact' } as const

  const { saved } = await ok(tasks.saveListView(scope, view, null))
  // The null says that the app knows of no saved view, but there is one by now. The answer brings
  // that view along, and it must be the first one, not written over.
  expect(await tasks.saveListView(scope, { ...view, group: 'none' }, null)).toEqual({ status: 'conflict', saved })
  // Chloe sends the current time stamp, so what stops her is her rights and not an outdated view.
  expect(await as(chloe).saveListView(scope, view, saved.updatedAt)).toEqual({ status: 'refused' })

  const filters = { status: ['open'], assignee: [{ kind: 'unassigned' }], due: null, folder: [] } as const
  await ok(tasks.saveFilter(scope, { name: 'Up for grabs', view: 'board', filters }))
  expect(await tasks.savedFilters(scope, 'board')).toMatchObject({ savedFilters: [{ name: 'Up for grabs', filters }] })
  // The filter was saved for the board, so the calendar must not offer it.
  expect(await tasks.savedFilters(scope, 'calendar')).toMatchObject({ savedFilters: [] })
})
