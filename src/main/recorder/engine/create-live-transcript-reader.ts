/*
 * Checks each real-time payload against a schema and folds partial and final transcript events
 * into lines that grow in place. `read` finds the participant's open line in the meeting's memory
 * and answers with its newer state, under the same id and start. A final event closes the line, so
 * that participant's next words begin another. `end` forgets the meeting.
 */
import { z } from 'zod'
import type { LiveLine } from '../../../bridge/recorder/live-call'

const PARTIAL = 'transcript.partial'
const FINAL = 'transcript.final'
const UNKNOWN_SPEAKER = 'Unknown speaker'

const transcriptEventSchema = z.object({
  data: z.object({
    participant: z.object({ id: z.union([z.string(), z.number()]), name: z.string().nullish() }),
    words: z.array(
      z.object({ text: z.string(), start_timestamp: z.object({ relative: z.number().nullish() }).nullish() }),
    ),
  }),
})

type Reading =
  | { readonly kind: 'ignored' }
  | { readonly kind: 'unreadable'; readonly fieldPath: string }
  | { readonly kind: 'line'; readonly line: LiveLine }

type CallMemory = {
  linesBegun: number
  /** By participant. Each has at most one open line, which every partial event rewrites until the final one. */
  readonly openLines: Map<string, LiveLine>
}

/** Turns the SDK's real-time events into transcript lines. */
export function createLiveTranscriptReader() {
  const calls = new Map<string, CallMemory>()

  function read(meetingId: string, event: string, payload: unknown): Reading {
    if (event !== PARTIAL && event !== FINAL) return { kind: 'ignored' }
    const parsed = transcriptEventSchema.safeParse(payload)
    if (!parsed.success) {
      // The outer `data` is cut from the path, so `data.participant.id` is reported as
      // "participant.id". A payload that fails at the top has no path left and gives "(root)".
      return { kind: 'unreadable', fieldPath: parsed.error.issues[0]?.path.slice(1).join('.') || '(root)' }
    }
    const { participant, words } = parsed.data.data
    const call = calls.get(meetingId) ?? { linesBegun: 0, openLines: new Map<string, LiveLine>() }
    calls.set(meetingId, call)

    const participantId = String(participant.id)
    const open = call.openLines.get(participantId)
    // An event without words falls back on the open line's text, so an empty final event still
    // closes the line with what was last said.
    const text = words.map((word) => word.text).join(' ') || open?.text
    if (!text) return { kind: 'ignored' }
    // The count is shared by the meeting's participants: 7 begins "7-1", 8 begins "8-2", and the
    // next line of 7 is "7-3".
    if (!open) call.linesBegun += 1
    const line: LiveLine = {
      id: open?.id ?? `${participantId}-${call.linesBegun}`,
      startedAt: open?.startedAt ?? Math.max(0, words[0]?.start_timestamp?.relative ?? 0),
      text,
      speaker: participant.name?.trim() || UNKNOWN_SPEAKER,
      final: event === FINAL,
    }
    if (line.final) call.openLines.delete(participantId)
    else call.openLines.set(participantId, line)
    return { kind: 'line', line }
  }

  return { read, end: (meetingId: string) => void calls.delete(meetingId) }
}
