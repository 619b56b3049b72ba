/*
 * Feeds sign-in states to the follower and records what the services, the menu and the forgetting
 * callbacks are told. The first test takes each state alone, the second a sequence in which the
 * person changes.
 */
import { expect, test } from 'vitest'
import type { AuthState } from '../../../bridge/account/auth-state'
import { createSignInFollower } from './follow-sign-in'

const USER = { id: 'mara', email: 'mara@example.com', name: 'Mara' }

test.each([
  [{ status: 'signed-in', user: USER }, ['on']],
  [{ status: 'offline' }, []],
  [{ status: 'mfa-required' }, ['off lost']],
  [{ status: 'unavailable' }, ['off lost']],
  [{ status: 'signed-out', cause: 'lost' }, ['off lost', 'forgotten']],
  [{ status: 'signed-out', cause: 'asked' }, ['off asked', 'forgotten']],
] satisfies [AuthState, string[]][])('%o switches the services', (state, expected) => {
  // Followers and `forget` write to the same list, so the order between them is checked too:
  // services stop before anything is forgotten.
  const seen: string[] = []
  const toldMenu: boolean[] = []
  createSignInFollower({
    menu: { setSignedIn: (signedIn) => toldMenu.push(signedIn) },
    followers: [(signedIn, cause) => seen.push(signedIn ? 'on' : `off ${cause}`)],
    forget: [() => seen.push('forgotten')],
  })(state)
  expect(seen).toEqual(expected)
  // The menu hears of each state once, even of "offline", which it gets as false while the
  // services hear nothing.
  expect(toldMenu).toEqual([state.status === 'signed-in'])
})

test('another person ends what the last one left running when the session was lost', () => {
  const seen: string[] = []
  const follow = createSignInFollower({
    menu: { setSignedIn() {} },
    followers: [(signedIn, cause) => seen.push(signedIn ? 'on' : `off ${cause}`)],
    forget: [() => seen.push('forgotten')],
  })
  // The second "mara" is the same person, so she is just switched on again. "idris" differs from
  // the last id, which adds 'off asked' and 'forgotten' before his 'on'.
  for (const id of ['mara', 'mara', 'idris']) {
    follow({ status: 'signed-in', user: { ...USER, id } })
    follow({ status: 'mfa-required' })
  }
  expect(seen).toEqual(['on', 'off lost', 'on', 'off lost', 'off asked', 'forgotten', 'on', 'off lost'])
})
