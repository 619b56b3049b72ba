/*
 * Checks the scope that `useInboxScope` derives from main's workspace state, before and after that
 * state arrives. Each case feeds one state through the fake bridge and compares the whole scope.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { KeptPagesProvider } from '../reads/kept-pages'
import { useInboxScope } from './use-inbox-scope'

const TIDEWELL = { id: 'tidewell', name: 'Tidewell' }

// Without a chosen workspace the key is still a real one, `["maren",""]`, so reads can start; only
// a null key holds them back.
test.each([
  {
    who: 'has chosen a workspace',
    choice: { chosen: TIDEWELL, options: [TIDEWELL] },
    scope: { key: '["maren","tidewell"]', workspace: 'tidewell', canPickWorkspace: true },
  },
  {
    who: 'has one workspace and never chooses',
    choice: { chosen: null, options: [] },
    scope: { key: '["maren",""]', workspace: '', canPickWorkspace: false },
  },
  {
    who: 'has lost the only workspace on offer, and must be told what to do',
    choice: { chosen: null, options: [], lost: TIDEWELL },
    scope: { key: '["maren",""]', workspace: '', canPickWorkspace: true },
  },
])('somebody who $who gets a key once the workspace state is known', async ({ choice, scope }) => {
  fakeBridge({ workspace: { getState: async () => ({ status: 'ready', ...choice }) } })
  const { result } = renderHook(() => useInboxScope('maren'), {
    wrapper: ({ children }) => <KeptPagesProvider userId="maren">{children}</KeptPagesProvider>,
  })
  expect(result.current.key).toBeNull()
  // Lets the promise of `getState` resolve and the hook render again.
  await act(async () => {})
  expect(result.current).toEqual(scope)
})
