/*
 * Drives the hook through a fake bridge to pin which hours show after a refused save and which
 * workspace a save is addressed to. The first test gives the answers by hand, so it decides what
 * happens while a save is under way.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fakeBridge } from '../../../../../tests/fake-bridge'
import { setWorkWorkspace } from '../../../../renderer/shared/unsent/begin-work'
import { useWorkloadCapacity } from './use-workload-capacity'

const ID = '6f1c2a90-4b7d-4e25-9a3e-5d0c8b7a6f21'

test.each([
  ['brings back the last choice', null, 12],
  ['leaves what was read since', { [ID]: 24 }, 24],
])('a refused change of somebody’s hours %s', async (_name, readMeanwhile, shown) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const bridge = fakeBridge()
  const { result, rerender } = renderHook(({ hours }) => useWorkloadCapacity(ID, hours), {
    initialProps: { hours: { [ID]: 8 } },
  })
  const answer = (status: number) =>
    act(() => bridge.answer('tasks.webRequest', { kind: 'answer', status, body: '{}' }))
  await act(async () => result.current.choose(ID, 12, 'Ann'))
  await answer(200)
  await act(async () => result.current.choose(ID, 16, 'Ann'))
  // A new object counts as a new read. It drops the 12 that was kept to fall back on, so the 403
  // uncovers the server's 24.
  if (readMeanwhile) rerender({ hours: readMeanwhile })
  await answer(403)
  expect(result.current.storedByUserId[ID]).toBe(shown)
})

test('hours go to the workspace in which they were chosen', async () => {
  setWorkWorkspace({ id: 'tidewell', name: 'Tidewell' })
  onTestFinished(() => setWorkWorkspace(null))
  const bridge = fakeBridge()
  // One object for all renders: the hook takes a new one for a new read, and would render without
  // end.
  const hours = {}
  const { result } = renderHook(() => useWorkloadCapacity(ID, hours))
  await act(async () => {
    result.current.choose(ID, 12, 'Ann')
    setWorkWorkspace({ id: 'other', name: 'Other' })
  })
  expect(bridge.requests('tasks.webRequest').map(([, workspaceId]) => workspaceId)).toEqual(['tidewell'])
})
