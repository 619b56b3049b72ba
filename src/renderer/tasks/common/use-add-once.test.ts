/*
 * Takes one instance of the hook through five adds of the same content, so each result depends on
 * what the earlier tries left unconfirmed.
 */
import { renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { useAddOnce } from './use-add-once'

test('what may have arrived is looked for before it is sent again, and nothing is sent while that fails', async () => {
  const { addOnce } = renderHook(() => useAddOnce()).result.current
  const send = vi.fn(async () => ({ status: 'unavailable', mayBeDone: true }) as const)
  const add = async (content: string, found: { id: string }[] | null) => {
    const answer = await addOnce({ content, knownIds: () => new Set(), send, findNew: async () => found })
    return [answer.status, send.mock.calls.length]
  }
  expect(await add('2h', null)).toEqual(['unavailable', 1])
  expect(await add('2h', null)).toEqual(['thrown', 1])
  expect(await add('2h', [{ id: 'new' }])).toEqual(['arrived', 1])
  // The find above settled the earlier try, so this add sends at once. An empty look counts as not
  // arrived and leaves nothing unconfirmed.
  expect(await add('2h', [])).toEqual(['unavailable', 2])
  expect(await add('2h', [{ id: 'new' }])).toEqual(['arrived', 3])
})
