import { act, renderHook } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import type { AuthState } from '../../../bridge/account/auth-state'
import type { DesktopApi } from '../../../bridge/contract'
import { useRetryableRemoteState } from './use-remote-state'

const LOST: AuthState = { status: 'signed-out', cause: 'lost' }
const OFFLINE: AuthState = { status: 'offline' }
const MFA: AuthState = { status: 'mfa-required' }

const authArea = (bridge: DesktopApi) => bridge.auth
type Read = { readonly resolve: (state: AuthState) => void; readonly reject: (error: Error) => void }
let reads: Read[]
let listeners: Set<(state: AuthState) => void>

beforeEach(() => {
  reads = []
  listeners = new Set()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const getState = () => new Promise<AuthState>((resolve, reject) => reads.push({ resolve, reject }))
  const onStateChanged = (listener: (state: AuthState) => void) => {
    listeners.add(listener)
    return () => void listeners.delete(listener)
  }
  vi.stubGlobal('vemra', { auth: { getState, onStateChanged } })
})

const push = (state: AuthState) => act(async () => listeners.forEach((listener) => void listener(state)))
const answer = (read: number, state: AuthState) => act(async () => reads[read]?.resolve(state))
const fail = (read: number) => act(async () => reads[read]?.reject(new Error('No main process')))

test('a pushed state wins over an answer or a failure that comes later', async () => {
  const { result } = renderHook(() => useRetryableRemoteState(authArea))
  expect(result.current.view).toEqual({ status: 'loading' })
  await push(LOST)
  await answer(0, OFFLINE)
  expect(result.current.view).toEqual(LOST)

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

test('of two retries only the newest lands, whichever answers last', async () => {
  const { result } = renderHook(() => useRetryableRemoteState(authArea))
  await fail(0)
  await act(async () => result.current.retry())
  await act(async () => result.current.retry())
  await answer(1, LOST)
  expect(result.current.view).toEqual({ status: 'loading' })
  await answer(2, MFA)
  expect(result.current.view).toEqual(MFA)
})

test('another area is read afresh, and unmounting unsubscribes', async () => {
  const other = (bridge: DesktopApi) => bridge.auth
  const { result, rerender, unmount } = renderHook(({ area }) => useRetryableRemoteState(area), {
    initialProps: { area: authArea },
  })
  await answer(0, LOST)
  rerender({ area: other })
  await answer(1, MFA)
  expect(result.current.view).toEqual(MFA)
  unmount()
  expect(listeners.size).toBe(0)
})
