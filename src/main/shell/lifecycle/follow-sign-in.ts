import type { AuthState } from '../../../bridge/account/auth-state'

/** A service's `setActive`. The cause says whether the person signed out or the session was lost. */
export type SignInFollower = (signedIn: boolean, cause: 'asked' | 'lost', userId?: string) => void
type Deps = {
  /** Unlike the services, the menu also hears of "offline". */
  readonly menu: { readonly setSignedIn: (signedIn: boolean) => void }
  readonly followers: readonly SignInFollower[]
  readonly forget: readonly (() => void)[]
}

/** Switches every service on or off, in order. Only a sign-out makes the app forget what it knew of the person. */
export function createSignInFollower({ menu, followers, forget }: Deps) {
  let lastUserId: string | null = null

  function switchOff(cause: 'asked' | 'lost') {
    for (const setActive of followers) setActive(false, cause)
  }
  function forgetPerson() {
    for (const drop of forget) drop()
  }

  return function followSignIn(state: AuthState) {
    menu.setSignedIn(state.status === 'signed-in')
    if (state.status === 'offline') return // The sign-in state is unknown: nothing changes.
    if (state.status === 'signed-in') {
      // What was kept when the last person's sign-in was lost, such as a running recording, ends here.
      if (lastUserId !== null && lastUserId !== state.user.id) {
        switchOff('asked')
        forgetPerson()
      }
      lastUserId = state.user.id
      for (const setActive of followers) setActive(true, 'lost', state.user.id)
      return
    }
    switchOff(state.status === 'signed-out' && state.cause === 'asked' ? 'asked' : 'lost')
    if (state.status === 'signed-out') forgetPerson()
  }
}
