/*
 * Checks which error useClientChoice shows after a save that got no answer, depending on what the
 * next read of the call says. Each row holds that read, or null when it fails, and the error
 * expected afterwards.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../../tests/fake-bridge'
import type { CallDetail } from '../../../../bridge/calls/call-record'
import { CALL_CLIENT_COPY, useClientChoice } from './use-client-choice'

/** Only what the choice reads. */
const callOf = (agencyClientId: string, agencyClientSource = 'person') =>
  ({ callId: 'c', title: 'Call', agencyClientId, agencyClientSource }) as CallDetail

// The third row has the wanted id but still the source "proposed", which doesn't count as saved.
test.each([
  ['shows the client', callOf('new'), null],
  ['shows another one', callOf('old'), CALL_CLIENT_COPY.saveFailed],
  ['still calls it a suggestion', callOf('new', 'proposed'), CALL_CLIENT_COPY.saveFailed],
  ['fails', null, CALL_CLIENT_COPY.mayNotHaveSavedUnchecked],
])('after a save without an answer, the next read %s', async (_, read, error) => {
  const bridge = fakeBridge()
  const finish = vi.fn<(isRead: boolean) => void>()
  // Stays pending until finish is called, which leaves time to check the message shown before the
  // read.
  const refresh = () => new Promise<boolean>((resolve) => finish.mockImplementation(resolve))
  const { result, rerender } = renderHook((dto) => useClientChoice(dto, refresh), { initialProps: callOf('old') })
  act(() => void result.current.save('new', 'New'))
  await bridge.answer('calls.setClient', { status: 'unavailable', retryAfterMs: null, mayBeDone: true })
  expect(result.current.error).toBe(CALL_CLIENT_COPY.mayNotHaveSaved)
  // At this moment the hook still holds the old client, so a successful read first gives the
  // saveFailed text. Rendering the new client then clears it.
  await act(async () => finish(read !== null)) // Before the read is rendered.
  if (read) rerender(read)
  expect(result.current.error).toBe(error)
  rerender(callOf('a colleague’s')) // It says nothing about this save.
  expect(result.current.error).toBe(error)
})
