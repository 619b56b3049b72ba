import type { AuthUser } from '../../../bridge/account/auth-state'
import { PersonMark } from '../../shared/faces/person-mark'
import { usePersonPhoto } from '../../shared/faces/person-photo'

/** The signed-in person's avatar. Decorative: their name is shown next to it. */
export function PersonAvatar({ user, large = false }: { user: AuthUser; large?: boolean }) {
  return (
    <PersonMark picture={usePersonPhoto(user.id)} name={user.name || user.email} size={large ? 40 : 28} ring={false} />
  )
}
