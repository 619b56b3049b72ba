import type { CallTag } from '../../bridge/calls/call-fields'
import { Pill } from '../shared/controls/pill'
import type { Tone } from '../shared/controls/tone-class'

const TAG_TONES: readonly Tone[] = ['blue', 'olive', 'purple', 'orange', 'leaf', 'pink', 'slate', 'brown']

/** A call's tag, read-only. */
export function CallTagReadOnly({ tag }: { tag: CallTag | null | undefined }) {
  return tag ? <Pill tone={callTagTone(tag)}>{tag.name}</Pill> : null
}

/** A tag has the same colour on every screen, also after it was renamed. */
function callTagTone({ id }: CallTag): Tone {
  const sum = [...id].reduce((total, character) => total + character.charCodeAt(0), 0)
  return TAG_TONES[sum % TAG_TONES.length] ?? 'default'
}
