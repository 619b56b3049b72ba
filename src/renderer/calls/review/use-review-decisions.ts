import { useMemo, useRef, useState } from 'react'
import { useSayAfterLeaving, withSubject } from '../../shared/navigation/late-notes'
import type { PanelMessage } from '../../shared/states/review-message-line'
import { useIsMounted } from '../../shared/use-is-mounted'
import { webDecided } from '../../shared/web/web-signals'
import { settle, unanswered } from '../../shared/writes/settle'
import { callUpdated } from '../call-page/call-updates'
import { approveBatchMessage, type Decision, FAILED_MESSAGE, UNKNOWN_MESSAGE } from './review-copy'
import { type ApprovableSection, canApprove, canReview, isApprovableSection, type ReviewItem } from './review-items'

export type ReviewMessage = PanelMessage & {
  readonly section: ApprovableSection
  /** Decisions without an answer. Once a read shows them all, the message goes. */
  readonly unknownIds?: readonly string[]
}
export type ReviewDecisions = ReturnType<typeof useReviewDecisions>

type Overrides = ReadonlyMap<string, 'approved' | 'rejected'>

/**
 * Approving and rejecting. A decision shows at once, as an override of the item's status, and stays until a later read
 * of the call is on screen. A decision that fails puts its row back. One without an answer may have been made, which the
 * next read tells.
 *
 * @param refresh Resolves to true once a read at least as new as this one is shown.
 */
export function useReviewDecisions(
  call: { readonly callId: string; readonly title: string },
  readItems: readonly ReviewItem[],
  viewerMayReview: boolean,
  refresh: () => Promise<boolean>,
) {
  const [overrides, setOverrides] = useState<Overrides>(new Map())
  const [lastMessage, setMessage] = useState<ReviewMessage | null>(null)
  const message = lastMessage && isOutdated(lastMessage, readItems) ? null : lastMessage
  const sayAfterLeaving = useSayAfterLeaving()
  const isMounted = useIsMounted()
  /** Action ids on their way. A ref, because a second press may come before the next render. */
  const busy = useRef(new Set<string>())
  const items = useMemo(() => readItems.map((item) => withOverride(item, overrides)), [readItems, overrides])

  function freeActionId(item: ReviewItem, decision: Decision): string | null {
    const isAllowed = (decision === 'approve' ? canApprove : canReview)(item, viewerMayReview)
    return isAllowed && item.review && !busy.current.has(item.review.actionId) ? item.review.actionId : null
  }

  function dropOverrides(actionIds: readonly string[]) {
    setOverrides((held) => new Map([...held].filter(([actionId]) => !actionIds.includes(actionId))))
  }

  /** Resolves when all have been answered. By then the rows of the failed ones are pending again. */
  async function send(actionIds: readonly string[], decision: Decision) {
    const status = decision === 'approve' ? 'approved' : 'rejected'
    for (const actionId of actionIds) busy.current.add(actionId)
    setMessage(null)
    setOverrides((held) => new Map([...held, ...actionIds.map((actionId) => [actionId, status] as const)]))
    const answers = await Promise.all(actionIds.map((actionId) => sendDecision(actionId, decision)))
    for (const actionId of actionIds) busy.current.delete(actionId)
    if (answers.some((answer) => outcomeOf(answer) !== 'failed')) webDecided()
    if (!isMounted.current) callUpdated(call.callId) // The call may be open again.
    const idsOf = (...outcomes: readonly Outcome[]) =>
      actionIds.filter((_, at) => outcomes.includes(outcomeOf(answers[at])))
    dropOverrides(idsOf('failed', 'unknown'))
    return { answers, settled: idsOf('done'), unknownIds: idsOf('unknown') }
  }

  async function confirm(actionIds: readonly string[]) {
    if (await refresh()) dropOverrides(actionIds)
  }

  function show(next: ReviewMessage, subject: string) {
    setMessage(next)
    if (next.tone === 'error') sayAfterLeaving(withSubject(next.text, subject))
  }

  /** Returns whether a decision started. */
  function decide(item: ReviewItem, decision: Decision): boolean {
    const { section } = item
    const actionId = freeActionId(item, decision)
    if (actionId === null || !isApprovableSection(section)) return false
    void send([actionId], decision).then(({ answers: [answer], settled, unknownIds }) => {
      if (unknownIds.length > 0)
        show({ section, tone: 'error', text: UNKNOWN_MESSAGE[decision], unknownIds }, item.text)
      else if (settled.length === 0) show({ section, tone: 'error', text: FAILED_MESSAGE[decision] }, item.text)
      else if (answer?.status === 'already-handled') setMessage({ section, tone: 'info', text: answer.message })
      return settled.length + unknownIds.length > 0 ? confirm(settled) : undefined
    })
    return true
  }

  /** Returns how many approvals started. */
  function approveKind(section: ApprovableSection): number {
    const actionIds = items.flatMap((item) => (item.section === section && freeActionId(item, 'approve')) || [])
    const total = actionIds.length
    if (total === 0) return 0
    void send(actionIds, 'approve').then(({ answers, settled, unknownIds }) => {
      const approved = answers.filter((answer) => answer?.status === 'ok').length
      const unknown = unknownIds.length
      const failed = total - settled.length - unknown
      const counts = { total, approved, alreadyHandled: settled.length - approved, failed, unknown }
      show({ section, ...approveBatchMessage(counts), ...(failed === 0 && unknown > 0 && { unknownIds }) }, call.title)
      return confirm(settled)
    })
    return total
  }

  return {
    items,
    approve: (item: ReviewItem) => decide(item, 'approve'),
    reject: (item: ReviewItem) => decide(item, 'reject'),
    approveKind,
    message,
    showMessage: (next: ReviewMessage) => setMessage(next),
    clearMessage: () => setMessage(null),
  }
}

/** As soon as a read says anything but "pending", the read wins. */
function withOverride(item: ReviewItem, overrides: Overrides): ReviewItem {
  const { review } = item
  const status = review?.status === 'pending' && overrides.get(review.actionId)
  return review && status ? { ...item, review: { ...review, status } } : item
}

type Outcome = 'done' | 'failed' | 'unknown'

function outcomeOf(answer: { readonly status: string } | undefined): Outcome {
  if (answer?.status === 'ok' || answer?.status === 'already-handled') return 'done'
  return answer && unanswered(answer) ? 'unknown' : 'failed'
}

function sendDecision(actionId: string, decision: Decision) {
  const { approveItem, rejectItem } = vemra.calls
  return settle('calls.review_decision_failed', (decision === 'approve' ? approveItem : rejectItem)(actionId))
}

function isOutdated({ unknownIds }: ReviewMessage, readItems: readonly ReviewItem[]): boolean {
  const isPending = (id: string) =>
    readItems.some(({ review }) => review?.actionId === id && review.status === 'pending')
  return unknownIds !== undefined && !unknownIds.some(isPending)
}
