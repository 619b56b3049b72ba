/*
 * Drives the add panel and the move picker with keys and clicks, against a fake bridge that
 * records the requests and lets a test answer them when it wants to. The tests cover which list a
 * new task gets, what happens when the user is faster than the lists, and how a refusal or an
 * unsure result is told.
 */
import { render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { HALL, OPEN, taskFixture } from '../common/task-fixtures'
import { TASKS_COPY } from '../common/tasks-copy'
import { AddTaskPanel } from './add-task-panel'
import { TaskMovePicker } from './task-move-picker'

/**
 * One folder is a row and the other isn't, so the move picker labels their groups `Projects ›
 * Harbour` and `Projects`.
 */
const folders = [
  { id: 'f', name: 'Harbour', row: true, lists: [HALL] },
  { id: 'own', name: '', row: false, lists: [{ ...HALL, id: 'Tenders', name: 'Tenders' }] },
]
const LISTS = { status: 'ok', spaces: [{ id: 's', name: 'Projects', folders }] } as const

// A list used in one test must not count as recent in the next.
beforeEach(() => localStorage.clear())

/**
 * With the default empty scope and a null `listId` no list is chosen beforehand. The mocks come
 * back with the render result, so that a test can check them.
 */
function showPanel(listId: string | null, statusKey: string | null = null, scopeListIds: readonly string[] = []) {
  const told = { onAdded: vi.fn(), onUnconfirmed: vi.fn(), onClose: vi.fn() }
  const props = { userId: 'u', anchor: document.body, scopeListIds, today: '2026-03-07', assignee: null }
  return { ...told, ...render(<AddTaskPanel {...props} {...told} place={{ listId, statusKey }} />) }
}

test('a task needs a name and a list, and its list is offered first the next time', async () => {
  const bridge = fakeBridge({ tasks: { addableLists: async () => LISTS } })
  const { onAdded, unmount } = showPanel(null)
  // A single space is tidied to an empty name, so this counts as no name.
  await userEvent.keyboard(' {Enter}')
  expect(screen.getByRole('alert').textContent).toBe(TASKS_COPY.nameFirst)
  await userEvent.keyboard('Bid{Enter}')
  expect(screen.getByRole('alert').textContent).toBe(TASKS_COPY.pickListFirst)

  // Goes from the name to the list chip, picks Tenders by typing, and goes back to the name for
  // two Enters. The second one meets a save under way, so only one request is expected.
  await userEvent.keyboard('{Tab}{Enter}tend{Enter}{Shift>}{Tab}{/Shift}{Enter}{Enter}')
  expect(bridge.requests('tasks.create')).toEqual([[{ listId: 'Tenders', title: 'Bid' }]])
  await bridge.answer('tasks.create', { status: 'ok', task: taskFixture('t') })
  expect(onAdded).toHaveBeenCalledWith(taskFixture('t'), 'Tenders')

  unmount()
  showPanel(null)
  // Tenders is recent now, but the scope is empty, so it is offered and not chosen.
  await userEvent.click(await screen.findByRole('button', { name: 'List: Choose a list' }))
  within(screen.getByRole('group', { name: 'Recent' })).getByRole('option', { name: 'Tenders' })
})

test('a task of a column begins in a list that has its status, and stays there when it gets another one', async () => {
  // Visits comes second in the scope, and the panel should still begin there because of its
  // status.
  const visits = { ...HALL, id: 'Visits', statuses: [OPEN, { ...OPEN, key: 'booked', label: 'Booked' }] }
  const spaces = [{ id: 's', name: 'Projects', folders: [{ id: 'f', name: '', row: false, lists: [HALL, visits] }] }]
  const bridge = fakeBridge({ tasks: { addableLists: async () => ({ status: 'ok', spaces }) } })
  showPanel(null, 'booked', [HALL.id, visits.id])
  await userEvent.keyboard('Measure')
  await userEvent.click(await screen.findByRole('button', { name: 'Status: Booked' }))
  await userEvent.click(screen.getByRole('option', { name: OPEN.label }))
  await userEvent.click(screen.getByRole('button', { name: 'Add task' }))
  // The list is still Visits after the status was changed, since the place's own status decides
  // the list and not the picked one.
  expect(bridge.requests('tasks.create')).toEqual([[{ listId: 'Visits', title: 'Measure', status: OPEN.key }]])
})

test('an add is sent even before the lists have loaded, and says so when it may have arrived', async () => {
  const bridge = fakeBridge()
  const { onUnconfirmed, onClose } = showPanel(HALL.id)
  // No read has been answered yet, so Enter makes `add` read the lists itself.
  await userEvent.keyboard('Tune{Enter}')
  await bridge.answer('tasks.addableLists', LISTS, -1)
  await bridge.answer('tasks.create', { status: 'unavailable', retryAfterMs: null })

  // This answer leaves open whether the task was made: the name stays, the panel stays open, and
  // the caller is told once.
  expect(screen.getByRole('alert').textContent).toBe(TASKS_COPY.addUnconfirmed)
  expect(screen.getByRole<HTMLInputElement>('textbox').value).toBe('Tune')
  expect([onUnconfirmed.mock.calls.length, onClose.mock.calls.length]).toEqual([1, 0])
})

test('a task moves to the list that was typed while the lists loaded', async () => {
  const bridge = fakeBridge()
  const told = { onMoved: vi.fn(), onFailed: vi.fn(), onClose: vi.fn() }
  render(<TaskMovePicker anchor={document.body} taskId="t" listId={null} {...told} />)
  await userEvent.keyboard('tend{Enter}')
  await bridge.answer('tasks.addableLists', LISTS)
  // The early Enter had nothing to pick. The typed text still filters when the lists arrive, so
  // the next Enter takes Tenders.
  expect(bridge.requests('tasks.moveTask')).toEqual([])
  await userEvent.keyboard('{Enter}')
  expect(bridge.requests('tasks.moveTask')).toEqual([['t', 'Tenders']])
})

test("the move picker ignores the task's own list and a second pick, and hands a refusal on", async () => {
  const bridge = fakeBridge()
  const told = { onMoved: vi.fn(), onFailed: vi.fn(), onClose: vi.fn() }
  render(<TaskMovePicker anchor={document.body} taskId="t" listId={HALL.id} {...told} />)
  await bridge.answer('tasks.addableLists', LISTS)
  screen.getByRole('group', { name: 'Projects › Harbour' })

  // The first Enter falls on the task's own list and does nothing. The arrow leads to Tenders, and
  // the last Enter comes while that move is under way.
  await userEvent.keyboard('{Enter}{ArrowDown}{Enter}{Enter}')
  expect(bridge.requests('tasks.moveTask')).toEqual([['t', 'Tenders']])
  await bridge.answer('tasks.moveTask', { status: 'invalid-list' })
  expect(told.onFailed).toHaveBeenCalledWith('The task wasn’t moved: that list can’t take it.')
  // The picker closes after a refusal too, as the message is the caller's to show.
  expect(told.onClose).toHaveBeenCalledOnce()
})
