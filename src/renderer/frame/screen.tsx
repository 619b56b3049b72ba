import { useEffect, useState } from 'react'
import type { AuthUser } from '../../bridge/account/auth-state'
import { AuthShell } from '../account/auth-shell'
import { LoginScreen } from '../account/login-screen'
import { MfaScreen } from '../account/mfa-screen'
import { lazyComponent } from '../shared/layout/lazy-component'
import { readPreference, writePreference } from '../shared/page-preference'
import { readCallsEarly } from '../shared/reads/early-calls'
import { authArea, meetingsArea, recorderArea, workspaceArea } from '../shared/reads/state-areas'
import { followFromStart, useAuthState } from '../shared/reads/use-remote-state'
import { AppSkeleton } from './app-skeleton'
import { CoveringScreen } from './covering-screen'

export const SCREEN_COPY = {
  error: { title: "Vemra couldn't start", subtitle: 'Quit Vemra and open it again.' },
  unavailable: { title: "Sign-in isn't available", subtitle: "This copy of Vemra isn't set up for signing in." },
  offline: {
    title: "Can't reach Vemra",
    subtitle:
      "You're still signed in. Vemra picks up where it was as soon as it can reach your account; check your connection.",
  },
}

/** Most of the app. The sign-in screens don't wait for it. */
const SignedInApp = lazyComponent(async () => {
  // The first area's code comes beside the frame's, not after it.
  const [module] = await Promise.all([import('./signed-in-app'), import('../calls/calls-page')])
  await module.preloadFirstArea()
  return module.SignedInApp
})

const WAS_SIGNED_IN = 'vemra.was-signed-in'

/**
 * Runs before the first render. Whoever was signed in when the app ended nearly always still is: their app and what it
 * shows first load while main checks the sign-in.
 */
export function preloadScreen() {
  followFromStart(authArea)
  if (readPreference(WAS_SIGNED_IN, 'page.start_hint_unread') !== 'yes') return
  void SignedInApp.preload()
  readCallsEarly().catch((error) => console.warn('calls.early_read_failed', error))
  followFromStart(workspaceArea)
  followFromStart(recorderArea)
  followFromStart(meetingsArea)
}

/** The main window's content for the current sign-in state. */
export function Screen() {
  const view = useAuthState()
  const [lastUser, setLastUser] = useState<AuthUser | null>(null)
  const user = view.status === 'signed-in' ? view.user : null
  if (user !== lastUser && view.status !== 'offline') setLastUser(user)

  useEffect(() => {
    vemra.app.pageRendered().catch((error) => console.warn('app.page_rendered_failed', error))
  }, [])

  const isSettled = view.status !== 'loading' && view.status !== 'offline'
  const isSignedIn = user !== null
  useEffect(() => {
    if (isSettled) writePreference(WAS_SIGNED_IN, isSignedIn ? 'yes' : 'no', 'page.start_hint_not_kept')
  }, [isSettled, isSignedIn])

  // While the person types. Any earlier, it would delay the sign-in screen's first paint.
  const isSignedOut = view.status === 'signed-out'
  useEffect(() => {
    if (!isSignedOut) return
    const idle = requestIdleCallback(() => void SignedInApp.preload())
    return () => cancelIdleCallback(idle)
  }, [isSignedOut])

  switch (view.status) {
    case 'loading':
      return <AppSkeleton />
    case 'signed-in':
      return <SignedInApp user={view.user} fallback={<AppSkeleton />} />
    case 'offline':
      if (!lastUser) return <AuthShell {...SCREEN_COPY.offline} />
      return <SignedInApp user={lastUser} cover={<OfflineCover />} fallback={<AppSkeleton />} />
    case 'signed-out':
      return <LoginScreen />
    case 'mfa-required':
      return <MfaScreen />
    default:
      return <AuthShell {...SCREEN_COPY[view.status]} />
  }
}

/** Offline is not signed out: the frame stays mounted under the message. */
function OfflineCover() {
  return (
    <CoveringScreen label={SCREEN_COPY.offline.title}>
      <AuthShell {...SCREEN_COPY.offline} />
    </CoveringScreen>
  )
}
