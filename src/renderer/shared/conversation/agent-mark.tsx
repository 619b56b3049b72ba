import { cx } from '../cx'
import { avatarToneClass } from '../faces/avatar-tone-class'
import { FACE_SIZES, INITIALS_CLASS } from '../faces/face-sizes'
import { CONVERSATION_COPY } from './conversation-copy'

/** An agent's first letter, for rows that know its name but not its picture. */
export function AgentMark({ name = CONVERSATION_COPY.agentName }: { readonly name?: string }) {
  const [initial = ''] = name.trim()
  return (
    <span aria-hidden="true" className={cx(INITIALS_CLASS, FACE_SIZES[24], 'rounded-control', avatarToneClass(name))}>
      {initial.toUpperCase()}
    </span>
  )
}
