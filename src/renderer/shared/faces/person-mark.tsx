import { cx } from '../cx'
import { CallsMockIcon } from '../icons/calls-mock-icon'
import { avatarToneClass } from './avatar-tone-class'
import { FACE_SIZES, type FaceSize, INITIALS_CLASS } from './face-sizes'
import { nameInitials } from './name-initials'
import { PersonPhoto } from './person-photo'

/** Separates overlapping avatars. */
export const FACE_RING = 'ring-[1.5px] ring-surface'

type InitialsProps = { readonly name?: string | null; readonly size: FaceSize; readonly ring?: boolean }

/** A person's round avatar: the photo, or the initials. */
export function PersonMark({ picture, ...mark }: InitialsProps & { readonly picture?: string | null }) {
  const { size, ring = true } = mark
  return (
    <PersonPhoto
      picture={picture}
      className={cx(FACE_SIZES[size], ring && FACE_RING)}
      fallback={<InitialsMark {...mark} />}
    />
  )
}

function InitialsMark({ name, size, ring = true }: InitialsProps) {
  const tone = name ? avatarToneClass(name) : 'bg-subtle text-secondary'
  return (
    <span aria-hidden="true" className={cx(INITIALS_CLASS, 'rounded-full', FACE_SIZES[size], tone, ring && FACE_RING)}>
      {name ? nameInitials(name) : <CallsMockIcon name="person" className="size-3/5" />}
    </span>
  )
}
