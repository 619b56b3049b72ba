// Ticking and changing many tasks on the tasks screen, with a bridge that the test answers.
import { act, fireEvent, screen } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { click, openTasksPage, titles } from '../../../../tests/open-tasks-page'
import { NOT_KNOWN } from '../../shared/writes/settle'
import { DONE, listDataFixture, taskFixture } from '../common/task-fixtures'

const [A, B, C] = [taskFixture('a'), taskFixture('b'), taskFixture('c')]
/**
 * Builds the bridge's answer for a view. A test opens the page with its `data` and answers later
 * reads with the whole. `as const` keeps the status a literal type.
 */
const listOf = (...tasks: (typeof A)[]) => ({ status: 'ok', data: listDataFixture({ tasks }) }) as const
/**
 * The key goes to the focused element and bubbles up from there, as a real press would. The async
 * `act` lets the promises it starts settle.
 */
const undo = () =>
  act(async () => void fireEvent.keyDown(document.activeElement ?? document.body, { key: 'z', ctrlKey: true }))

async function tick(...names: string[]) {
  for (const name of names) await click(`Select ${name}`, 'checkbox')
}

test('a partial change gives both numbers, and its undo tells of tasks that changed since', async () => {
  const bridge = await openTasksPage(listOf(A, B, C).data)
  await tick('a', 'b')
  await click('Set status')
  await click('Done', 'option')
  // The bridge hasn't answered yet, but both tasks already stand as done, below the open one.
  expect(titles()).toEqual(['c', 'a', 'b'])

  const updated = [{ id: 'a', previous: { status: 'open' }, current: { status: 'done' } }]
  // Only "a" is reported as updated, so "b" goes back among the open tasks and "a" stays last.
  await bridge.answer('tasks.bulkUpdate', { status: 'ok', updated, failed: [{ id: 'b', reason: 'invalid' }] })
  expect(titles()).toEqual(['b', 'c', 'a'])
  screen.getByText('Set status to Done on 1 task. Couldn’t change 1. That task’s List doesn’t have that status.')
  // The view is read again after the change, and this answer agrees that "a" is done.
  await bridge.answer('tasks.view', listOf({ ...A, status: DONE }, B, C))

  screen.getByRole('checkbox', { name: 'Select b' }).focus()
  await undo()
  expect(titles()).toEqual(['a', 'b', 'c'])
  // The second request is the undo. It leaves out "b", which never changed, and `expected` names
  // the status that the first change gave "a".
  expect(bridge.requests('tasks.bulkUpdate')[1]).toEqual([
    { updates: [{ id: 'a', patch: { status: 'open' }, expected: { status: 'done' } }], undo: true },
  ])
  // The undo had shown "a" as open at once. Refused as changed, it falls back to done, at the end.
  await bridge.answer('tasks.bulkUpdate', { status: 'ok', updated: [], failed: [{ id: 'a', reason: 'changed' }] })
  expect(titles()).toEqual(['b', 'c', 'a'])
  screen.getByText('Couldn’t put back 1 task: they changed since.')
})

test('an undo and a delete that got no answer may have been made', async () => {
  // Keeps the errors of the calls that fail on purpose out of the test's output.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const bridge = await openTasksPage(listOf(A, B).data)
  await tick('a')
  await click('Set status')
  await click('Done', 'option')
  const updated = [{ id: 'a', previous: { status: 'open' }, current: { status: 'done' } }]
  await bridge.answer('tasks.bulkUpdate', { status: 'ok', updated, failed: [] })
  await undo()
  // A call that fails without an answer doesn't tell whether the work was done, so the message may
  // not say that it wasn't.
  await bridge.fail('tasks.bulkUpdate')
  screen.getByText(NOT_KNOWN)

  await click('Delete')
  // With the confirmation open, two buttons are named Delete, and the second one confirms. Were it
  // absent, the click would land on the body and the next step would find no delete to fail.
  await act(async () => void fireEvent.click(screen.getAllByRole('button', { name: 'Delete' })[1] ?? document.body))
  await bridge.fail('tasks.deleteTask')
  screen.getByText(NOT_KNOWN)
  expect(screen.queryByText(/Couldn’t/)).toBeNull()
})

test('moved tasks stay hidden over a read that began before the answer, and a refusal shows them at once', async () => {
  const bridge = await openTasksPage(listOf(A, B, C).data)
  await tick('a')
  await click('Move to list')
  expect(screen.queryByRole('option', { name: 'Hall' })).toBeNull()
  await click('Seats', 'option')
  // The focus starts a read while the move is still unanswered. Its answer still holds "a", which
  // must not bring the row back.
  await act(async () => void fireEvent.focus(window))
  await bridge.answer('tasks.view', listOf(A, B, C))
  expect(titles()).toEqual(['b', 'c'])

  // No further read is needed to show "a" again, and its tick is kept, hence the one selected
  // task.
  await bridge.answer('tasks.bulkMove', { status: 'not-available' })
  expect(titles()).toEqual(['a', 'b', 'c'])
  screen.getByText('1 selected')
  expect(screen.getByRole('button', { name: 'Assign' }).getAttribute('aria-disabled')).toBe('true')
})

test('a subtask that was read on opening its row can be ticked and deleted, and a failed delete comes back', async () => {
  const parent = { ...A, subtasks: { count: 1, done: 0 } }
  const bridge = await openTasksPage(listOf(parent, B).data)
  await click('Show subtasks of a')
  await bridge.answer('tasks.listSubtasks', { status: 'ok', subtasks: { a: [taskFixture('sub', { parentId: 'a' })] } })
  await tick('sub', 'b')
  await click('Delete')
  await act(async () => void fireEvent.click(screen.getAllByRole('button', { name: 'Delete' })[1] ?? document.body))
  // Both ticked rows go before any answer, the subtask as well as "b".
  expect(titles()).toEqual(['a'])

  // Each task is deleted by a request of its own. One succeeds and one is refused, which gives the
  // 1 of 2 in the message.
  await bridge.answer('tasks.deleteTask', { status: 'ok' })
  await bridge.answer('tasks.deleteTask', { status: 'refused' })
  screen.getByText('Couldn’t delete 1 of 2 tasks.')
  await bridge.answer('tasks.view', listOf(parent, B))
  expect(titles()).toEqual(['a', 'b'])
})

test('a ticked subtask moves with its task, and isn’t sent beside it', async () => {
  const bridge = await openTasksPage(listOf({ ...A, subtasks: { count: 1, done: 0 } }, B).data)
  await click('Show subtasks of a')
  await bridge.answer('tasks.listSubtasks', { status: 'ok', subtasks: { a: [taskFixture('sub', { parentId: 'a' })] } })
  // The subtask is ticked first, so leaving it out can't depend on its parent having been ticked
  // before it.
  await tick('sub', 'a')
  await click('Move to list')
  await click('Seats', 'option')
  // Only the parent's id is sent, since the subtask goes along with it.
  expect(bridge.requests('tasks.bulkMove')).toEqual([[{ ids: ['a'], target: { listId: 'Seats' } }]])
})

test('a range runs backwards too, and a task that left the view stays unticked', async () => {
  const bridge = await openTasksPage(listOf(A, B, C).data)
  await tick('c')
  // The range starts at the last tick, "c", and runs up to "a", taking in "b" between them.
  fireEvent.click(screen.getByRole('checkbox', { name: 'Select a' }), { shiftKey: true })
  screen.getByText('3 selected')
  // The first read lacks "b", so the count falls from 3 to 2. The second brings "b" back, and the
  // count must stay at 2: the tick was dropped, not just hidden.
  for (const read of [listOf(A, C), listOf(A, B, C)]) {
    await act(async () => void fireEvent.focus(window))
    await bridge.answer('tasks.view', read)
    screen.getByText('2 selected')
  }
})

test('a failure that comes while nobody looks at the window stays until somebody does', async () => {
  const bridge = await openTasksPage(listOf(A).data)
  await tick('a')
  await click('Set status')
  await click('Done', 'option')
  // Set before the answer comes, so that the message appears in a window without focus.
  const hasFocus = vi.spyOn(document, 'hasFocus').mockReturnValue(false)
  // Faked only after the clicks above have run on real time, but before the message can start a
  // timer.
  vi.useFakeTimers()
  // Restores the real timers even when an expectation fails.
  onTestFinished(() => void vi.useRealTimers())
  await bridge.answer('tasks.bulkUpdate', { status: 'refused' })
  // A minute is longer than the message stays once somebody looks, as the second pass shows.
  const passes = () => act(() => vi.advanceTimersByTimeAsync(60_000))
  await passes()
  screen.getByText('You can’t change these tasks.')
  hasFocus.mockReturnValue(true)
  // The mocked `hasFocus` sends no event, so the return to the window has to be told separately.
  fireEvent.focus(window)
  await passes()
  expect(screen.queryByText('You can’t change these tasks.')).toBeNull()
})
