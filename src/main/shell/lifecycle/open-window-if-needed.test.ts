/*
 * Drives the window opener with fake sign-in and recorder sources and counts how often it opens
 * the window. The first test varies the recorder's states under a known sign-in; the second starts
 * offline and lets the sign-in become known later.
 */
import { expect, test, vi } from 'vitest'
import { fakeLog, fakeSource } from '../../../../tests/fake-system'
import type { AuthState } from '../../../bridge/account/auth-state'
import type { RecorderState } from '../../../bridge/recorder/recorder-state'
import { openWindowIfNeeded } from './open-window-if-needed'

const SIGNED_IN: AuthState = { status: 'signed-in', user: { id: 'mara', email: 'mara@example.com', name: null } }
const SIGNED_OUT: AuthState = { status: 'signed-out', cause: null }
const NEEDS_PERMISSION: RecorderState = { status: 'needs-permission', missing: ['microphone'] }

// The columns are the name, sign-in, first recorder state, later ones and expected openings. In
// the first row the missing permission comes after the window has opened and must not open it
// again. In the last, "idle" ends the watch, so the permission missing later opens nothing.
test.each<[string, AuthState, RecorderState, RecorderState[], number]>([
  ['signed out', SIGNED_OUT, { status: 'off', signedOutDuring: null }, [NEEDS_PERMISSION], 1],
  ["signed out on a computer that can't record", SIGNED_OUT, { status: 'unsupported' }, [], 1],
  ['a permission is missing', SIGNED_IN, { status: 'starting' }, [NEEDS_PERMISSION], 1],
  ['all is well at first', SIGNED_IN, { status: 'starting' }, [{ status: 'idle' }, NEEDS_PERMISSION], 0],
])('%s', async (_name, authState, first, later, opened) => {
  const recorder = fakeSource(first)
  const openWindow = vi.fn()
  const auth = { getState: async () => authState, onStateChanged: () => () => {} }
  openWindowIfNeeded({ auth, recorder, openWindow, log: fakeLog() })
  // Lets the promise from `getState` deliver the sign-in before the recorder moves on.
  await new Promise(setImmediate)
  for (const state of later) {
    recorder.push(state)
    await new Promise(setImmediate)
  }
  expect(openWindow).toHaveBeenCalledTimes(opened)
})

test.each([
  { next: SIGNED_OUT, opened: 1 },
  { next: SIGNED_IN, opened: 0 },
])('a start without a connection is watched until the sign-in is known: $next.status', async ({ next, opened }) => {
  const auth = fakeSource<AuthState>({ status: 'offline' })
  const openWindow = vi.fn()
  const recorder = fakeSource<RecorderState>({ status: 'unsupported' })
  // The opener expects a promise from the sign-in's `getState`, while the fake source answers at
  // once.
  const source = { onStateChanged: auth.onStateChanged, getState: async () => auth.getState() }
  openWindowIfNeeded({ auth: source, recorder, openWindow, log: fakeLog() })
  await new Promise(setImmediate)
  // The recorder has settled here, yet "offline" leaves the sign-in unknown, so the watch goes on.
  expect(openWindow).not.toHaveBeenCalled()
  auth.push(next)
  expect(openWindow).toHaveBeenCalledTimes(opened)
})
