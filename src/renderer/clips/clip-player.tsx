import { type KeyboardEvent, type SyntheticEvent, useId, useRef, useState } from 'react'
import { clipMediaUrl } from '../../bridge/clips/clip'
import { cx } from '../shared/cx'
import { FIELD_CLASS } from '../shared/fields/field-class'
import { CLIPS_COPY } from './clips-copy'

const CLIP_SPEEDS = [1, 1.25, 1.5, 2]
const SKIP_SECONDS = 5

const KEY_ACTIONS: Partial<Record<string, (video: HTMLVideoElement) => void>> = {
  ' ': togglePlaying,
  k: togglePlaying,
  K: togglePlaying,
  ArrowLeft: (video) => skip(video, -SKIP_SECONDS),
  ArrowRight: (video) => skip(video, SKIP_SECONDS),
}

export function ClipPlayer({ clipId, onLoaded }: { clipId: string; onLoaded: () => void }) {
  const helpId = useId()
  const video = useRef<HTMLVideoElement>(null)
  const [speed, setSpeed] = useState(1)
  const [failed, setFailed] = useState(false)

  if (failed) {
    return (
      <p role="alert" className="rounded-card border border-border bg-surface px-5 py-16 text-center text-secondary">
        {CLIPS_COPY.cannotPlay}
      </p>
    )
  }
  return (
    <div className="flex min-h-0 flex-col gap-3">
      {/* biome-ignore lint/a11y/useMediaCaption: clips have no transcript. */}
      <video
        ref={video}
        src={clipMediaUrl(clipId)}
        controls
        controlsList="nodownload"
        preload="metadata"
        aria-label={CLIPS_COPY.playerLabel}
        aria-describedby={helpId}
        onKeyDownCapture={takePlayerKey}
        onKeyUpCapture={takePlayerKey}
        // After a press on the timeline, which would keep the focus and with it the player's keys.
        onLostPointerCapture={({ currentTarget }) => currentTarget.focus({ preventScroll: true })}
        onPlay={takeFocusFromButton}
        onPause={takeFocusFromButton}
        onLoadedMetadata={(event) => {
          findDuration(event)
          onLoaded()
        }}
        onSeeked={runQueuedSeek}
        onRateChange={({ currentTarget }) => setSpeed(currentTarget.playbackRate)}
        onError={({ currentTarget }) => {
          console.error('clips.playback_failed', { code: currentTarget.error?.code })
          setFailed(true)
        }}
        className="aspect-video min-h-40 w-full rounded-card border border-border bg-subtle object-contain"
      />
      <div className="flex shrink-0 items-center justify-between gap-4">
        <p id={helpId} className="text-muted type-caption">
          {CLIPS_COPY.playerHelp}
        </p>
        <SpeedChoice
          speed={speed}
          onChange={(chosen) => {
            setSpeed(chosen)
            if (video.current) video.current.playbackRate = chosen
          }}
        />
      </div>
    </div>
  )
}

function SpeedChoice({ speed, onChange }: { speed: number; onChange: (speed: number) => void }) {
  // The video's own menu offers more speeds than this choice does.
  const speeds = CLIP_SPEEDS.includes(speed) ? CLIP_SPEEDS : [...CLIP_SPEEDS, speed].sort((a, b) => a - b)
  return (
    <label className="flex shrink-0 items-center gap-2 text-secondary">
      {CLIPS_COPY.speed}
      <select
        value={speed}
        onChange={({ target }) => onChange(Number(target.value))}
        className={cx(FIELD_CLASS, 'min-h-8')}
      >
        {speeds.map((offered) => (
          <option key={offered} value={offered}>{`${offered}×`}</option>
        ))}
      </select>
    </label>
  )
}

/** The video's own controls act on the same keys, even when the default is prevented. So the keys never reach them. */
function takePlayerKey(event: KeyboardEvent<HTMLVideoElement>) {
  const action = KEY_ACTIONS[event.key]
  if (!action || event.metaKey || event.ctrlKey || event.altKey) return
  event.preventDefault()
  event.stopPropagation()
  const isHeldToggle = event.repeat && action === togglePlaying
  if (event.type === 'keydown' && !isHeldToggle) action(event.currentTarget)
}

/** The player's play button would keep the focus, and with it the player's keys. At the end, its menu may be open. */
function takeFocusFromButton({ currentTarget: video }: SyntheticEvent<HTMLVideoElement>) {
  if (document.activeElement === video && !video.ended) video.focus({ preventScroll: true })
}

function togglePlaying(video: HTMLVideoElement) {
  if (video.paused) video.play().catch((error) => console.warn('clips.play_refused', error))
  else video.pause()
}

/** Where each video goes next, once the seek that is under way has finished. */
const queuedSeeks = new WeakMap<HTMLVideoElement, number>()

/** One seek at a time: Chromium can stay in "seeking" for good when a seek interrupts another. */
function skip(video: HTMLVideoElement, seconds: number) {
  const from = queuedSeeks.get(video) ?? video.currentTime
  const target = Math.min(Math.max(0, from + seconds), video.duration || 0)
  if (video.seeking || queuedSeeks.has(video)) queuedSeeks.set(video, target)
  else video.currentTime = target
}

function runQueuedSeek({ currentTarget: video }: SyntheticEvent<HTMLVideoElement>) {
  const target = queuedSeeks.get(video)
  queuedSeeks.delete(video)
  if (target !== undefined) video.currentTime = target
}

/** A recorded WebM doesn't say how long it is. The browser finds out when it seeks past the end. */
function findDuration({ currentTarget: video }: SyntheticEvent<HTMLVideoElement>) {
  if (video.duration !== Number.POSITIVE_INFINITY) return
  const rewind = () => {
    video.currentTime = 0
  }
  video.addEventListener('seeked', rewind, { once: true })
  video.currentTime = Number.MAX_SAFE_INTEGER
}
