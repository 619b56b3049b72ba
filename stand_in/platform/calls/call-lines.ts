import type { PlatformState } from '../state'
import type { RecordedCall } from './create-call-history'
import { linesHeard } from './notetaker-visit'
import { transcriptOf } from './write-transcript'

export type CallLine = { readonly speaker: string | null; readonly startMs: number; readonly text: string }

/** What has been said in a call by now. */
export function linesOf({ now, options }: PlatformState, call: RecordedCall): readonly CallLine[] {
  if (call.joinFailure) return []
  return call.visit ? linesHeard(call, now()) : transcriptOf(call, options.transcriptLines)
}

/** Where a line of the call's script was said. Other talk may have come in between. */
export function spokenLineOf(lines: readonly CallLine[], scriptLine: number): CallLine | undefined {
  return lines.find((line) => 'scriptLine' in line && line.scriptLine === scriptLine) ?? lines[scriptLine]
}

/** 4:05 or 1:04:05. */
export function clockOf(ms: number): string {
  const [hours, ...rest] = new Date(ms).toISOString().slice(11, 19).split(':')
  return [Number(hours), ...rest].join(':').replace(/^0:0?/, '')
}
