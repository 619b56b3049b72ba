import { type Ref, useEffect, useEffectEvent, useId, useState } from 'react'
import { Button } from '../../shared/controls/button'
import { cx } from '../../shared/cx'
import { PLAYER_COPY } from './player-copy'
import { useAskAgainGuard } from './use-ask-again-guard'
import { useMediaLink } from './use-media-link'
import { type MediaReports, type SeekHandle, useMediaSeek } from './use-media-seek'

/**
 * Codes that mean the file itself can't be played: here, that it can't be decoded. "Not supported" (4) isn't among them,
 * because a link that has run out reports the same.
 */
const FILE_ERRORS: ReadonlySet<number> = new Set([3])

export type RecordingMediaOptions = MediaReports & {
  readonly ref: Ref<SeekHandle>
  readonly callId: string
  readonly title: string
  readonly posterUrl: string | null
  readonly onPlayableChange: (isPlayable: boolean) => void
}

/** The recording in the browser's native player. An expired link is renewed without losing the position. */
export function RecordingMedia({
  kind,
  ref,
  callId,
  title,
  posterUrl,
  onPlayableChange,
  ...reports
}: RecordingMediaOptions & { readonly kind: 'video' | 'audio' }) {
  const noteId = useId()
  const { link, ask } = useMediaLink(callId)
  const [playbackFailed, setPlaybackFailed] = useState(false)
  const { attachMedia, mediaHandlers, holdPosition, dropHeldPlay } = useMediaSeek(ref, reports)
  const guard = useAskAgainGuard(mediaHandlers)

  const hasNoLink = link.status === 'failed' || link.status === 'not-found'
  const isPlayable = !playbackFailed && !hasNoLink
  const reportPlayable = useEffectEvent(() => {
    onPlayableChange(isPlayable)
    if (!isPlayable) dropHeldPlay()
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change is one report.
  useEffect(reportPlayable, [isPlayable])

  if (hasNoLink || playbackFailed) {
    return (
      <div className={PLACE_CLASS[kind]}>
        <p role="alert" className="text-secondary">
          {hasNoLink ? PLAYER_COPY.loadError : PLAYER_COPY.playbackError}
        </p>
        <Button
          variant="secondary"
          size="bar"
          onClick={({ currentTarget }) => {
            currentTarget.closest<HTMLElement>('[data-player]')?.focus() // The button is about to unmount, so focus moves here.
            setPlaybackFailed(false)
            ask()
          }}
        >
          {PLAYER_COPY.tryAgain}
        </Button>
      </div>
    )
  }

  const label = PLAYER_COPY.mediaLabel(title)
  const poster = posterUrl ?? undefined
  if (link.status === 'loading') {
    return kind === 'video' && poster ? (
      // biome-ignore lint/a11y/useMediaCaption: the transcript stands beside it.
      <video controls poster={poster} aria-label={label} className={VIDEO_CLASS} />
    ) : (
      <p role="status" className={cx(PLACE_CLASS[kind], 'text-muted')}>
        {PLAYER_COPY.loading}
      </p>
    )
  }

  function renewLink() {
    holdPosition()
    guard.asked()
    ask()
  }
  const media = {
    ref: attachMedia,
    src: link.url,
    controls: true,
    controlsList: 'nodownload',
    preload: 'metadata',
    'aria-label': label,
    ...guard.handlers,
    onError({ currentTarget }: { currentTarget: HTMLMediaElement }) {
      const code = currentTarget.error?.code ?? 0
      if (guard.mayAskAgain() && !FILE_ERRORS.has(code)) {
        console.warn('calls.media_playback_retry', { code })
        renewLink()
      } else {
        console.warn('calls.media_playback_failed', { code })
        holdPosition()
        setPlaybackFailed(true)
      }
    },
    // When a link expires during playback, the browser retries for half a minute before it reports an error.
    onStalled({ currentTarget: { readyState } }: { currentTarget: HTMLMediaElement }) {
      const waitsForMore = readyState > HTMLMediaElement.HAVE_NOTHING && readyState < HTMLMediaElement.HAVE_FUTURE_DATA
      if (!waitsForMore || !guard.mayAskAgain()) return
      console.warn('calls.media_playback_retry', { code: 0 })
      renewLink()
    },
  } as const
  if (kind === 'audio') {
    return (
      <>
        <audio key={link.generation} {...media} aria-describedby={noteId} className={AUDIO_CLASS} />
        <p id={noteId} className="type-caption text-muted">
          {PLAYER_COPY.audioOnly}
        </p>
      </>
    )
  }
  return <video key={link.generation} {...media} poster={poster} playsInline className={VIDEO_CLASS} />
}

/** The browser's native controls, on the card's background. */
const AUDIO_CLASS =
  'w-full [&::-webkit-media-controls-enclosure]:rounded-none [&::-webkit-media-controls-enclosure]:bg-transparent [&::-webkit-media-controls-panel]:bg-transparent [&::-webkit-media-controls-panel]:px-0'
const VIDEO_CLASS = 'size-full object-contain'
/** As tall as the player that replaces it. */
const PLACE_CLASS = {
  video: 'grid size-full place-content-center justify-items-center gap-3 p-6 text-center',
  audio: 'flex min-h-13.5 items-center gap-4',
}
