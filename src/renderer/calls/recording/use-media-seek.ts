import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import { keyboardStillIn } from '../../shared/focus/restore-focus'

/** Seeks the recording on the page. Positions are in milliseconds. */
export type SeekHandle = {
  /** Without starting to play. */
  readonly seekTo: (positionMs: number) => void
  readonly playFrom: (positionMs: number) => void
}

/** The player's callbacks to the card around it. */
export type MediaReports = {
  readonly onTimeUpdate: (positionMs: number) => void
  /** The person started playback or seeked. */
  readonly onPlayOrSeek: () => void
  readonly onDuration: (durationMs: number) => void
  readonly onPlayingChange: (isPlaying: boolean) => void
}

const AT_REST = {
  /** A seek that waits for the element's metadata. */
  pendingMs: null as number | null,
  /** A seek that the element has not completed yet. */
  inFlightMs: null as number | null,
  /** Set after the first play or seek; before that the position is not reported. */
  isEngaged: false,
  isPlaying: false,
  /** The next element plays as soon as it can. */
  resumesPlay: false,
  /** The next element takes over the focus. */
  takesFocus: false,
  /** What the person set in the last element's controls. */
  settings: null as Pick<HTMLMediaElement, 'volume' | 'muted' | 'defaultPlaybackRate' | 'playbackRate'> | null,
}

/** Keeps the playback position while media elements are replaced. */
export function useMediaSeek(ref: Ref<SeekHandle>, reports: MediaReports) {
  const media = useRef<HTMLMediaElement>(null)
  const [seek] = useState(() => ({ ...AT_REST })) // Mutable state that needs no render.

  useImperativeHandle(ref, () => {
    function request(positionMs: number, thenPlay: boolean) {
      const targetMs = Math.max(0, positionMs)
      seek.isEngaged = true
      if (!media.current || seek.pendingMs !== null) {
        seek.pendingMs = targetMs
        seek.resumesPlay ||= thenPlay
        return
      }
      media.current.currentTime = targetMs / 1000
      seek.inFlightMs = targetMs
      if (thenPlay) play(media.current)
    }
    return {
      seekTo: (positionMs) => request(positionMs, false),
      playFrom: (positionMs) => request(positionMs, true),
    }
  }, [seek])

  function setPlaying(isPlaying: boolean) {
    seek.isPlaying = isPlaying
    reports.onPlayingChange(isPlaying)
  }

  return {
    attachMedia(element: HTMLMediaElement | null) {
      media.current = element
      if (element && seek.settings) {
        Object.assign(element, seek.settings)
        seek.settings = null // Every render attaches the element anew.
      }
      if (!element || !seek.takesFocus) return
      seek.takesFocus = false
      if (keyboardStillIn()) element.focus({ preventScroll: true })
    },
    mediaHandlers: {
      onLoadedMetadata() {
        const element = media.current
        if (!element) return
        if (Number.isFinite(element.duration) && element.duration > 0) reports.onDuration(element.duration * 1000)
        if (seek.pendingMs !== null) {
          element.currentTime = seek.pendingMs / 1000
          seek.inFlightMs = seek.pendingMs
          seek.pendingMs = null
        }
        if (seek.resumesPlay) {
          seek.resumesPlay = false
          play(element)
        }
      },
      onPlay() {
        seek.isEngaged = true
        setPlaying(true)
        reports.onPlayOrSeek()
      },
      onPause: () => setPlaying(false),
      onSeeking() {
        seek.isEngaged = true
        seek.inFlightMs = positionOf(media.current)
        reports.onPlayOrSeek()
      },
      onSeeked() {
        seek.inFlightMs = null
      },
      onTimeUpdate() {
        if (seek.isEngaged && seek.pendingMs === null) reports.onTimeUpdate(positionOf(media.current))
      },
    },
    /** The element is about to be replaced: the next one resumes from its position and play state. */
    holdPosition() {
      const heldMs = seek.inFlightMs ?? (positionOf(media.current) || null)
      seek.inFlightMs = null
      if (heldMs !== null) seek.pendingMs = heldMs
      if (seek.isPlaying) seek.resumesPlay = true
      seek.takesFocus = media.current === document.activeElement
      if (media.current) {
        const { volume, muted, playbackRate } = media.current
        seek.settings = { volume, muted, defaultPlaybackRate: playbackRate, playbackRate } // Loading goes back to the default rate.
      }
      reports.onPlayingChange(false)
    },
    /** No replacement follows automatically. The position is still kept. */
    dropHeldPlay() {
      seek.resumesPlay = false
      setPlaying(false)
    },
  }
}

/** Rounded up, because the browser lands a hair before the time that it was sent to. */
function positionOf(element: HTMLMediaElement | null): number {
  return Math.ceil((element?.currentTime ?? 0) * 1000)
}

/** Not at the end: there, the browser would play the recording from its beginning. */
function play(element: HTMLMediaElement) {
  if (element.currentTime >= element.duration) return
  element.play().catch(() => {}) // Refused or overtaken by a pause: the play button is still there.
}
