import { cx } from '../cx'
import { CallsMockIcon } from '../icons/calls-mock-icon'
import { avatarToneClass, userToneClass } from './avatar-tone-class'
import { FACE_SIZES, type FaceSize, INITIALS_CLASS } from './face-sizes'
import { nameInitials } from './name-initials'
import { PersonPhoto } from './person-photo'

/** Separates overlapping avatars. */
export const FACE_RING = 'ring-[1.5px] ring-surface'

type InitialsProps = {
  readonly name?: string | null
  /** Picks the tone in place of the name. Such a mark often stands alone, so it has the name as its tooltip. */
  readonly userId?: string
  /** In place of those of the name. */
  readonly initials?: string
  readonly size?: FaceSize
  readonly ring?: boolean
}

/** A person's round avatar: the photo, or the initials. */
export function PersonMark({
  picture,
  size = 24,
  ring = true,
  ...person
}: InitialsProps & { readonly picture?: string | null }) {
  const boxClass = cx(FACE_SIZES[size], ring && FACE_RING)
  return (
    <PersonPhoto picture={picture} className={boxClass} fallback={<InitialsMark {...person} boxClass={boxClass} />} />
  )
}

function InitialsMark({ name, userId, initials, boxClass }: InitialsProps & { readonly boxClass: string }) {
  const nameTone = name ? avatarToneClass(name) : 'bg-subtle text-secondary'
  return (
    <span
      aria-hidden="true"
      data-tip={userId ? name : undefined}
      className={cx(INITIALS_CLASS, 'rounded-full', boxClass, userId ? userToneClass(userId) : nameTone)}
    >
      {initials ?? (name ? nameInitials(name) : <CallsMockIcon name="person" className="size-3/5" />)}
    </span>
  )
}
