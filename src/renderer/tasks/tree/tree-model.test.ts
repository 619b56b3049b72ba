/*
 * Pins the behaviour of the tree's logic without rendering the tree: the order of the rows, key
 * actions, the tab stop, what a drop means, the stored open state, the drop hover and the placing
 * of a panel. Most cases read one shared fixture, either through the rows that show or through the
 * lookup by id, which also knows rows inside closed parents. The hook is run on its own, and the
 * two tests that need layout supply what the page would measure.
 */
import { act, renderHook } from '@testing-library/react'
import { assert, expect, onTestFinished, test, vi } from 'vitest'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { TREE_FIXTURE } from '../common/task-fixtures'
import { listScope, spaceScope } from '../screen/placed-scope'
import { dropOf } from './row-drop'
import { createTreeDrop } from './task-drop'
import { rovingKey, treeItems, treeKeyAction, visibleNodes } from './tree-model'
import { placePopover } from './tree-popover'
import { readTreeOpen, useTreeOpen } from './use-tree-open'

/**
 * Ostrava stays closed, so its list Rooms has no node here. Museum is open without child rows,
 * which the key cases below rely on.
 */
const NODES = visibleNodes(TREE_FIXTURE, (id) => ['Projects', 'Harbour', 'Museum'].includes(id))

test('the lists of a folder without a row show directly under the space', () => {
  expect(NODES.map(({ key, depth }) => `${depth}${key}`).join(' ')).toBe(
    '0Projects 1Harbour 2Hall 2Seats 1Ostrava 1Museum 1Tenders 1Misc 0Handbook',
  )
})

// Rooms has no node, so even Enter gives null. ArrowRight on Museum gives null because it is open
// with nothing to step into, while ArrowLeft still closes it.
test.each([
  ['Seats', 'ArrowDown', 'focus Ostrava'],
  ['Handbook', 'ArrowDown', null],
  ['Projects', 'ArrowUp', null],
  ['Seats', 'End', 'focus Handbook'],
  ['Harbour', 'ArrowRight', 'focus Hall'],
  ['Ostrava', 'ArrowRight', 'toggle Ostrava'],
  ['Museum', 'ArrowRight', null],
  ['Museum', 'ArrowLeft', 'toggle Museum'],
  ['Seats', 'ArrowLeft', 'focus Harbour'],
  ['Misc', 'ArrowLeft', 'focus Projects'],
  ['Handbook', 'ArrowLeft', null],
  ['Hall', ' ', 'activate Hall'],
  ['Rooms', 'Enter', null],
])('on %s, the key %j does: %s', (at, key, expected) => {
  const action = treeKeyAction(NODES, at, key)
  expect(action && `${action.type} ${action.key}`).toBe(expected)
})

// In the first case Rooms is hidden, so its closed parent Ostrava wins before Hall is considered.
// Week has no node either, which leaves the first row.
test('the tab stop falls back from the focused row to its ancestors, the open place and the first row', () => {
  expect(rovingKey(NODES, ['Rooms', 'Ostrava', 'Projects'], 'Hall')).toBe('Ostrava')
  expect(rovingKey(NODES, [], 'Hall')).toBe('Hall')
  expect(rovingKey(NODES, [], 'Week')).toBe('Projects')
})

// Among siblings the direction decides the side: Harbour goes down to Museum and lands after it,
// Museum goes up to Harbour and lands before it. A drop on the parent that already holds the row
// gives null.
test.each([
  ['Handbook', 'Projects', null],
  ['Harbour', 'Projects', null],
  ['Harbour', 'Rooms', null],
  ['Harbour', 'Handbook', { kind: 'move-folder', spaceId: 'Handbook', place: null }],
  ['Harbour', 'Guides', { kind: 'move-folder', spaceId: 'Handbook', place: { beforeId: 'Guides' } }],
  ['Harbour', 'Museum', { kind: 'reorder', entity: 'Folder', place: { afterId: 'Museum' } }],
  ['Museum', 'Harbour', { kind: 'reorder', entity: 'Folder', place: { beforeId: 'Harbour' } }],
  ['Hall', 'Hall', null],
  ['Hall', 'Harbour', null],
  ['Hall', 'Handbook', null],
  ['Hall', 'Misc', null],
  ['Misc', 'Week', null],
  ['Misc', 'Tenders', { kind: 'reorder', entity: 'List', place: { beforeId: 'Tenders' } }],
  ['Misc', 'Guides', { kind: 'move-list', folderId: 'Guides', place: null }],
  ['Hall', 'Rooms', { kind: 'move-list', folderId: 'Ostrava', place: { beforeId: 'Rooms' } }],
])('dropping %s on %s', (id, overId, expected) => {
  // Looked up by id and not among the visible nodes, so Rooms and Guides can be targets whatever
  // is open.
  const items = treeItems(TREE_FIXTURE)
  const [dragged, over] = [items.get(id), items.get(overId)]
  // A misspelt id fails here and can't pass for one of the null cases.
  assert(dragged && over)
  expect(dropOf(dragged, over)).toEqual(expected && { id, ...expected })
})

test('the stored open rows are cleaned and capped', () => {
  const ids = Array.from({ length: 250 }, (_, at) => `id-${at}`)
  // Of the 253 entries, 7 and '../x' are dropped and the second id-0 adds nothing. That leaves
  // 250, of which the last 200 stay, id-50 to id-249. The shown id is one character past the
  // longest that this test expects to be refused.
  const stored = JSON.stringify({ open: [...ids, 'id-0', 7, '../x'], shown: 'x'.repeat(201) })
  expect(readTreeOpen(stored)).toEqual({ open: ids.slice(50), shown: null })
  // Valid JSON of the wrong shape reads as the empty state.
  expect(readTreeOpen('["id-0"]')).toEqual({ open: [], shown: null })
})

test('a place is revealed once, so a folder that was closed stays closed, also after a restart', () => {
  const hall = listScope('Projects', 'Hall')
  const start = () => renderHook((scope: TaskScope) => useTreeOpen('ada', TREE_FIXTURE, scope), { initialProps: hall })
  const before = start()
  expect(before.result.current.isOpen('Harbour')).toBe(true)
  act(() => before.result.current.toggle('Harbour'))

  // A second instance stands for the restart. It starts on the same list, which already counts as
  // revealed, so Harbour isn't opened again.
  const { result, rerender } = start()
  expect(result.current.isOpen('Harbour')).toBe(false)
  // Going elsewhere and back makes Hall a newly shown place, which reveals it once more.
  rerender(spaceScope('Handbook'))
  rerender(hall)
  expect(result.current.isOpen('Harbour')).toBe(true)
})

test('dragged tasks find the list row under the pointer, and only a change is told', () => {
  const row = document.createElement('div')
  row.innerHTML = '<div data-drop-list="hall" aria-label="Main hall"><span></span></div>'
  // The body comes first and has no matching ancestor, so the search must go on to the span and
  // climb from there to the row.
  document.elementsFromPoint = (x) => (x < 100 ? [document.body, ...row.querySelectorAll('span')] : [document.body])
  onTestFinished(() => void Reflect.deleteProperty(document, 'elementsFromPoint'))
  const drop = createTreeDrop()
  const listener = vi.fn()
  drop.subscribe(listener)

  expect(drop.track({ x: 10, y: 0 }, 2)).toEqual({ listId: 'hall', name: 'Main hall', count: 2 })
  drop.track({ x: 20, y: 0 }, 2)
  expect(drop.track({ x: 200, y: 0 }, 2)).toBeNull()
  drop.end()
  // Entering and leaving the row are the two changes. The second move keeps list and count, and
  // `end` finds the hover already null.
  expect(listener).toHaveBeenCalledTimes(2)
})

test('a panel stays inside the window, and at the left edge if it is wider', () => {
  // These are read-only getters on the prototype, so own properties have to shadow them.
  const panel = Object.defineProperties(document.createElement('div'), {
    offsetWidth: { value: innerWidth + 10 },
    offsetHeight: { value: 100 },
  })
  placePopover(panel, { top: innerHeight - 10, left: 50 })
  // The room to the left is -10, so 50 is first cut to -14 and then raised to the edge of 4. The
  // top is cut to the window height less 100 for the panel and 4 for the edge.
  expect([panel.style.left, panel.style.top]).toEqual(['4px', `${innerHeight - 104}px`])
})
