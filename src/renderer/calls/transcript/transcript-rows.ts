import type { TranscriptRow } from '../../../bridge/calls/call-record'

/** A recording doesn't always land on the very millisecond that it was sent to. */
const LANDING_MS = 250

/** The index of the last line that starts at or before the time, or -1. */
export function rowIndexAtOrBefore(rows: readonly TranscriptRow[], positionMs: number): number {
  return rows.findLastIndex(({ startMs }) => startMs !== null && startMs <= positionMs)
}

/**
 * The line that a moment of the call points to. Where people talk at once, an earlier line can stand below the one that
 * starts at the moment. What lies before the first line belongs to it.
 */
export function highlightRowIndex(rows: readonly TranscriptRow[], momentMs: number): number {
  const startsThere = rows.findLastIndex(({ startMs }) => startMs === momentMs)
  if (startsThere >= 0) return startsThere
  const place = rowIndexAtOrBefore(rows, momentMs)
  return place >= 0 ? place : rows.findIndex(({ startMs }) => startMs !== null)
}

/** Whether the recording is still within a line. Lines that share a start share their end, too. */
export function stillOn(rows: readonly TranscriptRow[], place: number, positionMs: number): boolean {
  const startMs = rows[place]?.startMs ?? null
  if (startMs === null || positionMs < startMs - LANDING_MS) return false
  const next = rows.slice(place + 1).find((row) => row.startMs !== null && row.startMs > startMs)
  return positionMs < (next?.startMs ?? Number.POSITIVE_INFINITY)
}
