import { cx } from '../cx'
import { avatarToneClass } from './avatar-tone-class'
import type { Face } from './face-of'
import { FACE_SIZES, type FaceSize, INITIALS_CLASS } from './face-sizes'
import { nameInitials } from './name-initials'

/** A square with soft corners tells that this is a machine. In the smallest faces six pixels would make it a circle. */
const AGENT_FACE_SHAPE = 'rounded-[min(0.375rem,27%)]'

export function AgentFace({ face: { name, picture }, size }: { face: Face; size: FaceSize }) {
  const box = cx(FACE_SIZES[size], AGENT_FACE_SHAPE)
  return picture ? (
    <img data-agent-face="" src={picture} alt="" aria-hidden="true" className={cx('shrink-0 object-cover', box)} />
  ) : (
    <span
      data-agent-face=""
      data-initials=""
      aria-hidden="true"
      className={cx(INITIALS_CLASS, box, avatarToneClass(name))}
    >
      {nameInitials(name)}
    </span>
  )
}
