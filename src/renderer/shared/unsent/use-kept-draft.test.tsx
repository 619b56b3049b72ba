/*
 * Checks when `useKeptDraft` puts a kept text back, and which texts it hands over to be held.
 */
import { renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { useKeptDraft } from './use-kept-draft'

test.each([
  { box: 'a new box', typed: [], back: ['Left'], told: [] },
  { box: 'a box in which somebody types', typed: ['N'], back: [], told: ['N'] },
  { box: 'a box whose text was just sent', typed: ['New', ''], back: [], told: ['New', ''] },
])('$box gets back $back', async ({ typed, back, told }) => {
  const bridge = fakeBridge()
  const putBack = vi.fn()
  const { rerender } = renderHook((text) => useKeptDraft('studio', text, putBack), { initialProps: '' })
  // These renders come before the answer, so the box already counts as used when "Left" arrives.
  for (const text of typed) rerender(text)
  await bridge.answer('drafts.held', 'Left')
  expect(putBack.mock.calls.flat()).toEqual(back)
  // The first, empty render is never handed over, but the empty text after "New" is.
  expect(bridge.requests('drafts.hold').map(([, text]) => text)).toEqual(told)
})
