import { useMemo, useRef, useState } from 'react'
import type { PanelMessage } from '../../shared/states/review-message-line'
import { approveBatchMessage, type Decision, FAILED_MESSAGE } from './review-copy'
import { type ApprovableSection, canApprove, canReview, isApprovableSection, type ReviewItem } from './review-items'

export type ReviewMessage = PanelMessage & { readonly section: ApprovableSection }
export type ReviewDecisions = ReturnType<typeof useReviewDecisions>

type Overrides = ReadonlyMap<string, 'approved' | 'rejected'>

/**
 * Approving and rejecting. A decision shows at once, as an override of the item's status, and stays until a later read
 * of the call is on screen. A decision that fails puts its row back.
 *
 * @param refresh Resolves to true once a read at least as new as this one is shown.
 */
export function useReviewDecisions(
  readItems: readonly ReviewItem[],
  viewerMayReview: boolean,
  refresh: () => Promise<boolean>,
) {
  const [overrides, setOverrides] = useState<Overrides>(new Map())
  const [message, setMessage] = useState<ReviewMessage | null>(null)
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
    const settled = actionIds.filter((_, at) => answers[at] !== null)
    dropOverrides(actionIds.filter((_, at) => answers[at] === null))
    return { answers, settled }
  }

  async function confirm(actionIds: readonly string[]) {
    if (await refresh()) dropOverrides(actionIds)
  }

  /** Returns whether a decision started. */
  function decide(item: ReviewItem, decision: Decision): boolean {
    const { section } = item
    const actionId = freeActionId(item, decision)
    if (actionId === null || !isApprovableSection(section)) return false
    void send([actionId], decision).then(({ answers: [answer], settled }) => {
      if (!answer) return setMessage({ section, tone: 'error', text: FAILED_MESSAGE[decision] })
      if (answer.status === 'already-handled') setMessage({ section, tone: 'info', text: answer.message })
      return confirm(settled)
    })
    return true
  }

  /** Returns how many approvals started. */
  function approveKind(section: ApprovableSection): number {
    const actionIds = items.flatMap((item) => (item.section === section && freeActionId(item, 'approve')) || [])
    const total = actionIds.length
    if (total === 0) return 0
    void send(actionIds, 'approve').then(({ answers, settled }) => {
      const approved = answers.filter((answer) => answer?.status === 'ok').length
      const counts = { total, approved, alreadyHandled: settled.length - approved, failed: total - settled.length }
      setMessage({ section, ...approveBatchMessage(counts) })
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

/** Null when the decision failed. */
async function sendDecision(actionId: string, decision: Decision) {
  try {
    const answer = await (decision === 'approve' ? vemra.calls.approveItem : vemra.calls.rejectItem)(actionId)
    return answer.status === 'ok' || answer.status === 'already-handled' ? answer : null
  } catch (error) {
    console.error('calls.review_decision_failed', error)
    return null
  }
}
