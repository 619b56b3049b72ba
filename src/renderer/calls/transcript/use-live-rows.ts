import { useState } from 'react'
import type { CallDetail, LiveLine, TranscriptRow } from '../../../bridge/calls/call-record'
import { mergeLiveLines } from '../call-page/bot/merge-live-lines'
import { formatPlaybackClock } from '../recording/playback-clock'

type Held = {
  readonly seed: readonly LiveLine[] | undefined
  readonly polled: readonly LiveLine[] | undefined
  readonly lines: readonly LiveLine[]
  readonly rows: readonly TranscriptRow[]
  readonly earlierOmitted: boolean
}

/** What was said so far in a running call: what came with the call, and what the page has heard since. */
export function useLiveRows({ liveLines, liveLinesEarlierOmitted = false }: CallDetail, polled?: readonly LiveLine[]) {
  const [held, setHeld] = useState(() =>
    holding(null, { seed: liveLines, polled, earlierOmitted: liveLinesEarlierOmitted }),
  )
  if (held.seed === liveLines && held.polled === polled) return held
  const isNewRead = held.seed !== liveLines
  const leftOut = isNewRead && liveLinesEarlierOmitted && liveReadLeavesGap(held.lines, liveLines ?? [])
  const next = holding(held, { seed: liveLines, polled, earlierOmitted: held.earlierOmitted || leftOut })
  setHeld(next)
  return next
}

function holding(held: Held | null, next: Pick<Held, 'seed' | 'polled' | 'earlierOmitted'>): Held {
  const lines = mergeLiveLines(mergeLiveLines(held?.lines ?? [], next.seed ?? []), next.polled ?? [])
  return { ...next, lines, rows: lines === held?.lines ? held.rows : liveLineRows(lines) }
}

/** Whether lines may be missing between what is held and what a new read brought: nothing stands in both. */
function liveReadLeavesGap(held: readonly LiveLine[], read: readonly LiveLine[]): boolean {
  const known = new Set(held.map(({ id }) => id))
  return read.length > 0 && !read.some(({ id }) => known.has(id))
}

function liveLineRows(lines: readonly LiveLine[]): TranscriptRow[] {
  return lines.map(({ speaker, startMs, text }, index) => ({
    index,
    startMs,
    timestampLabel: startMs === null ? null : formatPlaybackClock(startMs),
    speaker,
    text,
  }))
}
