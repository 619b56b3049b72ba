/*
 * Drives the page loader through a fake bridge, with no component around it. `follow` hands it a
 * view that was read, or null while one is being read, and `load` asks for a further page. The
 * tests give the answers themselves, so a request can stay open while other calls are made.
 */
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import type { BoardViewData } from '../../../bridge/tasks/task-view'
import { DONE, listDataFixture, OPEN, taskFixture } from '../common/task-fixtures'
import { createTaskPages } from './create-task-pages'
import { columnKey, sectionKey, withPages } from './held-pages'

/**
 * A first page's end is its cursor and last task together. Following a list that ends elsewhere
 * has held pages read again.
 */
const LIST = listDataFixture({ tasks: [taskFixture('a')], nextCursor: 'after-a' })
const HALL_KEY = sectionKey('Hall')

function setUp(data: Parameters<typeof withPages>[0]) {
  const bridge = fakeBridge()
  const onStale = vi.fn()
  const pages = createTaskPages({ tasks: vemra.tasks, filter: {}, onStale })
  pages.follow(data)
  return { bridge, pages, onStale }
}

test('one request at a time, none while the view is read, and a lost cursor drops what was held', async () => {
  const { bridge, pages, onStale } = setUp(LIST)
  pages.load(HALL_KEY)
  pages.load(HALL_KEY)
  await bridge.answer('tasks.listMore', { status: 'ok', tasks: [taskFixture('b')], nextCursor: 'after-b' })
  // Without a view the next `load` is only noted. `follow(LIST)` then sends it with `after-b`, and
  // the `load` after that finds it under way.
  pages.follow(null)
  pages.load(HALL_KEY)
  expect(bridge.requests('tasks.listMore')).toHaveLength(1)

  pages.follow(LIST)
  pages.load(HALL_KEY)
  await bridge.answer('tasks.listMore', { status: 'cursor-gone' })
  expect(onStale).toHaveBeenCalledOnce()
  // `toBe` needs nothing to be held, since `withPages` then returns the record it was given.
  expect(withPages(LIST, pages.state.get().held)).toBe(LIST)
})

test('a page that is asked for while others are read comes after those, once', async () => {
  const { bridge, pages } = setUp(LIST)
  const sent = () => bridge.requests('tasks.listMore').map(([{ cursor }]) => cursor)
  const answer = (id: string) =>
    bridge.answer('tasks.listMore', { status: 'ok', tasks: [taskFixture(id)], nextCursor: `after-${id}` })
  pages.follow(null)
  pages.load(HALL_KEY)
  expect(sent()).toEqual([])
  pages.follow(LIST)
  await answer('b')

  // A colleague has added a task, so the held page is read again.
  pages.follow(listDataFixture({ tasks: [taskFixture('new')], nextCursor: 'after-new' }))
  pages.load(HALL_KEY)
  pages.load(HALL_KEY)
  // This page lacks the held `b`, so another is read from `after-a` to reach it. The owed page
  // follows from `after-b`, once for both calls.
  await answer('a')
  await answer('b')
  await answer('c')
  expect(sent()).toEqual(['after-a', 'after-new', 'after-a', 'after-b'])
})

test('held pages end with the same task when others are added on top, unless it is gone', async () => {
  const { bridge, pages } = setUp(LIST)
  const answer = (...ids: string[]) =>
    bridge.answer('tasks.listMore', {
      status: 'ok',
      tasks: ids.map((id) => taskFixture(id)),
      nextCursor: `after-${ids.at(-1)}`,
    })
  const held = () => pages.state.get().held.get(HALL_KEY)
  pages.load(HALL_KEY)
  await answer('b', 'c')

  pages.follow(listDataFixture({ tasks: [taskFixture('new')], nextCursor: 'after-new' }))
  await answer('a', 'b')
  await answer('c', 'd')
  // Four tasks were read and cut after `c`, the last one held before. The cursor stays at a real
  // page end, so the next load brings `c` again and joining drops it.
  expect(held()).toMatchObject({ tasks: [{ id: 'a' }, { id: 'b' }, { id: 'c' }], cursors: { Hall: 'after-b' } })

  pages.follow(listDataFixture({ tasks: [taskFixture('newer')], nextCursor: 'after-newer' }))
  await answer('new', 'a')
  await answer('b', 'd')
  // Neither page has `c` now, so the extra one is discarded.
  expect(held()).toMatchObject({ tasks: [{ id: 'new' }, { id: 'a' }], cursors: { Hall: 'after-a' } })
})

test('a further card stands once, in the column of its status', async () => {
  const columns: BoardViewData['columns'] = [
    { status: OPEN, total: 4, tasks: [taskFixture('a')], cursors: { Hall: 'after-a' } },
    { status: DONE, total: 0, tasks: [], cursors: {} },
  ]
  const board: BoardViewData = { ...LIST, view: 'board', columns, narrowing: null }
  const { bridge, pages } = setUp(board)
  pages.load(columnKey(OPEN.key))
  await bridge.answer('tasks.boardMore', {
    status: 'ok',
    tasks: ['a', 'b', 'c'].map((id) => taskFixture(id)),
    cursors: {},
  })
  pages.patch(taskFixture('c', { status: DONE }))
  // `a` is on the first page already, so its held copy is skipped. `c` was loaded for the open
  // column but is placed by its patched status.
  expect(withPages(board, pages.state.get().held)).toMatchObject({
    columns: [{ tasks: [{ id: 'a' }, { id: 'b' }], cursors: {} }, { tasks: [{ id: 'c' }] }],
  })
})
