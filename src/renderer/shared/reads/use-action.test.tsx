/*
 * Covers the guard that lets one run through at a time, with its busy and error state, and then a
 * failure that arrives after the component has gone. The second part runs `useStopRecording` with
 * and without `KeptPagesProvider`, because `useAction` writes a note only where `useKeptPages` is
 * not null.
 */
import { act, renderHook, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { useStopRecording } from '../recorder/use-recording-actions'
import { KeptPagesProvider } from './kept-pages'
import { useAction } from './use-action'

test('two presses start one run, and the error clears when the next run starts', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  // Each run stays pending until its entry here is called: with an error it rejects, without one
  // it resolves.
  const runs: ((problem?: Error) => void)[] = []
  const open = () =>
    new Promise<void>((resolve, reject) => runs.push((problem) => (problem ? reject(problem) : resolve())))
  const { result } = renderHook(() => useAction(open, { failed: 'It did not open.', logName: 'logs.open_failed' }))

  await act(async () => {
    result.current.run()
    // Both presses come from the same render, where `busy` is still false, so it is the `running`
    // ref that drops this one.
    result.current.run()
  })
  expect(runs).toHaveLength(1)
  expect(result.current).toMatchObject({ busy: true, error: null })

  await act(async () => runs[0]?.(new Error('No such folder')))
  expect(result.current).toMatchObject({ busy: false, error: 'It did not open.' })
  expect(logged).toHaveBeenCalledWith('logs.open_failed', expect.any(Error))

  // This run is left pending, so the check sees the state after the start and before any outcome.
  await act(async () => result.current.run())
  expect(result.current).toMatchObject({ busy: true, error: null })
})

test('a stop that fails once its button has gone is told in a note of the frame, and nowhere in a small window', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const bridge = fakeBridge()
  async function stopAndLeave(options?: Parameters<typeof renderHook>[1]) {
    const { result, unmount } = renderHook(useStopRecording, options)
    act(() => result.current.stop())
    // Unmounted while the stop is still pending, so its failure comes too late for the button.
    unmount()
    await bridge.fail('recorder.stop')
  }
  await stopAndLeave()
  expect(screen.queryByText(/Couldn't stop the recording/)).toBeNull()
  await stopAndLeave({ wrapper: ({ children }) => <KeptPagesProvider userId="maren">{children}</KeptPagesProvider> })
  await screen.findByText(/Couldn't stop the recording/)
})
