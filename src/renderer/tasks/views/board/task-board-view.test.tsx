// The board on the tasks screen, and moves by keyboard, with a bridge that the test answers.
import { act, fireEvent, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { click, openTasksPage, titles } from '../../../../../tests/open-tasks-page'
import type { BoardViewData } from '../../../../bridge/tasks/task-view'
import { DONE, HALL, listDataFixture, OPEN, taskFixture } from '../../common/task-fixtures'
import { DEFAULT_BOARD_LAYOUT, readBoardLayout } from './board-layout'

const tasksOf = (ids: string) => [...ids].map((id) => taskFixture(id))
const order = () => titles().join('')
const columnNames = () =>
  [...document.querySelectorAll('[data-column-key]')].map((one) => one.getAttribute('aria-label'))

function board(ids: string, statuses = [OPEN, DONE]) {
  const { scope, lists, members, filter } = listDataFixture({})
  const columns = statuses.map((status) => {
    const tasks = status === OPEN ? tasksOf(ids) : []
    return { status, tasks, total: tasks.length, cursors: {} }
  })
  const data: BoardViewData = { view: 'board', scope, lists, members, filter, columns, narrowing: null }
  return { status: 'ok', data } as const
}

async function press(name: string, ...codes: string[]) {
  const handle = screen.getByRole('button', { name })
  for (const code of codes) await act(async () => void fireEvent.keyDown(handle, { code, key: code }))
}

test('card moves are shown and sent in the order in which they were made, and a refused one goes back', async () => {
  const bridge = await openTasksPage(board('abc').data)
  await press('Move c', 'Space', 'ArrowUp', 'ArrowUp', 'Space')
  await press('Move b', 'Space', 'ArrowUp', 'ArrowUp', 'Space')
  expect(order()).toBe('bca')
  expect(bridge.requests('tasks.place')).toEqual([['c', { beforeId: 'a' }, '']])

  await bridge.answer('tasks.place', { status: 'ok', task: taskFixture('c') })
  expect(order()).toBe('bca')
  await bridge.answer('tasks.view', board('cab'))
  expect(order()).toBe('bca')
  await bridge.answer('tasks.place', { status: 'not-movable' })
  expect(order()).toBe('cab')
  expect(screen.getByRole('alert').textContent).toContain('can’t be moved')
})

test('a drop right after quick arrow keys is announced where it landed', async () => {
  await openTasksPage(board('abc').data)
  await press('Move c', 'Space')
  await act(async () => {
    for (const code of ['ArrowUp', 'ArrowUp', 'Enter']) fireEvent.keyDown(window, { code, key: code })
  })
  screen.getByText('c dropped above a.')
})

test('ticked cards travel together, and the totals follow them', async () => {
  const bridge = await openTasksPage(board('abc').data)
  await click('Select b', 'checkbox')
  await click('Select a', 'checkbox')
  await press('Move b', 'Space', 'ArrowRight', 'Enter')
  expect(bridge.requests('tasks.bulkMove')).toEqual([[{ ids: ['a', 'b'], target: { status: 'done' } }]])
  expect([order(), columnNames()]).toEqual(['cab', ['To do, 1 task', 'Done, 2 tasks']])
  await bridge.answer('tasks.bulkMove', { status: 'refused' })
  expect(order()).toBe('abc')
  screen.getByText('You can’t move these tasks.')
})

test('a card stays in its column until its name is typed, and then moves with its total and the focus', async () => {
  const { data } = board('ab')
  const bridge = await openTasksPage(data)
  await click('Actions for a')
  await click('Rename', 'menuitem')
  fireEvent.focus(window) // Which has the view read again.
  const [open, done] = [tasksOf('b'), [taskFixture('a', { status: DONE }), taskFixture('c', { status: DONE })]]
  const columns = data.columns.map((column, index) => {
    const tasks = index === 0 ? open : done
    return { ...column, tasks, total: tasks.length }
  })
  await bridge.answer('tasks.view', { status: 'ok', data: { ...data, columns } })
  expect([order(), columnNames()]).toEqual(['bc', ['To do, 2 tasks', 'Done, 1 task']]) // The box is in place of "a".
  await act(async () => void fireEvent.keyDown(screen.getByRole('textbox'), { key: 'Enter' }))
  expect([order(), columnNames()]).toEqual(['bac', ['To do, 1 task', 'Done, 2 tasks']])
  expect(document.activeElement?.textContent).toBe('a')
})

test('a card can go to any column, unless its own list is on the board and lacks the status', async () => {
  const { data } = board('a', [OPEN, { ...DONE, key: 'new' }])
  const guest = taskFixture('b', { listId: 'elsewhere' })
  const columns = data.columns.map((column) => ({ ...column, tasks: column.tasks.flatMap((task) => [task, guest]) }))
  const bridge = await openTasksPage({ ...data, columns })
  await press('Move a', 'Space', 'ArrowRight', 'Enter')
  await press('Move b', 'Space', 'ArrowRight', 'Enter')
  expect(bridge.requests('tasks.update')).toEqual([['b', { status: 'new' }, '']])
})

test('a row that is moved to the second page stays there until that page has been read again', async () => {
  const firstPage = (ids: string) => listDataFixture({ tasks: tasksOf(ids), nextCursor: 'more' })
  const bridge = await openTasksPage(firstPage('ab'))
  await click('Load more')
  await bridge.answer('tasks.listMore', { status: 'ok', tasks: tasksOf('cd'), nextCursor: null })
  await press('Move a', 'Space', 'ArrowDown', 'ArrowDown', 'Space')
  await bridge.answer('tasks.reorder', { status: 'ok' })
  await bridge.answer('tasks.view', { status: 'ok', data: firstPage('bc') })
  expect(order()).toBe('bcad')
  await bridge.answer('tasks.listMore', { status: 'ok', tasks: tasksOf('ade'), nextCursor: null })
  expect(order()).toBe('bcade')
})

test('a row that goes back to its old place keeps the status that somebody has set since', async () => {
  const bridge = await openTasksPage(listDataFixture({ tasks: tasksOf('ab') }))
  await press('Move a', 'Space', 'ArrowDown', 'Space')
  await bridge.answer('tasks.reorder', { status: 'ok' })
  fireEvent.keyDown(document.body, { key: 'z', ctrlKey: true })
  const parts = {
    description: '',
    pictures: [],
    subtasks: {},
    subtasksComplete: true,
    unread: [],
    fields: [],
    time: { entries: [], totalMs: 0 },
  }
  const detail = { ...parts, list: HALL, task: taskFixture('a', { status: DONE }) }
  await bridge.answer('tasks.detail', { status: 'ok', detail })
  expect(bridge.requests('tasks.bulkMove')).toMatchObject([
    [{ restore: [{ id: 'a', listId: 'Hall', status: 'done' }] }],
  ])
})

test('a moved column stays until a read has it, and its undo brings back only the order, unless it is refused', async () => {
  const bridge = await openTasksPage(board('a').data)
  await press('Move column To do', 'ArrowLeft', 'ArrowRight')
  expect(bridge.requests('tasks.changeStatuses')).toEqual([['Hall', { order: ['done', 'open'] }, '']])
  await bridge.answer('tasks.changeStatuses', { status: 'ok', columns: [] })
  expect(columnNames()[0]).toBe('Done, 0 tasks')
  await bridge.answer('tasks.view', board('a', [DONE, OPEN, { ...DONE, key: 'new', label: 'New' }]))

  fireEvent.keyDown(document.body, { key: 'z', ctrlKey: true })
  expect(columnNames()).toEqual(['To do, 1 task', 'Done, 0 tasks', 'New, 0 tasks'])
  await bridge.answer('tasks.changeStatuses', { status: 'ok', columns: [] })
  await bridge.answer('tasks.view', board('a'))
  expect(columnNames()[0]).toBe('To do, 1 task')

  await press('Move column To do', 'ArrowRight')
  await bridge.answer('tasks.changeStatuses', { status: 'ok', columns: [] })
  await bridge.answer('tasks.view', board('a', [DONE, OPEN]))
  fireEvent.keyDown(document.body, { key: 'z', ctrlKey: true })
  expect(columnNames()[0]).toBe('To do, 1 task')
  await bridge.answer('tasks.changeStatuses', { status: 'refused' })
  expect(columnNames()[0]).toBe('Done, 0 tasks')
})

test('a stored layout is read member by member, and a hidden field has no star', () => {
  expect(readBoardLayout(7)).toEqual(DEFAULT_BOARD_LAYOUT)
  expect(
    readBoardLayout({ columns: 'owner', fields: { on: { due: false, priority: 'no' }, pronounced: 'due' } }),
  ).toEqual({
    columns: 'status',
    fields: { on: { priority: true, due: false, subtasks: true, assignee: true }, pronounced: null },
  })
})
