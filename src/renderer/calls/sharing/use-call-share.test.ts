/*
 * Runs `useCallShare` against a fake bridge and checks how its two lists and messages settle when
 * reads and changes overlap or fail. Each test holds the answers back and gives them in a chosen
 * order; the last argument of `bridge.answer` picks the call of that name, counted from 0.
 */
import { act, renderHook } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { type FakeBridge, fakeBridge } from '../../../../tests/fake-bridge'
import { useCallShare } from './use-call-share'

const ANN = { userId: 'ann', name: 'Ann', email: null }
/**
 * Leaves open whether a change was made, which makes the hook read the lists again.
 */
const UNAVAILABLE = { status: 'unavailable', retryAfterMs: null, mayBeDone: true } as const

let bridge: FakeBridge
beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  bridge = fakeBridge()
})

/**
 * Answers only the roster's read. The one for addable people is left open for the test to settle.
 */
async function sharedWithAnn() {
  const { result } = renderHook(() => useCallShare('1', { title: 'Call' }))
  act(() => result.current.start())
  await bridge.answer('calls.members', { status: 'ok', members: [ANN], sharedWithTeam: false }, 0)
  return result
}

test('a removal leaves a failed list of addable people failed', async () => {
  const share = await sharedWithAnn()
  await bridge.answer('calls.addableMembers', UNAVAILABLE, 0)
  act(() => void share.current.remove(ANN))
  await bridge.answer('calls.removeMember', { status: 'ok', userIds: [] }, 0)
  expect(share.current).toMatchObject({ roster: { people: [] }, addable: { status: 'failed' } })
})

test('a read that started before a change does not undo it', async () => {
  const share = await sharedWithAnn()
  await bridge.answer('calls.addableMembers', { status: 'ok', members: [] }, 0)
  // Starts a second read of each list before the removal. Its roster answer, given last, still
  // contains Ann and must be dropped.
  act(() => share.current.start())
  act(() => void share.current.remove(ANN))
  await bridge.answer('calls.removeMember', { status: 'ok', userIds: [] }, 0)
  await bridge.answer('calls.members', { status: 'ok', members: [ANN], sharedWithTeam: false }, 1)
  expect(share.current).toMatchObject({ roster: { people: [] }, addable: { people: [ANN] } })
})

test('a change without an answer does not look saved until a read shows it', async () => {
  const share = await sharedWithAnn()
  act(() => share.current.setSharedWithTeam(true))
  await bridge.answer('calls.setSharedWithTeam', UNAVAILABLE, 0)
  expect(share.current).toMatchObject({ roster: { sharedWithTeam: false }, line: { tone: 'error' } })
  // The hook started this second read itself, after the change went unanswered.
  await bridge.answer('calls.members', { status: 'ok', members: [ANN], sharedWithTeam: true }, 1)
  expect(share.current).toMatchObject({
    roster: { sharedWithTeam: true },
    line: null,
    heard: { key: expect.anything() },
  })
})
