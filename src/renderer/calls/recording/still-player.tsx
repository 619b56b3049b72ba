/*
 * Draws the fixed panel for a recording that can't be played: disabled player controls, and below
 * them a heading with the reason and any next step. The state picks the copy and the fallback
 * icon, and a replacement title displaces both the title and the description of that copy. The
 * title is also the reason given on the disabled controls, so the panel and the heading say the
 * same thing.
 */
import type { ReactNode } from 'react'
import { Button } from '../../shared/controls/button'
import { IconButton } from '../../shared/controls/icon-button'
import { CallsMockIcon, type CallsMockIconName } from '../../shared/icons/calls-mock-icon'
import { PLAYER_COPY, playerStateCopy } from './player-copy'
import type { UnplayableState } from './recording-availability'
import { type Speakers, SpeakerTiles } from './speaker-tiles'

/**
 * The full `Record` makes the compiler demand an icon for a new `UnplayableState`. The icon is
 * drawn only when there are no speakers to show.
 */
const STATE_ICONS: Readonly<Record<UnplayableState, CallsMockIconName>> = {
  fetching: 'import',
  denied: 'video',
  no_media: 'notesOff',
}

type Props = {
  readonly state: UnplayableState
  readonly recordedByVemraRecorder: boolean
  /** Overrides the state's default message. */
  readonly replacementTitle?: string
  readonly note: string | null
  /**
   * A position in here is overridden with null before the tiles are drawn, so nobody is
   * highlighted.
   */
  readonly speakers: Speakers
  readonly lengthText: string | null
  /**
   * The button for this appears only while the state is `fetching`; a denied or missing recording
   * does not offer it.
   */
  readonly onReadCallAgain?: () => void
}

/** Shown instead of the player, with the reason why nothing plays. */
export function NonPlaying({ state, recordedByVemraRecorder, replacementTitle, note, ...rest }: Props) {
  const { speakers, lengthText, onReadCallAgain } = rest
  const copy = playerStateCopy(state, recordedByVemraRecorder)
  const title = replacementTitle ?? copy.title
  // Decides between the tiles and the icon, so that the panel is not left blank. Rows with a null
  // or empty speaker don't count: without participants, a transcript of unnamed rows gets the
  // icon.
  const hasSpeakers = speakers.participants.length > 0 || speakers.rows.some(({ speaker }) => speaker)
  return (
    <div className="grid shrink-0 gap-3">
      {/* Hidden in a short window, where the transcript needs the space. */}
      <div className="grid gap-3 rounded-control bg-subtle p-3 [@media(max-height:45rem)]:hidden">
        <div className="grid min-h-24 place-items-center text-secondary">
          {hasSpeakers ? (
            <SpeakerTiles {...speakers} positionMs={null} />
          ) : (
            <CallsMockIcon name={STATE_ICONS[state]} className="size-6" />
          )}
        </div>
        <StillPlayerBar reason={title} lengthText={lengthText} />
      </div>
      <div className="grid justify-items-start gap-1">
        <h3 className="type-strong">{title}</h3>
        {!replacementTitle && <p className="text-secondary">{copy.description}</p>}
        {note && <p className="text-secondary">{note}</p>}
        {state === 'fetching' && onReadCallAgain && (
          <Button variant="secondary" size="bar" onClick={onReadCallAgain} className="mt-2">
            {PLAYER_COPY.tryAgain}
          </Button>
        )}
      </div>
    </div>
  )
}

/**
 * Imitates a player at its start, with the knob at the left and the time at 0:00. The time, track
 * and length are decoration and hidden from screen readers; the three buttons stay, each carrying
 * the reason why it is disabled.
 */
function StillPlayerBar({ reason, lengthText }: { reason: string; lengthText: string | null }) {
  const still = (label: string, icon: ReactNode) => (
    <IconButton label={label} disabledReason={reason}>
      {icon}
    </IconButton>
  )
  return (
    <div className="flex items-center gap-2 type-caption text-secondary tabular-nums">
      {still(PLAYER_COPY.play, <CallsMockIcon name="play" className="size-4" />)}
      <span aria-hidden>0:00</span>
      <span aria-hidden className="relative h-1 flex-1 rounded-full bg-border">
        <span className="absolute top-1/2 left-0 size-2.5 -translate-y-1/2 rounded-full bg-edge" />
      </span>
      {lengthText && <span aria-hidden>{lengthText}</span>}
      {still(PLAYER_COPY.volume, <CallsMockIcon name="volume" className="size-4" />)}
      {still(PLAYER_COPY.fullScreen, <CallsMockIcon name="fullScreen" className="size-4" />)}
    </div>
  )
}
