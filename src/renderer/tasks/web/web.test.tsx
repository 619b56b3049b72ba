/*
 * Tests how web addresses turn into task places and back, how the location hook follows links and
 * deleted views, and when a page gives way to a newer read. The address tests call the functions
 * directly. The hook tests hand in mocks and replace the props to play the part of a tree that has
 * been read. The page tests share `showPage`, which renders one read and returns a function that
 * renders the next, so each test sets the order of reads, changes and focus itself.
 */
import { act, render, renderHook, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { whileTaskPageChanges } from '../../../web_parts/runtime/relay/task-page-family'
import { webRefresh } from '../../shared/web/web-signals'
import type { TasksRead } from '../common/use-tasks-read'
import { folderScope, listScope, spaceScope } from '../screen/placed-scope'
import { TaskWebPageStates } from './task-web-page-states'
import { useTaskWebLocation } from './use-task-web-location'
import { webPathOf, webPlaceOf } from './web-place'

const ID = '0f3a9c1e-7b2d-4a58-b6c0-e9f1a2d3c4b5'
const WORDS = { failedTitle: 'Failed', notAvailableTitle: 'Not yet', notAvailable: 'Later' }

// For a list, the tab `list` is left out of the path and comes back as the default; under a folder
// it is spelled out, because the default there is `overview`.
test.each<[TaskScope, string, string]>([
  [listScope('s', 'l'), 'list', '/spaces/s/lists/l'],
  [listScope('s', 'l'), 'board', '/spaces/s/lists/l/board'],
  [folderScope('s', 'f'), 'list', '/spaces/s/folders/f/list'],
  [spaceScope('s'), 'brief', '/spaces/s/brief'],
])('the address of %o on %s leads back there', (scope, tab, path) => {
  expect(webPathOf(scope, tab)).toBe(path)
  expect(webPlaceOf(path)).toMatchObject({ scope, tab })
})

// An id that is no UUID is dropped without spoiling the address, and a `listId` in the query wins
// over the folder in the path. `viewId` is taken out of the query, so only `layout=people` stays
// for the page. The address starting with `//` resolves to another host, and so fails the check of
// the origin.
test.each([
  [`/spaces/s/lists/l?task=${ID}&viewId=nothing`, { taskId: ID, viewId: null }],
  [`/spaces/s/folders/f/board?listId=${ID}&viewId=${ID}`, { scope: listScope('s', ID), viewId: ID }],
  [`/spaces/s/board?viewId=${ID}&layout=people`, { pageQuery: 'layout=people' }],
  ['/agents/a', null],
  ['/spaces/s/hologram', null],
  ['https://elsewhere.test/spaces/s/board', null],
  ['//elsewhere.test/spaces/s/board', null],
  ['javascript:alert(1)', null],
])('%s', (href, place) => {
  if (place) expect(webPlaceOf(href)).toMatchObject(place)
  else expect(webPlaceOf(href)).toBeNull()
})

test('a link to a place that was just made waits for the tree, and one to a place that is gone says so', () => {
  const [setPlace, openTask, refreshTree, say] = [vi.fn(), vi.fn(), vi.fn(), vi.fn()]
  const known = new Set(['l'])
  const location = renderHook(
    (knows: (scope: TaskScope) => boolean) =>
      useTaskWebLocation({
        ...{ scope: spaceScope('s'), tab: 'list', viewId: null, setPlace, openTask, refreshTree, say, knows },
      }),
    { initialProps: (_scope: TaskScope) => false as boolean },
  )
  // Each rerender passes a new `knows`, which stands for a tree that was read again. It knows the
  // list `l` alone, so `gone` stays unknown after the read too.
  const treeRead = () => location.rerender(({ listId }) => known.has(listId ?? ''))
  act(() => location.result.current.navigate(`/spaces/s/lists/l/board?task=${ID}`))
  expect([refreshTree.mock.calls.length, setPlace.mock.calls.length]).toEqual([1, 0])
  treeRead()
  expect(setPlace).toHaveBeenCalledWith({ scope: listScope('s', 'l'), tab: 'list', viewId: null })
  expect(openTask).toHaveBeenCalledWith(ID)

  act(() => location.result.current.navigate('/spaces/s/lists/gone'))
  treeRead()
  expect(say).toHaveBeenCalledOnce()
  // Still the one call from the first link: the unknown list has moved nothing.
  expect(setPlace).toHaveBeenCalledOnce()
})

test('the Table of a deleted view gives way to the List, and stays when the views can’t be read', () => {
  const [setPlace, say, unused] = [vi.fn(), vi.fn(), vi.fn()]
  const open = { scope: spaceScope('s'), tab: 'table', viewId: ID } as const
  const others = { openTask: unused, refreshTree: unused, knows: () => true }
  const { result } = renderHook(() => useTaskWebLocation({ ...open, ...others, setPlace, say }))
  // Both calls bring an empty list of views, so the last argument makes the difference: with null
  // the Table stays, with the id of the open view it gives way.
  act(() => result.current.onViews([], false, null))
  expect(setPlace).not.toHaveBeenCalled()
  act(() => result.current.onViews([], false, ID))
  expect(setPlace).toHaveBeenCalledExactlyOnceWith({ scope: open.scope, tab: 'list', viewId: null })
  expect(say).toHaveBeenCalledOnce()
})

/**
 * The content has `shownRead` as its key, so a newly shown read makes new elements, and comparing
 * elements tells whether the page was replaced. `started` is the number of the latest read that
 * has begun; it can be ahead of `shownRead` while another read is under way. `refresh` does
 * nothing, so a test has to pass in the following read itself.
 */
function showPage() {
  const readOf = (data: string, shownRead: number, started = shownRead): TasksRead<string> => ({
    ...{ state: { status: 'ready', data, pending: false }, shownRead, startedReads: () => started },
    ...{ reading: false, refreshFailed: false, missedRefresh: false, retry: () => {}, refresh: () => {} },
  })
  const page = (read: TasksRead<string>) => (
    <TaskWebPageStates name="test" read={read} words={WORDS} skeleton={null}>
      {(data, shownRead) => (
        <div key={shownRead}>
          <p data-table-frame>{data}</p>
          <input />
          <button type="button">Save</button>
        </div>
      )}
    </TaskWebPageStates>
  )
  const { rerender } = render(page(readOf('old', 1)))
  return (...read: Parameters<typeof readOf>) => rerender(page(readOf(...read)))
}

// Some tests switch to fake timers, which would leave the waiting in the next test without a
// running clock.
beforeEach(() => {
  vi.useRealTimers()
})

test('a new read waits until nobody types any more, and gives the focus back', async () => {
  const read = showPage()
  await userEvent.type(screen.getByRole('textbox'), 'half a')
  read('new', 2)
  await userEvent.keyboard(' word')
  expect(screen.getByRole('textbox')).toMatchObject({ value: 'half a word' })
  // `getByText` throws when nothing matches, so this line alone asserts that the old page is still
  // there.
  screen.getByText('old')
  const save = screen.getByRole('button')
  // A button is no text field, so the focus no longer holds the page back and the next retry can
  // show the new read.
  save.focus()
  await screen.findByText('new')
  expect(document.activeElement).toBe(screen.getByRole('button'))
  // The focus is on a button of the same name but on another element, which proves that the page
  // was replaced.
  expect(document.activeElement).not.toBe(save)
})

test('a table on a page that is replaced stays where it was scrolled to', () => {
  const read = showPage()
  const place = { scrollTop: 400, scrollLeft: 80 }
  Object.assign(screen.getByText('old'), place)
  read('new', 2)
  expect(screen.getByText('new')).toMatchObject(place)
})

test('a page that is replaced while the focus is on nothing for a moment gives it back too', async () => {
  const read = showPage()
  act(() => screen.getByRole('button').focus())
  // After the blur the active element is the body, so the button can be found again only through
  // the focus that was noted before.
  act(() => screen.getByRole('button').blur())
  read('new', 2)
  await vi.waitFor(() => expect(document.activeElement).toBe(screen.getByRole('button')))
})

test('a read that brings nothing new leaves the page alone, unless the page has saved something', async () => {
  const read = showPage()
  const before = screen.getByRole('button')
  read('old', 2)
  expect(screen.getByRole('button')).toBe(before)
  // The change marks reads up to 2 as stale. Read 3 is newer, and is shown although its data is
  // equal to what is on screen.
  act(webRefresh)
  read('old', 3)
  await vi.waitFor(() => expect(screen.getByRole('button')).not.toBe(before))
})

test('a read that has waited while the page saved something is never shown', () => {
  // Set before the page is rendered, so that the retry interval is created on the fake clock.
  vi.useFakeTimers()
  const read = showPage()
  screen.getByRole('textbox').focus()
  read('from before', 2)
  act(webRefresh)
  screen.getByRole('button').focus()
  // Time for four retries at 250 ms. The focus no longer holds the page, yet read 2 had started
  // before the change and is refused each time.
  act(() => vi.advanceTimersByTime(1000))
  screen.getByText('old')
  read('new', 3)
  screen.getByText('new')
})

test('no read from before a change is shown, neither while that is on its way nor after it', async () => {
  vi.useFakeTimers()
  const read = showPage()
  const idle = () => act(() => vi.advanceTimersByTimeAsync(1000))
  let answer = () => {}
  const changing = whileTaskPageChanges(
    new Promise<void>((resolve) => {
      // Keeps the resolver, so that the test decides when the change is done.
      answer = resolve
    }),
  )
  // Read 2 has landed while read 3 has already started. When the change is reported below, 3
  // becomes the last stale read, so both are refused and 4 is the first to be shown.
  read('landed before it', 2, 3)
  await idle()
  screen.getByText('old')
  answer()
  await changing
  act(webRefresh)
  await idle()
  read('landed after it', 3)
  await idle()
  screen.getByText('old')
  read('new', 4)
  screen.getByText('new')
})
