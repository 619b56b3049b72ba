/*
 * Renders the card's heading with the participants' faces and the playback clock. The clock comes
 * ready-made from `clockReadout`, and the faces are cut to a fixed number with a count for the
 * rest. What is drawn for the eye is hidden from screen readers, which get the full list of names
 * instead.
 */
import { TONE_CLASS } from '../../shared/controls/tone-class'
import { cx } from '../../shared/cx'
import { avatarToneClass } from '../../shared/faces/avatar-tone-class'
import { useCallFaces } from '../../shared/faces/call-faces'
import { FACE_SIZES, INITIALS_CLASS } from '../../shared/faces/face-sizes'
import { participantInitials } from '../../shared/faces/name-initials'
import { PersonPhoto } from '../../shared/faces/person-photo'
import { CALL_PAGE_COPY } from '../call-page/call-page-copy'
import { clockReadout } from './playback-clock'

/**
 * The number of faces drawn before the count takes over. Eight participants give six faces and
 * "+2".
 */
const MAX_PARTICIPANT_FACES = 6
/**
 * Stands in for a missing photo, so it takes the same size entry as `PersonPhoto` below.
 */
const MARK_CLASS = cx(INITIALS_CLASS, FACE_SIZES[18], 'rounded-full')

type Props = {
  readonly participants: readonly string[]
  readonly playbackMs: number | null
  readonly durationMs: number | null
}

/** The participants and the playback clock. */
export function CallRecordingHeader({ participants, playbackMs, durationMs }: Props) {
  // Null when neither position nor length is known; the clock is then left out entirely.
  const clock = clockReadout(playbackMs, durationMs)
  return (
    <header className="flex min-h-8 items-center gap-3">
      <h2 className="type-heading">{CALL_PAGE_COPY.recordingHeading}</h2>
      {participants.length > 0 && <ParticipantFaces names={participants} />}
      {clock && (
        <p className="ml-auto shrink-0 type-caption text-muted tabular-nums">
          <span className="sr-only">{clock.label} </span>
          {clock.text}
        </p>
      )}
    </header>
  )
}

/**
 * Every name gets a list item, also those past the limit, whose items are only visually hidden.
 * The "+2" item is `aria-hidden` for that reason: a screen reader has already read those names.
 */
function ParticipantFaces({ names }: { names: readonly string[] }) {
  const pictureOf = useCallFaces()
  // Feeds both the count and its tip, so the two can't disagree. It is empty for up to six names,
  // and no count is drawn.
  const hidden = names.slice(MAX_PARTICIPANT_FACES)
  return (
    <ul aria-label={CALL_PAGE_COPY.participants} className="flex h-4.5 min-w-0 flex-wrap gap-1 overflow-hidden">
      {names.map((name, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two participants can share a name.
        <li key={`${place} ${name}`} className={cx(place >= MAX_PARTICIPANT_FACES && 'sr-only')}>
          {place < MAX_PARTICIPANT_FACES && (
            <span aria-hidden data-tip={name} className="block">
              <PersonPhoto
                picture={pictureOf(name)}
                className={FACE_SIZES[18]}
                fallback={<span className={cx(MARK_CLASS, avatarToneClass(name))}>{participantInitials(name)}</span>}
              />
            </span>
          )}
          <span className="sr-only">{name}</span>
        </li>
      ))}
      {hidden.length > 0 && (
        <li
          aria-hidden
          data-tip={hidden.join(', ')}
          className={cx(TONE_CLASS.gray, 'flex h-4.5 items-center rounded-full px-1.5 type-caption tabular-nums')}
        >
          +{hidden.length}
        </li>
      )}
    </ul>
  )
}
