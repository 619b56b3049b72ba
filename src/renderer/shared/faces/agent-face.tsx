/*
 * Draws an agent's avatar from a resolved face: the picture if there is one, otherwise initials on
 * a tone derived from the name. Both variants take the same box classes and are hidden from screen
 * readers, so the agent's name has to appear as text nearby.
 */
import { cx } from '../cx'
import { avatarToneClass } from './avatar-tone-class'
import type { Face } from './face-of'
import { FACE_SIZES, type FaceSize, INITIALS_CLASS } from './face-sizes'
import { nameInitials } from './name-initials'

/** Agents are rounded squares. The percentage keeps the smallest ones from becoming circles. */
export const AGENT_FACE_SHAPE = 'rounded-[min(0.375rem,27%)]'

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
