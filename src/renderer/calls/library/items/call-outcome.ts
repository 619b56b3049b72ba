import type { CallListItem } from '../../../../bridge/calls/call-list'
import { counted } from '../../../../bridge/counted'
import { JOIN_FAILURE_LINES, RECORDER_LIVE_LINES } from '../../notetaker-copy'

type CallOutcome =
  | { readonly kind: 'line'; readonly text: string }
  | { readonly kind: 'counts'; readonly decisions: number | null; readonly todos: number | null }

const NOT_PROCESSED = 'No notes'
const PROCESSING_FAILED = 'Notes failed'
const TRANSCRIPT_TOO_LONG = 'Too long for notes'
const NOTHING_FOUND = 'Nothing to do'
const JOIN_FAILED = 'Notetaker missed it'

/** The call's outcome, or what is blocking it. The first matching rule wins. */
export function callOutcome(call: CallListItem): CallOutcome {
  const { recorderJoinFailure, recorderLive, sections, decisionCount, actionItemCount } = call
  const line = (text: string) => ({ kind: 'line', text }) as const
  const { decisions, actionItems } = sections
  const either = (outcome: typeof decisions) => decisions === outcome || actionItems === outcome
  const both = (outcome: typeof decisions) => decisions === outcome && actionItems === outcome

  if (recorderJoinFailure) return line(JOIN_FAILURE_LINES[recorderJoinFailure] ?? JOIN_FAILED)
  const liveLine = recorderLive && RECORDER_LIVE_LINES[recorderLive]
  if (liveLine) return line(liveLine)
  if (both('not_attempted')) return line(NOT_PROCESSED)
  if (either('failed')) return line(PROCESSING_FAILED)
  if (either('transcript_too_long')) return line(TRANSCRIPT_TOO_LONG)
  if (both('succeeded') && decisionCount + actionItemCount === 0) return line(NOTHING_FOUND)
  return {
    kind: 'counts',
    decisions: decisions === 'succeeded' ? decisionCount : null,
    todos: actionItems === 'succeeded' ? actionItemCount : null,
  }
}

export const decisionCountWords = (count: number) => counted(count, 'decision')
export const todoCountWords = (count: number) => counted(count, 'to-do')
