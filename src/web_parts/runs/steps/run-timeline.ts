import { isModelCallStart, overflowDroppedCount, parsePayload, type RunEvent } from './run-event'
import { completedStepLabel, humanStepLabel } from './step-labels'
import { UNINFORMATIVE_LABEL } from './step-presentation'

/** One row of a run's steps. Its key is the id of its first step. */
export type TimelineItem = StepItem | { readonly kind: 'overflow'; readonly key: number; readonly dropped: number }

type StepItem =
  | { readonly kind: 'single'; readonly key: number; readonly event: RunEvent }
  | {
      readonly kind: 'pair'
      readonly key: number
      readonly call: RunEvent
      readonly result: RunEvent | null
      readonly durationMs: number | null
    }

/** Joins each tool call with its result. "Thinking…" stays only while it is the newest step. */
export function groupTimeline(events: readonly RunEvent[], { hasMoreAfter = false } = {}): TimelineItem[] {
  return events.flatMap((event, index): TimelineItem | [] => {
    const key = event.id
    const next = events[index + 1]
    const dropped = overflowDroppedCount(event)
    if (dropped !== null) return { kind: 'overflow', key, dropped }
    if (isModelCallStart(event) && (next || hasMoreAfter)) return []
    if (event.type === 'tool_result' && events[index - 1]?.type === 'tool_call') return []
    if (event.type !== 'tool_call') return { kind: 'single', key, event }

    const result = next?.type === 'tool_result' ? next : null
    const duration = parsePayload(result?.payload)?.durationMs
    return { kind: 'pair', key, call: event, result, durationMs: typeof duration === 'number' ? duration : null }
  })
}

export const isStepItem = (item: TimelineItem) => item.kind !== 'overflow'

export function itemLabel(item: StepItem): string {
  return item.kind === 'pair' ? completedStepLabel(item.call, item.result) : humanStepLabel(item.event)
}

/** Null when the newest step says nothing, so that the caller can say something of its own. */
export function currentStepLabel(events: readonly RunEvent[]): string | null {
  const item = groupTimeline(events).findLast(isStepItem)
  const label = item ? itemLabel(item) : null
  return label === UNINFORMATIVE_LABEL ? null : label
}
