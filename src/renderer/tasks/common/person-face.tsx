import type { TaskPerson } from '../../../bridge/tasks/task'
import { TONE_CLASS } from '../../shared/controls/tone-class'
import { cx } from '../../shared/cx'
import { AGENT_FACE_SHAPE } from '../../shared/faces/agent-face'
import { hashOf } from '../../shared/faces/avatar-tone-class'
import { FACE_SIZES, type FaceSize, INITIALS_CLASS } from '../../shared/faces/face-sizes'
import { nameInitials } from '../../shared/faces/name-initials'
import { FACE_RING } from '../../shared/faces/person-mark'
import { PersonPhoto, usePersonPhoto } from '../../shared/faces/person-photo'

const { slate, green, terra, olive, purple, gray } = TONE_CLASS
const PERSON_TONES = [slate, green, terra, olive, purple, gray] as const

type PersonFaceProps = {
  readonly person: TaskPerson
  /** The people of the place. Their order gives the tones, so that neighbours differ. */
  readonly people: readonly TaskPerson[]
  readonly size?: FaceSize
  /** Sets overlapping faces apart. */
  readonly ring?: boolean
  /** For a face without the name beside it. */
  readonly named?: boolean
}

/** A person's photo in a circle, or an agent's picture in a square. Initials stand in for a missing one. */
export function PersonFace({ person, people, size = 22, ring = false, named = false }: PersonFaceProps) {
  const { id, name, agent } = person
  const photo = usePersonPhoto(agent ? null : id)
  const shape = agent ? AGENT_FACE_SHAPE : 'rounded-full'
  // Generated content: the initials are a picture, and no part of the visible label of the button that they stand in.
  const initials = <span data-initials={nameInitials(name)} className="before:content-[attr(data-initials)]" />
  return (
    <span
      {...(named ? { role: 'img', 'aria-label': name } : { 'aria-hidden': true })}
      data-agent-face={agent && ''}
      className={cx(INITIALS_CLASS, FACE_SIZES[size], shape, personTone(id, people), ring && FACE_RING)}
    >
      <PersonPhoto picture={agent ? agent.picture : photo} shape={shape} fallback={initials} />
    </span>
  )
}

/** Somebody outside `people` keeps one tone everywhere. */
export function personTone(id: string, people: readonly TaskPerson[]): string {
  const index = people.findIndex((person) => person.id === id)
  return PERSON_TONES[(index < 0 ? hashOf(id) : index) % PERSON_TONES.length] ?? PERSON_TONES[0]
}
