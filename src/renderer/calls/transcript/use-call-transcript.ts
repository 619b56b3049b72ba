import { useCallback, useMemo, useRef, useState } from 'react'
import type { CallDetail, LiveLine, TranscriptRow } from '../../../bridge/calls/call-record'
import { botLinesExpected, botStillWorking, type RecorderLiveState } from '../../../bridge/calls/call-values'
import { isRecordingOffered } from '../recording/recording-availability'
import type { SeekHandle } from '../recording/use-media-seek'
import { useLiveRows } from './use-live-rows'

/** What the page knows of a notetaker that may still be in the meeting. */
export type LiveView = { readonly state: RecorderLiveState | null; readonly lines: readonly LiveLine[] }

/** How the rest of the page reaches a moment of the call. Starts are in milliseconds. */
export type Moments = {
  readonly recordingSeekable: boolean
  /** Moves the recording there, without starting it, and marks the line. */
  readonly onJump: (startMs: number) => void
  readonly onShowInTranscript: (startMs: number) => void
}

type Highlight =
  { readonly kind: 'row'; readonly index: number } | { readonly kind: 'timestamp'; readonly segmentStartMs: number }
/** The line to show. Each jump makes a new one, so that a second jump to the same line counts. */
type Mark = {
  readonly highlight: Highlight | null
  /** Whether the jump moved the recording, too. */
  readonly seeks: boolean
  readonly playedFrom: { readonly index: number } | null
}
export type CallTranscript = ReturnType<typeof useCallTranscript>['transcript']

const NO_MARK: Mark = { highlight: null, seeks: false, playedFrom: null }

/** Lives above the recording card, because the whole page jumps through it. */
export function useCallTranscript(record: CallDetail, minutesOnPage: boolean, live?: LiveView) {
  const mediaRef = useRef<SeekHandle>(null)
  const [isPlayable, setPlayable] = useState(false)
  const [mark, setMark] = useState(NO_MARK)
  const [query, setQuery] = useState('')
  const [open, setOpen] = useState(true)

  const botState = live ? live.state : record.recorderLive
  const pending = botStillWorking(botState)
  const liveRows = useLiveRows(record, live?.lines)
  const seekable = isPlayable && isRecordingOffered(record)

  const show = useCallback((next: Mark) => {
    setQuery('')
    setOpen(true)
    setMark(next)
  }, [])
  function jumpToLine({ index, startMs }: TranscriptRow) {
    if (startMs === null) return
    if (!seekable || !mediaRef.current)
      return show({ highlight: { kind: 'row', index }, seeks: false, playedFrom: null })
    mediaRef.current.playFrom(startMs)
    show({ highlight: null, seeks: true, playedFrom: { index } })
  }

  // Memoised, so that a search in the transcript doesn't render the agent pane.
  const moments = useMemo((): Moments => {
    const showMoment = (segmentStartMs: number, seeks: boolean) =>
      show({ highlight: { kind: 'timestamp', segmentStartMs }, seeks, playedFrom: null })
    return {
      recordingSeekable: seekable,
      onJump(startMs) {
        const media = seekable ? mediaRef.current : null
        media?.seekTo(startMs)
        showMoment(startMs, media !== null)
      },
      onShowInTranscript: (startMs) => showMoment(startMs, false),
    }
  }, [seekable, show])

  return {
    mediaRef,
    onPlayableChange: setPlayable,
    moments,
    transcript: {
      rows: pending && liveRows.rows.length > 0 ? liveRows.rows : record.transcriptRows,
      highlight: mark.highlight,
      jumpSeeks: mark.seeks,
      playedFrom: mark.playedFrom,
      query,
      onQueryChange: setQuery,
      open,
      onOpenChange: setOpen,
      /** Absent while the notetaker is still active: there is nothing to play yet. */
      onJumpToLine: pending ? undefined : jumpToLine,
      seekable,
      pending,
      linesExpected: pending && botLinesExpected(botState),
      earlierOmitted: pending && liveRows.earlierOmitted,
      minutesOnPage,
    },
  }
}
