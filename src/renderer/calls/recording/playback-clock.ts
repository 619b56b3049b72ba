/*
 * Turns millisecond times into clock text for the recording's header and player.
 */
import { formatClock } from '../../../bridge/time/format-clock'
import { CALL_PAGE_COPY } from '../call-page/call-page-copy'
import { PLAYER_COPY } from './player-copy'

/** 1:05 or 1:02:05. */
export function formatPlaybackClock(ms: number): string {
  // `formatClock` works in seconds.
  return formatClock(ms / 1000)
}

type ClockReadout = { readonly label: string; readonly text: string }

/** The clock's text and its accessible label. */
export function clockReadout(playbackMs: number | null, durationMs: number | null): ClockReadout | null {
  // An unknown length stays null rather than becoming 0:00. With 5,000 ms played, the text is then
  // just "0:05".
  const length = durationMs === null ? null : formatPlaybackClock(durationMs)
  if (playbackMs === null) return length === null ? null : { label: CALL_PAGE_COPY.recordingLength, text: length }
  const position = formatPlaybackClock(playbackMs)
  return { label: PLAYER_COPY.playbackPosition, text: length === null ? position : `${position} / ${length}` }
}
