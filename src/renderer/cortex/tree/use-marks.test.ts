/*
 * Covers the marks from the stored text to the hook: parsing, the key per person and workspace,
 * changes from another window and a storage that refuses. The tests that toggle use different
 * workspace ids, so that marks left in storage by one don't show up in another.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { MAX_KEPT, marksKey, readMarks, useMarks } from './use-marks'

function renderPins(userId: string, workspace: string | null) {
  const initialProps = { userId, workspace }
  return renderHook((props) => useMarks('pins', props.userId, props.workspace), { initialProps })
}

// The 1,025 characters are one over the longest id that readMarks keeps; the repeated b keeps its
// first place.
test.each([
  [null, []],
  ['[oops', []],
  ['{"a":1}', []],
  [JSON.stringify(['b', 7, '', 'a', 'b', 'x'.repeat(1_025)]), ['b', 'a']],
])('stored as %s', (stored, ids) => {
  expect(readMarks(stored)).toEqual(ids)
})

test('marks belong to one person in one workspace, also the one that nobody chose', () => {
  const { result, rerender } = renderPins('maren', '')
  act(() => result.current.toggle('a'))
  for (const other of [
    { userId: 'noor', workspace: '' },
    { userId: 'maren', workspace: 'w2' },
  ]) {
    rerender(other)
    expect(result.current.ids).toEqual([])
  }
  rerender({ userId: 'maren', workspace: '' })
  expect(result.current.ids).toEqual(['a'])
})

test('nothing is pinned before the workspace is known', () => {
  const { result } = renderPins('maren', null)
  act(() => result.current.toggle('a'))
  expect(result.current.ids).toEqual([])
})

test('follows another window, and a full list still takes a new mark', () => {
  const { result } = renderPins('maren', 'full')
  const newValue = JSON.stringify(Array.from({ length: MAX_KEPT }, (_, index) => `pin ${index}`))
  // A browser doesn't send this event to the window that made the change, so the test sends it by
  // hand.
  act(
    () => void window.dispatchEvent(new StorageEvent('storage', { key: marksKey('pins', 'maren', 'full'), newValue })),
  )
  // The 201st mark pushes out only pin 0, so pin 1 is still there.
  act(() => result.current.toggle('new'))
  expect([result.current.has('pin 1'), result.current.has('new')]).toEqual([true, true])
})

test('a mark that cannot be stored is held in memory', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const setItem = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new RangeError('full')
  })
  const { result } = renderPins('maren', 'refusing')
  // The state takes the mark before the write is tried, so a refused write doesn't lose it.
  act(() => result.current.toggle('a'))
  setItem.mockRestore()
  expect(result.current.ids).toEqual(['a'])
  expect(warn).toHaveBeenCalledWith('cortex.marks_not_kept', { error: 'RangeError' })
})
