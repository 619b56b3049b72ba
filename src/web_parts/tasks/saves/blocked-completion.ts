// Before tasks are completed, asks about those that still wait for others.
import { useCallback, useRef } from 'react'
import { z } from 'zod'
import { readableList } from '../../../bridge/readable-list'
import { isCompleteStatus, type StatusColumns } from '../../field-cells/status-vocabulary'
import { type Confirm, useConfirm } from '../../kit/overlays/confirm-dialog'
import { reportFailure } from '../../runtime/failures/describe-failure'
import { RequestFailure } from '../../runtime/failures/request-failure'
import { webFetch } from '../../runtime/relay/web-fetch'

/**
 * Ids go out in batches of this size, one after the other: 250 tasks make requests of 100, 100 and
 * 50.
 */
const BLOCKERS_PER_REQUEST = 100
/**
 * Counts for each batch by itself, so three batches can hold the question back for up to 15
 * seconds.
 */
const BLOCKERS_TIMEOUT_MS = 5_000
const NAMED_BLOCKERS_MAX = 3
/**
 * Joins with commas and a last "and", as in “A”, “B” and “C”.
 */
const AND = new Intl.ListFormat('en-GB')

type Candidate = { readonly id: string; readonly status: string }
type Blocker = { readonly id: string; readonly title: string }
type BlockersByTask = ReadonlyMap<string, readonly Blocker[]>

type CompletionCheck = {
  readonly candidates: readonly Candidate[]
  readonly nextStatus: string
  readonly statusColumns: StatusColumns
}

/** Answers true at once when the change completes nothing. Otherwise a promise says whether to go ahead. */
export function useBlockedCompletionConfirm() {
  const confirm = useConfirm()
  /** A new question would replace the one that is open. */
  const asked = useRef<Promise<unknown>>(Promise.resolve())
  return useCallback(
    ({ candidates, nextStatus, statusColumns }: CompletionCheck): true | Promise<boolean> => {
      // A plain true, not a promise, lets a caller go on without waiting, so that its change can
      // show at once.
      if (!isCompleteStatus(nextStatus, statusColumns)) return true
      // A task that is complete already completes nothing by moving to another complete status.
      const completing = candidates.filter(({ status }) => !isCompleteStatus(status, statusColumns))
      if (completing.length === 0) return true
      // The total still counts the tasks that were complete before. With five selected, two of
      // them complete and one of the rest blocked, the question says "1 of the 5".
      return askAboutBlockers(completing, candidates.length, (question) => {
        // Each question opens once the one before it is answered. The read of blockers comes
        // first, so questions queue in the order in which those reads end, not in the order of the
        // calls.
        const answer = asked.current.then(() => confirm(question))
        asked.current = answer
        return answer
      })
    },
    [confirm],
  )
}

export async function askAboutBlockers(
  completing: readonly Candidate[],
  totalCount: number,
  confirm: Confirm,
): Promise<boolean> {
  const blockersByTask = await fetchUnresolvedBlockers(completing.map(({ id }) => id))
  // Counts tasks, not blockers. A task that is in the map has at least one, because empty lists
  // were dropped on reading.
  const blocked = completing.flatMap(({ id }) => {
    const blockers = blockersByTask.get(id)
    return blockers ? [blockers] : []
  })
  if (blocked.length === 0) return true
  // Keyed by the blocker's id: one that holds up two tasks is named once, while two blockers with
  // the same title are both named.
  const titles = new Map(blocked.flat().map(({ id, title }) => [id, title]))
  const prompt = blockedCompletionPrompt({
    blockedCount: blocked.length,
    totalCount,
    blockerTitles: [...titles.values()],
  })
  return confirm({ ...prompt, confirmLabel: 'Complete', cancelLabel: 'Cancel' })
}

/** Never rejects: what can't be read blocks nothing. */
async function fetchUnresolvedBlockers(taskIds: readonly string[]): Promise<BlockersByTask> {
  const found = new Map<string, readonly Blocker[]>()
  for (let start = 0; start < taskIds.length; start += BLOCKERS_PER_REQUEST) {
    // Inside the loop, so that a batch that fails or times out is reported and the other batches
    // still count.
    try {
      const response = await webFetch('/api/issues/blockers', {
        method: 'POST',
        headers: { 'content-type': 'application/json' },
        body: JSON.stringify({ issueIds: taskIds.slice(start, start + BLOCKERS_PER_REQUEST) }),
        signal: AbortSignal.timeout(BLOCKERS_TIMEOUT_MS),
      })
      if (!response.ok) throw await RequestFailure.fromResponse(response)
      for (const [id, blockers] of normalizeBlockersPayload(await response.json())) found.set(id, blockers)
    } catch (error) {
      reportFailure(error, { context: 'issues.blockers_read' })
    }
  }
  return found
}

/**
 * A list that can't be read becomes an empty one for its task alone. The other tasks of the answer
 * keep theirs.
 */
const payloadSchema = z.record(z.string(), readableList(z.object({ id: z.string(), title: z.string() })).catch([]))

/** Throws for an answer that is no record. */
export function normalizeBlockersPayload(payload: unknown): BlockersByTask {
  const read = payloadSchema.safeParse(payload)
  if (!read.success) throw new Error('unexpected blockers payload')
  return new Map(Object.entries(read.data).filter(([, blockers]) => blockers.length > 0))
}

type PromptInput = {
  readonly blockedCount: number
  /** Of all tasks that the change was asked for. */
  readonly totalCount: number
  readonly blockerTitles: readonly string[]
}

export function blockedCompletionPrompt({ blockedCount, totalCount, blockerTitles }: PromptInput) {
  const names = formatBlockerNames(blockerTitles)
  // Agrees with the blocked tasks, not with the total: "1 of the 3 selected tasks is".
  const verb = blockedCount === 1 ? 'is' : 'are'
  return {
    title: 'Complete anyway?',
    description:
      totalCount > 1
        ? `${blockedCount} of the ${totalCount} selected tasks ${verb} still waiting on ${names}.`
        : `This task is still waiting on ${names}.`,
  }
}

function formatBlockerNames(titles: readonly string[]): string {
  const quoted = titles.map((title) => `“${title}”`)
  // Five titles give three names and "2 more". With three or fewer this is zero or less, and all
  // are named.
  const others = quoted.length - NAMED_BLOCKERS_MAX
  return AND.format(others > 0 ? [...quoted.slice(0, NAMED_BLOCKERS_MAX), `${others} more`] : quoted)
}
