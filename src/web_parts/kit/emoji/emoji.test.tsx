/*
 * Checks the arrow key arithmetic, the search and the recent list by direct calls, then the whole
 * picker through the keyboard. The two picker tests hold the panel's loading in a promise of their
 * own, so they decide when it fails or finishes. Their typing relies on the search box taking the
 * focus when the popover opens.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { lazyComponent } from '../../../renderer/shared/layout/lazy-component'
import { EmojiPicker } from './emoji-picker'
import { nextEmojiPosition } from './emoji-positions'
import { searchEmoji } from './emoji-sections'
import { readRecentEmoji, recordRecentEmoji } from './recent-emoji'

// Sections 0 and 2 are empty, so a move between 1 and 3 has to skip them. Up from index 5 of
// section 3 aims at 8 + 5 = 13 in section 1, which has 10 emoji, and stops at 9.
test.each([
  ['ArrowDown', [1, 3], [1, 9]],
  ['ArrowDown', [1, 9], [3, 1]],
  ['ArrowUp', [3, 5], [1, 9]],
  ['ArrowLeft', [3, 0], [1, 9]],
  ['ArrowRight', [1, 9], [3, 0]],
  ['ArrowLeft', [1, 0], null],
  ['ArrowRight', [3, 19], null],
] as const)('%s moves from %j to %j', (key, [section, index], to) => {
  expect(nextEmojiPosition([0, 10, 0, 20], { section, index }, key, 8)).toEqual(to && { section: to[0], index: to[1] })
})

test.each([
  ['\u2764', ['\u2764\uFE0F']],
  [' Thumbs  UP ', ['👍']],
  ['pinata', ['🪅']],
  ['flag portugal', ['🇵🇹']],
  ['?!', []],
  ['', []],
])('a search for "%s" finds %j', (query, chars) => {
  expect(searchEmoji(query).map(({ char }) => char)).toEqual(chars)
})

test('keeps 24 recent emoji without repeats, and ignores a damaged list', () => {
  const stored = Array.from({ length: 30 }, (_, index) => `e${index}`)
  localStorage.setItem('vemra.emoji.recent', JSON.stringify(stored))
  const recent = recordRecentEmoji('e1')
  // Only the first 24 of the 30 are read. `e1` moves to the front, and `e0` with `e2` to `e23`
  // makes 24 again.
  expect(recent).toEqual(['e1', 'e0', ...stored.slice(2, 24)])
  // One empty string makes the whole list invalid, so the list kept in memory by the call above is
  // returned.
  localStorage.setItem('vemra.emoji.recent', '["a", ""]')
  expect(readRecentEmoji()).toEqual(recent)
})

test('a grid that failed to load is fetched again, and the search survives', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const handlers = { onPick: vi.fn(), onCancel: vi.fn(), onDismiss: vi.fn(), onPanelReplaced: vi.fn() }
  let failLoad = (_error: Error) => {}
  const load = new Promise<never>((_resolve, reject) => {
    failLoad = reject
  })
  render(
    <EmojiPicker searchable anchorRef={{ current: document.body }} panel={lazyComponent(() => load)} {...handlers} />,
  )
  await userEvent.keyboard('rocket')
  failLoad(new Error('No chunk'))
  await screen.findByRole('button', { name: 'Try again' })
  // The retry button takes the focus when it appears, so Enter presses it. The focus then returns
  // to the search box, where the next Enter picks.
  await userEvent.keyboard('{Enter}')
  await screen.findByRole('button', { name: 'rocket' })
  await userEvent.keyboard('{Enter}')
  expect(handlers.onPick).toHaveBeenCalledWith('🚀')
  expect(handlers.onPanelReplaced).toHaveBeenCalledOnce()
})

test('Enter picks the first that was searched for, also before the grid has loaded', async () => {
  const handlers = { onPick: vi.fn(), onCancel: vi.fn(), onDismiss: vi.fn() }
  let load = () => {}
  const asked = new Promise<void>((resolve) => {
    load = resolve
  })
  const panel = lazyComponent(async () => {
    await asked
    return (await import('./emoji-picker-panel')).EmojiPickerPanel
  })
  render(<EmojiPicker searchable anchorRef={{ current: document.body }} panel={panel} {...handlers} />)
  // Enter comes while nothing can be picked yet. The picker remembers it and clicks the first
  // result once the loading message goes away.
  await userEvent.keyboard('rocket{Enter}')
  load()
  await vi.waitFor(() => expect(handlers.onPick).toHaveBeenCalledExactlyOnceWith('🚀'))
})
