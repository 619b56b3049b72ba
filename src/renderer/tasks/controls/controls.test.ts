/*
 * Checks how the choices of a list view meet the columns that a place really has: moving a column,
 * working out the layout, converting a stored view to the held one and back, and reading widths
 * from local storage. The first three work on plain values, and only the widths need a rendered
 * hook.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { StoredListView } from '../../../bridge/tasks/saved-views'
import { listColumns } from './list-columns'
import { DEFAULT_CHOICE, listLayout, movedColumnOrder } from './list-layout'
import { useColumnWidths } from './list-preferences'
import { heldViewOf, storedViewOf } from './stored-list-view'

/**
 * Status, assignee and due, in that order.
 */
const COLUMNS = listColumns([]).slice(0, 3)
const keysOf = (columns: readonly { key: string }[]) => columns.map(({ key }) => key)

test('a column moves beside another, and nowhere else', () => {
  expect(movedColumnOrder(['a', 'b', 'c'], 'a', 'c', 'after')).toEqual(['b', 'c', 'a'])
  expect(movedColumnOrder(['a', 'b', 'c'], 'c', 'b', 'before')).toEqual(['a', 'c', 'b'])
  expect(movedColumnOrder(['a', 'b', 'c'], 'a', 'gone', 'after')).toEqual(['a', 'b', 'c'])
})

test('the layout keeps one column, and drops a sort or a grouping that the place lacks', () => {
  const choice = {
    ...DEFAULT_CHOICE,
    order: ['due'],
    hidden: keysOf(COLUMNS),
    sort: { field: 'status', dir: 'asc' },
  } as const
  const layout = listLayout(COLUMNS, false, choice, { due: 200 })
  // Columns that the order lacks share one rank after 'due', and the stable sort leaves status
  // before assignee.
  expect(keysOf(layout.all)).toEqual(['due', 'status', 'assignee'])
  // All three are hidden, so the first in order is shown anyway. The sort goes because status
  // isn't shown, and the grouping by status because the place isn't a single list.
  expect(layout).toMatchObject({ shown: [{ key: 'due', width: 200 }], sort: null, group: 'none' })
})

test('saving keeps what only the web app knows', () => {
  const stored: StoredListView = {
    ...{ v: 1, group: 'priority', subtasks: 'collapsed', density: 'compact', members: ['noor'] },
    sort: { field: 'created', dir: 'desc' },
    conditions: [{ field: 'tags', op: 'any_of', value: ['x'], match: 'all' }],
    hiddenColumns: ['created', 'dueDate'],
    columnOrder: ['dueDate', 'created', 'status'],
  }
  const held = heldViewOf(stored, COLUMNS)
  // 'created' has no column here and is left out, while the stored 'dueDate' is held as 'due'.
  expect(held.view).toMatchObject({ sort: null, hidden: ['due'], order: ['due', 'status'] })

  const view = { ...held.view, hidden: ['status'], order: ['assignee', 'status', 'due'] }
  // 'created' is still hidden and still second in the order, though the held view never contained
  // it.
  expect(storedViewOf({ ...held, view }, COLUMNS, stored)).toEqual({
    ...stored,
    sort: null,
    hiddenColumns: ['created', 'status'],
    columnOrder: ['assignee', 'created', 'status', 'dueDate'],
  })
})

test('stored widths are checked, and only the hundred places changed last are kept', () => {
  const storageKey = 'vemra.tasks.column_widths.v1.ada'
  const places = Array.from({ length: 150 }, (_, index) => [`place-${index}`, { due: 9_999, status: 'wide' }])
  localStorage.setItem(storageKey, JSON.stringify(Object.fromEntries(places)))
  const { result } = renderHook(() => useColumnWidths('ada', 'place-60'))
  // 9,999 is cut to the maximum of 600, and 'wide' is dropped because it isn't a number.
  expect(result.current.widths).toEqual({ due: 600 })

  act(() => result.current.resize('status', 1))
  const kept = Object.entries(JSON.parse(localStorage.getItem(storageKey) ?? ''))
  expect(kept).toHaveLength(100)
  // The changed place is now last, and the wanted width of 1 was raised to the minimum of 72.
  expect(kept.at(-1)).toEqual(['place-60', { due: 600, status: 72 }])
})
