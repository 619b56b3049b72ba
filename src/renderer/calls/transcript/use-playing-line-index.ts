/*
 * Finds the line that is playing, from the position alone or from a clicked line that is held
 * until playback leaves it. State is adjusted during render, so no stale line is shown.
 */
import { useState } from 'react'
import type { TranscriptRow } from '../../../bridge/calls/call-record'
import { rowIndexAtOrBefore, stillOn } from './transcript-rows'

type Hold = { readonly playedFrom: { readonly index: number } | null; readonly clickedAtMs: number | null }

/** The index of the playing line, or -1. A clicked line stays current until playback moves off it. */
export function usePlayingLineIndex(
  rows: readonly TranscriptRow[],
  positionMs: number | null,
  playedFrom: { readonly index: number } | null,
): number {
  const [hold, setHold] = useState<Hold>({ playedFrom, clickedAtMs: positionMs })
  const [released, setReleased] = useState<Hold | null>(null)
  if (hold.playedFrom !== playedFrom) setHold({ playedFrom, clickedAtMs: positionMs })
  if (positionMs === null) return -1

  const heldAt = playedFrom && released !== hold ? rows.findIndex(({ index }) => index === playedFrom.index) : -1
  if (heldAt >= 0) {
    // Until the recording reports from its new place, the position is still that of the click.
    if (positionMs === hold.clickedAtMs || stillOn(rows, heldAt, positionMs)) return heldAt
    // Compared by identity, so a new click on the same line holds again.
    setReleased(hold)
  }
  return rowIndexAtOrBefore(rows, positionMs)
}
