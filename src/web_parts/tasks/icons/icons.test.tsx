/*
 * Checks which stored values count as an icon, and what is left on screen when two icon choices
 * overlap and the server refuses some of them.
 */
import { act, renderHook } from '@testing-library/react'
import { beforeEach, expect, test } from 'vitest'
import { type FakeBridge, fakeBridge } from '../../../../tests/fake-bridge'
import { beginUndoableChange } from '../../../renderer/shared/undo-offers'
import { formatIconValue, parseLeadingIcon } from '../../kit/icons/icon-value'
import { useListIcon } from './use-list-icon'

const PICTURE = `/api/attachments/images/list/6f1c2a90-4b7d-4e25-9a3e-5d0c8b7a6f21/6f1c2a90-4b7d-4e25-9a3e-5d0c8b7a6f22.png`

// An emoji counts only when it stands alone: a joined one with a skin tone is still one, two in a
// row are none. "toString" is a name that every plain object inherits, so a careless lookup would
// find it.
test.each([
  ['🎻', { kind: 'emoji', char: '🎻' }],
  ['👩🏽‍🚀', { kind: 'emoji', char: '👩🏽‍🚀' }],
  ['🎻🎻', null],
  ['H', null],
  ['', null],
  [7, null],
  [formatIconValue('folder'), { kind: 'icon', name: 'folder' }],
  [formatIconValue('toString'), null],
  [PICTURE, { kind: 'picture', src: PICTURE }],
  ['https://elsewhere.test/a.png', null],
])('%o is the icon %o', (value, icon) => {
  expect(parseLeadingIcon(value)).toEqual(icon)
})

let bridge: FakeBridge
beforeEach(() => {
  bridge = fakeBridge()
})
/**
 * Wrapped in act so that the updates an answer causes are applied before the next check.
 */
const reply = (status: 'ok' | 'refused') => act(() => bridge.answer('tasks.setListIcon', { status }))

// A refused choice falls back to the last saved value. If A is saved and B refused, A is left; if
// both are refused, the stored S returns.
test.each([
  { answers: ['refused', 'ok'], left: 'B' },
  { answers: ['ok', 'refused'], left: 'A' },
  { answers: ['refused', 'refused'], left: 'S' },
] as const)('two quick choices that end as $answers leave $left', async ({ answers, left }) => {
  const list = { listId: 'l', listName: 'Hall', stored: 'S', onSaved: () => {} }
  const { result } = renderHook(() => useListIcon(list))
  const hasUndoKey = beginUndoableChange()
  await act(async () => {
    void result.current.saveIcon('A')
    void result.current.saveIcon('B')
  })
  // Both choices are made, but B waits until A has been answered.
  expect(bridge.requests('tasks.setListIcon')).toEqual([['l', 'A', '']])
  for (const answer of answers) await reply(answer)
  expect(bridge.requests('tasks.setListIcon')).toHaveLength(2)
  expect(result.current.icon).toBe(left)
  expect(hasUndoKey()).toBe(false)
})
