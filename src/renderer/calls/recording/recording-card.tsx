/*
 * Lays out a call's recording above its transcript and keeps the playback state that both need.
 * The player reports time, length, playing and playability through callbacks. The card stores
 * these and passes them down to the header's clock, the speaker tiles and the transcript. Seeks
 * from outside don't pass through this state: they go straight to the player through `mediaRef`.
 */
import { type Ref, useState } from 'react'
import { callDisplayTitle } from '../../../bridge/calls/call-display-title'
import type { CallPageData } from '../../../bridge/calls/call-record'
import { TranscriptPanel } from '../transcript/transcript-panel'
import type { CallTranscript } from '../transcript/use-call-transcript'
import { formatPlaybackClock } from './playback-clock'
import { isRecordingOffered } from './recording-availability'
import { CallRecordingHeader } from './recording-header'
import { RecordingPlayer } from './recording-player'
import type { SeekHandle } from './use-media-seek'

type Props = {
  readonly call: CallPageData
  readonly mediaRef: Ref<SeekHandle>
  readonly onPlayableChange: (isPlayable: boolean) => void
  /** Reads the whole call again, with a new card. */
  readonly onReadCallAgain: () => void
  /**
   * Without it the panel is left out and the speaker tiles get no rows, so they know only the
   * participants.
   */
  readonly transcript?: CallTranscript
}

/** The card's classes, shared with its skeleton. */
export const RECORDING_CARD_CLASS =
  'flex flex-col gap-3 rounded-card border border-border bg-surface p-4 @3xl/call-page:h-full'

/** The right pane of a call page: recording and transcript. It owns the playback position. */
export function RecordingCard({ call, mediaRef, onPlayableChange, onReadCallAgain, transcript }: Props) {
  const { dto, denialConnectionNote } = call
  // Null until the player reports a first time. The transcript gets this raw value, so it can tell
  // "not started" from zero, while the header shows 0:00.
  const [playbackMs, setPlaybackMs] = useState<number | null>(null)
  // The length the media itself reports. It takes precedence over the call's `durationMs` in the
  // header once it is known.
  const [mediaDurationMs, setMediaDurationMs] = useState<number | null>(null)
  // Starts true, so that the clock shows a position while the link is still loading.
  const [mediaPlays, setMediaPlays] = useState(true)
  // While this is false the speaker tiles get a null position, whatever the clock shows.
  const [playing, setPlaying] = useState(false)
  /** Incremented on every play or seek, which makes the transcript follow playback again. */
  const [followResumeKey, setFollowResumeKey] = useState(0)

  // Null means that there is nothing to play, and the header then shows the length alone. With
  // 65,000 ms of length, a playable recording reads "0:00 / 1:05" before it starts, an unplayable
  // one "1:05".
  const positionMs = isRecordingOffered(dto) && mediaPlays ? (playbackMs ?? 0) : null
  return (
    <section className={RECORDING_CARD_CLASS}>
      <CallRecordingHeader
        participants={dto.participants}
        playbackMs={positionMs}
        durationMs={mediaDurationMs ?? dto.durationMs}
      />
      <div className="-mx-2 flex min-h-0 flex-col gap-4 px-2 @3xl/call-page:flex-1 @3xl/call-page:overflow-y-auto @3xl/call-page:[--transcript-pane:fixed]">
        <RecordingPlayer
          ref={mediaRef}
          callId={dto.callId}
          title={callDisplayTitle(dto)}
          mediaState={dto.mediaState}
          mediaMimeType={dto.mediaMimeType}
          posterUrl={dto.mediaThumbnailUrl}
          denialConnectionNote={denialConnectionNote}
          recordedByVemraRecorder={dto.recordedByVemraRecorder ?? false}
          withheldForPause={dto.recordingWithheldForPause ?? false}
          onReadCallAgain={onReadCallAgain}
          speakers={{
            participants: dto.participants,
            rows: transcript?.rows ?? [],
            positionMs: playing ? positionMs : null,
          }}
          lengthText={dto.durationMs === null ? null : formatPlaybackClock(dto.durationMs)}
          onTimeUpdate={setPlaybackMs}
          onPlayOrSeek={() => setFollowResumeKey((last) => last + 1)}
          onDuration={setMediaDurationMs}
          onPlayingChange={setPlaying}
          onPlayableChange={(isPlayable) => {
            // Kept here for the clock and also passed on, since the page outside needs to know it
            // too.
            setMediaPlays(isPlayable)
            onPlayableChange(isPlayable)
          }}
        />
        {transcript && (
          <TranscriptPanel
            transcript={transcript}
            truncated={dto.cortexCopyTruncated}
            playbackMs={playbackMs}
            followResumeKey={followResumeKey}
          />
        )}
      </div>
    </section>
  )
}
