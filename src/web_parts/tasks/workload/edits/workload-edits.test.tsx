/*
 * Runs the real hook with its saves against a fake bridge, so that the tests decide when a request
 * is answered and with what. An edit starts a save, a reply ends the one in flight, and a rerender
 * with other tasks plays the part of a new read. What is drawn and what was sent are then checked
 * side by side, because a change shows before its save is answered.
 */
import { act, renderHook, screen } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { type FakeBridge, fakeBridge } from '../../../../../tests/fake-bridge'
import { workloadTasksOf } from '../model/workload-task'
import { useWorkloadTaskEdits } from './use-workload-task-edits'

const ID = '6f1c2a90-4b7d-4e25-9a3e-5d0c8b7a6f21'
const CONTEXT = { personName: () => null, agentName: () => null, statusColumns: () => [] }
const SENT = { id: ID, title: 'Scan the hall', status: 'open', dueDate: '2026-03-04T00:00:00.000Z' }

let bridge: FakeBridge
beforeEach(() => {
  bridge = fakeBridge()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})
/**
 * Without a body the answer is an empty object, which names no stored values, so the edit stays as
 * the person made it.
 */
const reply = (status: number, body: object = {}) =>
  act(() => bridge.answer('tasks.webRequest', { kind: 'answer', status, body: JSON.stringify(body) }))
const sent = () => bridge.requests('tasks.webRequest').map(([{ body }]) => JSON.parse(body ?? ''))

function openPlanner(...tasks: readonly object[]) {
  // Builds a new list on each call, which is what the hook takes for a new read. Tasks differ from
  // SENT just in what a test names.
  const readOf = (all: readonly object[]) => ({ read: workloadTasksOf(all.map((task) => ({ ...SENT, ...task }))) })
  const hook = renderHook(
    ({ read }) =>
      useWorkloadTaskEdits({
        read,
        undatedCount: 3,
        editableIds: new Set([ID]),
        todayYmd: '2026-03-04',
        context: CONTEXT,
        onDated: () => {},
      }),
    { initialProps: readOf(tasks) },
  )
  return {
    ...hook,
    // The edit's promise isn't awaited, since it stays open until a reply comes and the test would
    // hang.
    edit: (change: object) => act(async () => void hook.result.current.editTask(ID, change)),
    read: (...next: readonly object[]) => hook.rerender(readOf(next)),
    status: () => hook.result.current.tasks[0]?.status,
  }
}

test('three quick changes go out in turn and end as last chosen, over reads that come between', async () => {
  const { edit, read, status, result } = openPlanner({})
  for (const next of ['in_progress', 'needs_revision', 'done']) await edit({ status: next })
  // All three show at once, but the second request waits for the answer to the first.
  expect([status(), sent()]).toEqual(['done', [{ status: 'in_progress' }]])
  await reply(200)
  read({ status: 'in_progress' })
  expect(status()).toBe('done')
  // Refuses "needs_revision". The later "done" covers the same field, so the refusal takes nothing
  // back on the screen.
  await reply(403)
  expect(status()).toBe('done')
  await reply(200)
  expect([status(), result.current.savingIds.size]).toEqual(['done', 0])
  read({ status: 'open' }) // Somebody has opened it again since.
  expect(status()).toBe('open')
  expect(sent()).toEqual([{ status: 'in_progress' }, { status: 'needs_revision' }, { status: 'done' }])
})

test('a task that starts later can’t be due this week, and nothing is sent', () => {
  // Noon in local time, so that the day is 4 March in whatever zone the test runs.
  vi.useFakeTimers({ now: new Date(2026, 2, 4, 12) })
  const { result } = openPlanner({ dueDate: null, plannedStartAt: '2026-03-09T00:00:00.000Z' })
  act(() => result.current.schedule(ID))
  screen.getByText(/before the start date \(Mar 9\)/)
  expect(sent()).toEqual([])
  vi.useRealTimers()
})

test('a refused change goes back to what is stored, and says so also after leaving', async () => {
  const { edit, status, unmount } = openPlanner({})
  await edit({ status: 'done' })
  await reply(403)
  expect(status()).toBe('open')
  await screen.findByText("You don't have permission to change this task.")
  await edit({ status: 'done' })
  // Once the planner is gone, the message has to name the task, as the person no longer sees which
  // one it is about.
  unmount()
  await reply(500)
  await screen.findByText(/^“Scan the hall”: Vemra had a problem/)
})

test('a cleared date takes a task to those without one, and is undone also once the read has lost it', async () => {
  const { edit, read, result } = openPlanner({})
  await edit({ dueDate: null })
  const { tasks, undated, undatedTotal } = result.current
  // The server's 3 undated tasks plus the one just cleared make 4.
  expect([tasks.length, undated.length, undatedTotal]).toEqual([0, 1, 4])
  await reply(200)
  // An empty read: the task is no longer in the planner, so the undo has to work from the row that
  // the save kept.
  read()
  await act(async () => (await screen.findByRole('button', { name: 'Undo' })).click())
  // The undo sends the former date along with the value it expects to replace.
  expect(sent()[1]).toEqual({ dueDate: SENT.dueDate, expect: { dueDate: null } })
  await reply(200)
})

test('what the server sets by itself shows, and a task that may only be read is not saved', async () => {
  const { edit, result } = openPlanner({}, { id: 'other' })
  await edit({ dueDate: '2026-03-10T00:00:00.000Z' })
  // The answer names every field of the schema. With one missing, the whole of it would be ignored
  // and the start date wouldn't show.
  await reply(200, {
    status: { key: 'open' },
    priority: 'none',
    assignee: null,
    startDate: '2026-03-09T00:00:00.000Z',
    dueDate: '2026-03-10T00:00:00.000Z',
    estimateMs: null,
  })
  expect(result.current.tasks[0]?.plannedStartAt).toBe('2026-03-09T00:00:00.000Z')
  // "other" is in the read but not among the editable ids, while "none" isn't in the read at all.
  // Neither adds a request to the first one.
  expect(await act(() => result.current.editTask('other', { status: 'done' }))).toBe('forbidden')
  expect(await act(() => result.current.editTask('none', { status: 'done' }))).toBe('gone')
  expect(sent()).toHaveLength(1)
})
