/*
 * These tests drive `useRetryableRemoteState` through a fake bridge, where each test decides when
 * a read is answered or fails and when main pushes. Reads are numbered from 0 in the order they
 * were requested, so a test can settle them out of order. The store behind `authArea` sits in a
 * map of the module and starts over at loading once its last follower has unsubscribed.
 */
import { act, renderHook } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { type FakeBridge, fakeBridge } from '../../../../tests/fake-bridge'
import type { AuthState } from '../../../bridge/account/auth-state'
import type { DesktopApi } from '../../../bridge/contract'
import { useRetryableRemoteState } from './use-remote-state'

const LOST: AuthState = { status: 'signed-out', cause: 'lost' }
const OFFLINE: AuthState = { status: 'offline' }
const MFA: AuthState = { status: 'mfa-required' }

const authArea = (bridge: DesktopApi) => bridge.auth
let bridge: FakeBridge

beforeEach(() => {
  // Failed reads are logged with `console.error`, which would clutter the test output.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  bridge = fakeBridge()
})

const push = (state: AuthState) => bridge.emit('auth.onStateChanged', state)
const answer = (read: number, state: AuthState) => bridge.answer('auth.getState', state, read)
const fail = (read: number) => bridge.fail('auth.getState', read)

test('a pushed state wins over an answer or a failure that comes later', async () => {
  const { result } = renderHook(() => useRetryableRemoteState(authArea))
  expect(result.current.view).toEqual({ status: 'loading' })
  await push(LOST)
  await answer(0, OFFLINE)
  expect(result.current.view).toEqual(LOST)

  // The retry puts the view back to loading and starts read 1. The push then ends the loading, so
  // the failure of that read finds nothing left to replace.
  await act(async () => result.current.retry())
  await push(MFA)
  await fail(1)
  expect(result.current.view).toEqual(MFA)
})

test('a failed read stays until main pushes or the person tries again', async () => {
  const { result } = renderHook(() => useRetryableRemoteState(authArea))
  await fail(0)
  expect(result.current.view).toEqual({ status: 'error' })
  await push(LOST)
  expect(result.current.view).toEqual(LOST)
})

test('whoever comes later has the state at once, and reads again if the first read failed', async () => {
  renderHook(() => useRetryableRemoteState(authArea))
  await fail(0)
  // Subscribing while the view is an error starts read 1 for all followers. The third hook finds
  // MFA in place and reads nothing, hence two requests and one listener.
  const later = renderHook(() => useRetryableRemoteState(authArea))
  await answer(1, MFA)
  expect(later.result.current.view).toEqual(MFA)
  expect(renderHook(() => useRetryableRemoteState(authArea)).result.current.view).toEqual(MFA)
  expect(bridge.requests('auth.getState')).toHaveLength(2)
  expect(bridge.listenerCount('auth.onStateChanged')).toBe(1)
})

test('of two retries only the newest lands, whichever answers last', async () => {
  const { result } = renderHook(() => useRetryableRemoteState(authArea))
  await fail(0)
  await act(async () => result.current.retry())
  await act(async () => result.current.retry())
  // Read 1 is no longer the newest, so its answer is dropped and the view stays at loading until
  // read 2 lands.
  await answer(1, LOST)
  expect(result.current.view).toEqual({ status: 'loading' })
  await answer(2, MFA)
  expect(result.current.view).toEqual(MFA)
})

test('another area is read afresh, and unmounting unsubscribes', async () => {
  // It selects the same area, but stores are kept by the selector function itself, so a new
  // function gets a new store and a new read.
  const other = (bridge: DesktopApi) => bridge.auth
  const { result, rerender, unmount } = renderHook(({ area }) => useRetryableRemoteState(area), {
    initialProps: { area: authArea },
  })
  await answer(0, LOST)
  rerender({ area: other })
  await answer(1, MFA)
  expect(result.current.view).toEqual(MFA)
  unmount()
  expect(bridge.listenerCount('auth.onStateChanged')).toBe(0)
})
