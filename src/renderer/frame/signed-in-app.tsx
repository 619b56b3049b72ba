import type { ReactNode } from 'react'
import type { AuthUser } from '../../bridge/account/auth-state'
import { PeoplePhotosProvider } from '../shared/faces/people-photos-provider'
import { KeptPagesProvider } from '../shared/reads/kept-pages'
import { SignedInFrame } from './signed-in-frame'

type Props = {
  readonly user: AuthUser
  /** Lies over the window, which keeps whatever was half typed. */
  readonly cover?: ReactNode
}

export function SignedInApp({ user, cover }: Props) {
  return (
    <>
      <KeptPagesProvider userId={user.id}>
        <PeoplePhotosProvider userId={user.id}>
          <SignedInFrame user={user} />
        </PeoplePhotosProvider>
      </KeptPagesProvider>
      {cover}
    </>
  )
}
