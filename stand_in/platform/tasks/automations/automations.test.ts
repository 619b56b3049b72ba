/*
 * Tests automations through the platform's HTTP routes, from creating a rule to the run it leaves
 * behind. Each test starts its own platform, because the requests change the stored rules, tasks
 * and lists. Requests go out as Maren unless another person is given.
 */
import { expect, onTestFinished, test } from 'vitest'
import { PEOPLE, type Person } from '../../company/people'
import { requestAs } from '../../request-as'
import type { Method } from '../../route'
import { startPlatform } from '../../start-platform'
import { placeNamed, taskTitled } from '../tasks-for'

const TASKS = '/api/desktop/tasks'
const RULES = `${TASKS}/task-automations`

async function platformWithRules() {
  const platform = await startPlatform({ plain: true })
  // Registered before anything is asked, so the platform also stops when an expectation fails.
  onTestFinished(platform.stop)
  const ask = (method: Method, path: string, body?: unknown, person: Person = PEOPLE.maren) =>
    requestAs(platform, person, method, path, body)
  return { platform, ask }
}

test('a simple rule runs when somebody changes a task in its space, and sets off no other', async () => {
  const { platform, ask } = await platformWithRules()
  const { id: spaceId } = placeNamed(platform, 'Projects')
  // The rule sits on the space while the task is in a list, so it runs only if `covers` climbs the
  // tree.
  const rule = (trigger: object, ...actions: object[]) => ask('POST', RULES, { spaceId, recipe: { trigger, actions } })
  const { automation } = await rule(
    { key: 'status_changed', params: { from: 'any', to: 'done' } },
    { key: 'update_priority', params: { priority: 'low' } },
    { key: 'add_comment', params: { comment: 'Well done' } },
  )
  // This rule would set the status back to open if the first rule's change of priority set it off.
  // The status `done` below shows that it didn't.
  await rule({ key: 'priority_changed' }, { key: 'update_status', params: { status: 'open' } })

  const task = taskTitled(platform, 'Find the late echo under the balcony')
  const { task: answered } = await ask('PATCH', `${TASKS}/${task.id}`, { status: 'done' })
  // The answer to the PATCH already has the new priority, so the rules run before it is written.
  expect(answered).toMatchObject({ status: { key: 'done' }, priority: 'low' })
  const { entries } = await ask('GET', `${TASKS}/${task.id}/changes`)
  // The first entry is the rule's change of priority, which came after the person's change of
  // status.
  expect(entries[0]).toMatchObject({ origin: 'automation', field: { name: 'Priority' } })
  const { runs } = await ask('GET', `${RULES}/runs?listId=${task.list.id}`)
  expect(runs[0]).toMatchObject({ ruleId: automation.id, outcome: 'Succeeded', task: { id: task.id } })

  await ask('PATCH', `${RULES}/${automation.id}`, { enabled: false })
  const other = taskTitled(platform, 'Book the orchestra for a listening test')
  // Read before the request, to compare with what the task has afterwards.
  const { priority } = other
  await ask('PATCH', `${TASKS}/${other.id}`, { status: 'done' })
  expect(other.priority).toBe(priority)
})

test('who may not change a place finds none of its rules', async () => {
  const { platform, ask } = await platformWithRules()
  const { id: listId } = placeNamed(platform, 'Main hall')
  const { automations } = await ask('GET', `${RULES}?listId=${listId}`)
  const [{ id }] = automations
  // Reading and changing answer `not_found`, so that Chloe doesn't learn of the rule, while
  // creating answers `not_allowed`.
  const { chloe } = PEOPLE
  expect(await ask('GET', `${RULES}?listId=${listId}`, undefined, chloe)).toEqual({ error: 'not_found' })
  expect(await ask('PATCH', `${RULES}/${id}`, { enabled: false }, chloe)).toEqual({ error: 'not_found' })
  expect(await ask('POST', RULES, { listId, recipe: {} }, chloe)).toEqual({ error: 'not_allowed' })
})

test('a list whose field "Tags" has another type keeps it, and stays without one for tags', async () => {
  const { platform, ask } = await platformWithRules()
  // One list that already has a field of that name, and a folder whose three lists all end up with
  // a proper one.
  const [rooms, hall] = [placeNamed(platform, 'Guest rooms'), placeNamed(platform, 'Harbour Hall')]
  expect(await ask('POST', `${RULES}/tags-field`, { listId: rooms.id })).toMatchObject({
    missingLists: 1,
    blocking: true,
  })
  expect(await ask('POST', `${RULES}/tags-field`, { folderId: hall.id })).toMatchObject({
    totalLists: 3,
    missingLists: 0,
  })
})
