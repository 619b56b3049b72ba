import { useState } from 'react'
import type { AuthUser } from '../../bridge/account/auth-state'
import { AuthShell } from '../account/auth-shell'
import { LoginScreen } from '../account/login-screen'
import { MfaScreen } from '../account/mfa-screen'
import { PeoplePhotosProvider } from '../shared/faces/people-photos-provider'
import { KeptPagesProvider } from '../shared/kept-pages'
import { useAuthState } from '../shared/use-remote-state'
import { AppSkeleton } from './app-skeleton'
import { CoveringScreen } from './covering-screen'
import { SignedInFrame } from './signed-in-frame'

const SCREEN_COPY = {
  error: { title: "Vemra couldn't start", subtitle: 'Quit Vemra and open it again.' },
  unavailable: { title: "Sign-in isn't available", subtitle: "This copy of Vemra isn't set up for signing in." },
  offline: {
    title: "Can't reach Vemra",
    subtitle:
      "You're still signed in. Vemra picks up where it was as soon as it can reach your account; check your connection.",
  },
}

/** What the main window shows, by who is signed in. */
export function Screen() {
  const view = useAuthState()
  const [lastUser, setLastUser] = useState<AuthUser | null>(null)
  const user = view.status === 'signed-in' ? view.user : null
  if (user !== lastUser && view.status !== 'offline') setLastUser(user)

  switch (view.status) {
    case 'loading':
      return <AppSkeleton />
    case 'signed-in':
      return <SignedInApp user={view.user} outOfReach={false} />
    case 'offline':
      return lastUser ? <SignedInApp user={lastUser} outOfReach /> : <AuthShell {...SCREEN_COPY.offline} />
    case 'signed-out':
      return <LoginScreen />
    case 'mfa-required':
      return <MfaScreen />
    default:
      return <AuthShell {...SCREEN_COPY[view.status]} />
  }
}

/** Out of reach is not signed out: whatever was half typed waits under the message. */
function SignedInApp({ user, outOfReach }: { user: AuthUser; outOfReach: boolean }) {
  return (
    <>
      <KeptPagesProvider userId={user.id}>
        <PeoplePhotosProvider userId={user.id}>
          <SignedInFrame user={user} />
        </PeoplePhotosProvider>
      </KeptPagesProvider>
      {outOfReach && (
        <CoveringScreen label={SCREEN_COPY.offline.title}>
          <AuthShell {...SCREEN_COPY.offline} />
        </CoveringScreen>
      )}
    </>
  )
}
