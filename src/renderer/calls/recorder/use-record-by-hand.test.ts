/*
 * Checks that a failed start by hand still reaches the person after the component that asked for
 * it is gone.
 */
import { act, renderHook, screen } from '@testing-library/react'
import { test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { useRecordByHand } from './use-record-by-hand'

test('a recording that does not start is told to a person who has left the calls', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const bridge = fakeBridge()
  const { result, unmount } = renderHook(useRecordByHand)
  act(() => void result.current.start())
  // Unmounts before the failure, so the hook's own `error` can no longer be rendered.
  unmount()
  await bridge.fail('recorder.recordByHand')
  await screen.findByText(/Couldn't start recording/)
})
