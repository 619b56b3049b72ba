import type { TranscriptRow } from '../../../bridge/calls/call-record'
import { MinuteChip } from '../review/minute-chip'
import { rowIndexAtOrBefore } from '../transcript/transcript-rows'
import type { Moments } from '../transcript/use-call-transcript'

/** The page's moments, for times that an answer cites. */
export function askMomentsOf(moments: Moments | null, rows: readonly TranscriptRow[]): Moments | null {
  if (!moments) return null
  const { recordingSeekable } = moments
  const go = recordingSeekable ? moments.onJump : moments.onShowInTranscript
  const onJump = (citedMs: number) => go(askMomentTarget(rows, citedMs))
  return { recordingSeekable, onJump, onShowInTranscript: onJump }
}

/** A cited time has lost its milliseconds. Taken as it is, it would land at the end of the line before. */
function askMomentTarget(rows: readonly TranscriptRow[], citedMs: number): number {
  const startsInThatSecond = rows.find(
    ({ startMs }) => startMs !== null && startMs >= citedMs && startMs < citedMs + 1_000,
  )
  return (startsInThatSecond ?? rows[rowIndexAtOrBefore(rows, citedMs)])?.startMs ?? citedMs
}

export function AskMinuteChip({ label, moments }: { readonly label: string; readonly moments: Moments }) {
  const startMs = momentLabelToMs(label)
  return startMs === null ? `[${label}]` : <MinuteChip moment={{ startMs, label }} moments={moments} inline />
}

/** "7:05" or "1:02:33". */
function momentLabelToMs(label: string): number | null {
  if (!/^\d+(:[0-5]\d){1,2}$/.test(label)) return null
  return label.split(':').reduce((seconds, part) => seconds * 60 + Number(part), 0) * 1_000
}
