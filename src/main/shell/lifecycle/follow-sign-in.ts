import type { AuthState } from '../../../bridge/account/auth-state'

/** A service that works for a signed-in person only. The cause tells a wish from a loss. */
export type SignInFollower = (signedIn: boolean, cause: 'asked' | 'lost') => void
type Deps = { readonly followers: readonly SignInFollower[]; readonly forget: readonly (() => void)[] }

/** Switches every service on or off, in order. Only a sign-out makes the app forget what it knew of the person. */
export function createSignInFollower({ followers, forget }: Deps) {
  return function followSignIn(state: AuthState) {
    if (state.status === 'offline') return // Nobody can tell yet: everything stays as it is.
    const cause = state.status === 'signed-out' && state.cause === 'asked' ? 'asked' : 'lost'
    for (const setActive of followers) setActive(state.status === 'signed-in', cause)
    if (state.status === 'signed-out') for (const drop of forget) drop()
  }
}
