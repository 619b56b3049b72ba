/*
 * Counts the older calls that are left and, on request, tags them in batches until something ends
 * the run. `start` keeps a second run out and hands over to `run`, which sends a batch, adds up
 * its counts and lets `olderRunStep` choose between another batch and a closing message. The count
 * comes from a read while idle and from each batch's answer during a run. Whether a batch is out
 * or held comes from a store outside the hook, so a batch that this instance didn't send counts
 * too.
 */
import { useEffect, useRef, useState, useSyncExternalStore } from 'react'
import type { OlderCursor } from '../../../bridge/calls/call-tags'
import type { PanelMessage } from '../../shared/states/review-message-line'
import { useLatest } from '../../shared/use-latest'
import { useWorkspaces, workspaceToRead } from '../../shared/workspace/use-workspaces'
import { settle } from '../../shared/writes/settle'
import { olderBatchOf, sendOlderBatch, subscribeOlderBatches } from './older-batches'
import { olderStoppedMessage, TAG_OLDER_COPY, TAGS_COPY } from './tags-copy'

export type OlderCallsRun = ReturnType<typeof useTagOlderCalls>

type BatchAnswer = Awaited<ReturnType<typeof sendOlderBatch>>
type Totals = Parameters<typeof olderStoppedMessage>[0]
type Step =
  | { readonly kind: 'next'; readonly after: OlderCursor }
  /** No message for a lost workspace, which the reads that follow show. */
  | { readonly kind: 'end'; readonly message: PanelMessage | null }

const FAILED: PanelMessage = { tone: 'error', text: TAG_OLDER_COPY.failed }
const SWITCHED: PanelMessage = { tone: 'info', text: TAG_OLDER_COPY.switched }

/** How many older calls are left, and the run that tags them batch by batch. The run stops when the tab goes. */
export function useTagOlderCalls(enabled: boolean, onEnd: (message: PanelMessage | null) => void) {
  const workspace = workspaceToRead(useWorkspaces())
  // A run lasts over many renders, so it looks up the workspace and `onEnd` here and not in the
  // render that started it.
  const latest = useLatest({ workspace, onEnd })
  const batch = useSyncExternalStore(subscribeOlderBatches, () => olderBatchOf(workspace))
  const [remaining, setRemaining] = useState<number | null>(null)
  const [isRunning, setIsRunning] = useState(false)
  const [reads, setReads] = useState(0)
  // The state `isRunning` is for drawing and changes with the next render. This copy changes at
  // once, so two quick presses start one run.
  const flags = useRef({ isRunning: false, isGone: false }).current

  useEffect(() => {
    // React may clean up and run an effect again on the same instance. Without this reset,
    // `isGone` would stay true and no run would get past its loop condition.
    flags.isGone = false
    return () => {
      flags.isGone = true
    }
  }, [flags])

  // biome-ignore lint/correctness/useExhaustiveDependencies: the end of a batch or of a hold, and `reload`, read again.
  useEffect(() => {
    // During a run the batches report the count themselves, and a read beside them could put an
    // older number over a newer one.
    if (!enabled || workspace === null || isRunning) return
    let isCurrent = true
    void settle('call_tags.older_left_failed', vemra.callTags.olderCallsLeft()).then((answer) => {
      // A failed read leaves the count unknown, not 0.
      if (isCurrent) setRemaining(answer.status === 'ok' ? answer.remaining : null)
    })
    return () => {
      isCurrent = false
    }
  }, [enabled, workspace, isRunning, batch, reads])

  async function run(key: string): Promise<PanelMessage | null> {
    const totals = { tagged: 0, noTag: 0, failed: 0 }
    let after: OlderCursor | null = null
    // Checked between batches, so a batch that is already out is still awaited and counted. The
    // first goes out with a null cursor, each later one with the cursor from the answer before.
    while (!flags.isGone && latest.current.workspace === key) {
      const answer: BatchAnswer = await sendOlderBatch(key, after)
      if (answer.status === 'ok') {
        setRemaining(answer.remaining)
        for (const count of ['tagged', 'noTag', 'failed'] as const) totals[count] += answer[count]
      }
      const step = olderRunStep(after, answer, totals)
      if (step.kind === 'end') return step.message
      after = step.after
    }
    // Reached when the tab went or the workspace changed. If the tab went, `start` drops the
    // message.
    return latest.current.workspace === null ? FAILED : SWITCHED
  }

  async function start() {
    // Asks the store again, as `batch` may be older than the press. Both an out and a held batch
    // block the start.
    if (flags.isRunning || workspace === null || olderBatchOf(workspace)) return
    flags.isRunning = true
    setIsRunning(true)
    const message = await run(workspace)
    flags.isRunning = false
    setIsRunning(false)
    if (!flags.isGone) latest.current.onEnd(message)
  }

  const running = isRunning || batch === 'out'
  return { remaining, running, held: !running && batch === 'held', start, reload: () => setReads((count) => count + 1) }
}

/** What follows a batch that was sent with the cursor `sent`. A batch that got nowhere is not asked for again. */
function olderRunStep(sent: OlderCursor | null, answer: BatchAnswer, totals: Totals): Step {
  const end = (message: PanelMessage | null) => ({ kind: 'end', message }) as const
  if (answer.status === 'forbidden') return end(null)
  if (answer.status === 'refused') return end({ tone: 'error', text: TAGS_COPY.forbidden })
  if (answer.status !== 'ok') return end(FAILED)
  const { remaining, next, examined } = answer
  // Comes before the cursor check, so a last batch without a cursor counts as done. With 5 left
  // and no cursor, the run ends with its totals; with 5 left and the same cursor again, it would
  // repeat itself and ends as failed.
  if (remaining === 0) return end({ tone: 'success', text: TAG_OLDER_COPY.done })
  if (!next) return end({ tone: 'info', text: olderStoppedMessage(totals, remaining) })
  return examined === 0 || isSameCursor(next, sent) ? end(FAILED) : { kind: 'next', after: next }
}

/**
 * A null cursor equals none, so a first batch can't pass for a repeat.
 */
const isSameCursor = (one: OlderCursor, other: OlderCursor | null) =>
  one.id === other?.id && one.createdAt === other.createdAt
