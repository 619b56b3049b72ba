/*
 * Exercises the section menu through its rendered options, then the placement of the classic menu
 * as plain arithmetic. `showMenu` renders the menu and returns spies along with helpers that
 * render it again or press a key. Keys go straight to `handleRef`, the way the editor delivers
 * them, not through the DOM.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { createRef } from 'react'
import { expect, test, vi } from 'vitest'
import '../../../../tests/test-editor'
import { computeSlashMenuPosition } from './menu-position'
import type { SuggestionKeyHandle, SuggestionRow } from './suggestion-row'
import { type SuggestionSection, SuggestionSectionMenu } from './suggestion-section-menu'

const row = (key: string, more?: Partial<SuggestionRow>) => ({ key, title: key, run: () => {}, ...more })
const section = (id: string, items: SuggestionRow[], note?: string) => ({ id, label: id, items, note })
/**
 * The title of the active row, as these rows have no label of their own, or undefined while none
 * is active.
 */
const active = () => screen.queryByRole('option', { selected: true })?.ariaLabel

function showMenu(first: SuggestionSection[]) {
  const handleRef = createRef<SuggestionKeyHandle>()
  const handlers = { onPick: vi.fn(), onClose: vi.fn() }
  const menu = (sections: SuggestionSection[], listKey = 'a') => (
    <SuggestionSectionMenu ariaLabel="Mention" {...{ sections, listKey, handleRef, ...handlers }} />
  )
  const { rerender } = render(menu(first))
  return {
    ...handlers,
    show: (sections: SuggestionSection[], listKey?: string) => rerender(menu(sections, listKey)),
    // Resolves to whether the menu took the key, after `act` has applied the state changes.
    press: (key: string) => act(async () => handleRef.current?.onKeyDown(new KeyboardEvent('keydown', { key }))),
  }
}

test('rows that arrive keep the chosen row active, and another query resets it', async () => {
  const dates = section('Date', [row('today'), row('tomorrow')])
  const { show, press } = showMenu([section('People', [], 'Loading…'), dates])
  await press('ArrowDown')
  // `tomorrow` moves from index 1 to 2 as Ann arrives in front, so only a search by key can keep
  // it active.
  show([section('People', [row('Ann')]), dates])
  expect(active()).toBe('tomorrow')
  show([section('People', [row('Ann')]), dates], 'an')
  expect(active()).toBe('Ann')
})

test('a row that needs a choice is reached by the arrows alone', async () => {
  const { press, onPick } = showMenu([section('Pages', [row('new', { pickOnlyWhenChosen: true })])])
  fireEvent.mouseMove(screen.getByRole('option'))
  expect(active()).toBeUndefined()
  expect(await press('Enter')).toBe(false)
  // With a single row the step is 0: the index stays 0, but the row now counts as chosen and Enter
  // works.
  await press('ArrowUp')
  await press('Enter')
  expect(onPick).toHaveBeenCalledOnce()
})

test('notes alone leave the arrows to the editor, and an empty menu closes', async () => {
  const { show, press, onClose } = showMenu([section('People', [], 'Loading…')])
  expect(await press('ArrowDown')).toBe(false)
  show([section('People', [])])
  show([])
  expect(onClose).toHaveBeenCalledOnce()
})

// In the second case 800 - 720 - 4 - 8 = 68 pixels are left below and 688 above, so the menu opens
// above at 700 - 4 - 300 = 396. In the last, 900 pixels fit nowhere: the top is held at the margin
// of 8, and the height is cut to 800 - 8 - 8 = 784.
test.each([
  [100, 50, 300, { top: 124, left: 50, placement: 'below', maxHeight: 300 }],
  [700, 2, 300, { top: 396, left: 8, placement: 'above', maxHeight: 300 }],
  [380, 990, 500, { top: 292, left: 692, placement: 'below', maxHeight: 500 }],
  [380, 990, 900, { top: 8, left: 692, placement: 'below', maxHeight: 784 }],
])('places the classic menu for a caret at %i, %i and a height of %i', (top, left, height, expected) => {
  const caret = { top, bottom: top + 20, left }
  const viewport = { width: 1000, height: 800 }
  expect(computeSlashMenuPosition({ caret, menu: { width: 300, height }, viewport })).toEqual(expected)
})
