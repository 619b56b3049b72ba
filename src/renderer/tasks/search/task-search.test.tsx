/*
 * Runs the search panel on fake timers, with a bridge whose answers the test gives out of order.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { SearchPanel } from './task-search'
import { SEARCH_WAIT_MS } from './use-task-search'

afterEach(() => vi.useRealTimers())

const hit = (id: string, listId: string | null = 'l') => ({
  id,
  key: id,
  title: id,
  listId,
  listName: null,
  parentId: null,
})

test('it searches when the typing pauses, drops a late answer, and opens only what can be opened', async () => {
  vi.useFakeTimers()
  const bridge = fakeBridge()
  const onOpen = vi.fn()
  render(<SearchPanel spaceId="s" onOpen={onOpen} />)
  const box = screen.getByRole('combobox')
  function type(...texts: string[]) {
    // No time passes between these changes, so only the last text of a call outlives the pause.
    for (const value of texts) fireEvent.change(box, { target: { value } })
    act(() => vi.advanceTimersByTime(SEARCH_WAIT_MS))
  }

  type('  ')
  type('e', 'echo ')
  type('organ')
  expect(bridge.requests('tasks.searchTasks').map(([, words]) => words)).toEqual(['echo', 'organ'])
  // The newer search is answered first, so the answer for "echo" comes too late to be shown.
  await bridge.answer('tasks.searchTasks', { status: 'ok', tasks: [hit('hidden', null), hit('organ')] }, 1)
  await bridge.answer('tasks.searchTasks', { status: 'ok', tasks: [hit('echo')] })

  // The first Enter meets the task without a list and opens nothing. ArrowUp wraps from index 0 to
  // 1, where the second Enter opens "organ".
  for (const key of ['Enter', 'ArrowUp', 'Enter']) fireEvent.keyDown(box, { key })
  expect(onOpen.mock.calls).toEqual([[hit('organ')]])
})
