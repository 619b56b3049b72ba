/*
 * Decides what stands in the player's place for one call: a still panel with a reason, an audio
 * player under speaker tiles, or a video player. The pause check comes first, then the
 * availability derived from media state and MIME type, and only a stored recording reaches
 * `RecordingMedia`. The props are split in two steps, so that whatever is not used here passes on
 * to that component.
 */
import type { CallDetail } from '../../../bridge/calls/call-record'
import { PLAYER_COPY } from './player-copy'
import { recordingAvailability } from './recording-availability'
import { RecordingMedia, type RecordingMediaOptions } from './recording-media'
import { type Speakers, SpeakerTiles } from './speaker-tiles'
import { NonPlaying } from './still-player'

type Props = Pick<CallDetail, 'mediaState' | 'mediaMimeType'> &
  RecordingMediaOptions & {
    readonly denialConnectionNote: string | null
    readonly recordedByVemraRecorder: boolean
    readonly withheldForPause: boolean
    readonly onReadCallAgain?: () => void
    readonly speakers: Speakers
    readonly lengthText: string | null
  }

/** The recording, or why there is none to play. */
export function RecordingPlayer(props: Props) {
  const { mediaState, mediaMimeType, denialConnectionNote, recordedByVemraRecorder, withheldForPause, ...rest } = props
  const { onReadCallAgain, speakers, lengthText, ...media } = rest
  const still = { recordedByVemraRecorder, speakers, lengthText }
  // Withholding wins over the media state, so even a stored recording is not mounted. The
  // replacement title takes the place of the title and description that `no_media` would show.
  if (withheldForPause)
    return <NonPlaying {...still} state="no_media" replacementTitle={PLAYER_COPY.withheldForPause} note={null} />

  const availability = recordingAvailability({ mediaState, mediaMimeType })
  if (availability.state !== 'stored') {
    // The connection note needs both a denial and a false recorder flag. A recording that is still
    // being fetched gets null.
    const isRefusedElsewhere = availability.state === 'denied' && !recordedByVemraRecorder
    const note = isRefusedElsewhere ? denialConnectionNote : null
    return <NonPlaying {...still} state={availability.state} note={note} onReadCallAgain={onReadCallAgain} />
  }
  // Only this branch follows the position in `speakers`; the video branch does not use it.
  if (availability.kind === 'audio') {
    return (
      <div data-player tabIndex={-1} className="grid shrink-0 gap-3 rounded-control bg-subtle p-3 outline-hidden">
        <SpeakerTiles {...speakers} />
        <RecordingMedia kind="audio" {...media} />
      </div>
    )
  }
  // In a short window the video shrinks to leave room for the transcript.
  return (
    <div
      data-player
      tabIndex={-1}
      className="aspect-video w-full overflow-hidden rounded-control bg-subtle outline-hidden @3xl/call-page:min-h-32"
    >
      <RecordingMedia kind="video" {...media} />
    </div>
  )
}
