import type { CallDetail, SectionStatus } from '../../../bridge/calls/call-record'
import { sectionFlagNotes } from './review-copy'
import {
  canApprove,
  canReview,
  isApprovableSection,
  nextStepsOf,
  REVIEW_SECTIONS,
  type ReviewItem,
  type ReviewSection,
  type ReviewStatus,
  reviewStatusOf,
  toReviewItems,
} from './review-items'

export const REVIEW_DISPLAY_ORDER = REVIEW_SECTIONS

/** Why a section is empty, and what to know before trusting it. */
export type SectionNoticeFacts = {
  readonly absence: SectionStatus['status'] | null
  readonly flagNotes: readonly string[]
  readonly unattributedTodoCount: number
}

/** The items of one section, sorted by how far their approval has come. */
export type ReviewKind = {
  readonly section: ReviewSection
  readonly items: readonly ReviewItem[]
  /** At least one item was staged for approval. */
  readonly approvalPath: boolean
  readonly pending: readonly ReviewItem[]
  readonly approved: readonly ReviewItem[]
  /** Never staged. */
  readonly raised: readonly ReviewItem[]
  readonly rejectedCount: number
  /** Approved, but the agent couldn't carry it out. */
  readonly failedCount: number
  readonly reviewableCount: number
  readonly approvableCount: number
  readonly notices: SectionNoticeFacts
}

type CallFacts = Pick<CallDetail, 'sectionStatuses' | 'unattributedStagedTodoCount' | 'viewerMayReview'>

/** One kind for every section, also for those without items. */
export function reviewKindsOf(items: readonly ReviewItem[], call: CallFacts): ReviewKind[] {
  return REVIEW_SECTIONS.map((section) => {
    const own = items.filter((item) => item.section === section)
    return reviewKindOf(section, own, call.viewerMayReview === true, noticesOf(section, own.length, call))
  })
}

export function reviewKindsOfCall(call: CallDetail): ReviewKind[] {
  return reviewKindsOf(toReviewItems(call.structuredItems), call)
}

function reviewKindOf(
  section: ReviewSection,
  items: readonly ReviewItem[],
  viewerMayReview: boolean,
  notices: SectionNoticeFacts,
): ReviewKind {
  const withStatus = (...statuses: (ReviewStatus | null)[]) =>
    items.filter((item) => statuses.includes(reviewStatusOf(item)))
  const raised = withStatus(null)
  const pending = withStatus('pending')
  const rejected = withStatus('rejected')
  const failedCount = rejected.filter(({ applyFailed }) => applyFailed).length
  return {
    section,
    items,
    approvalPath: isApprovableSection(section) && raised.length < items.length,
    pending,
    approved: withStatus('approved', 'applied'),
    raised,
    rejectedCount: rejected.length - failedCount,
    failedCount,
    reviewableCount: pending.filter((item) => canReview(item, viewerMayReview)).length,
    approvableCount: pending.filter((item) => canApprove(item, viewerMayReview)).length,
    notices,
  }
}

function noticesOf(section: ReviewSection, itemCount: number, call: CallFacts): SectionNoticeFacts {
  const row = call.sectionStatuses.find((candidate) => candidate.section === section)
  return {
    absence: itemCount === 0 && row && row.status !== 'ok' ? row.status : null,
    flagNotes: sectionFlagNotes(row?.flags ?? []),
    unattributedTodoCount: section === 'actionItems' ? call.unattributedStagedTodoCount : 0,
  }
}

export function hasAnySectionNotice({ absence, flagNotes, unattributedTodoCount }: SectionNoticeFacts): boolean {
  return absence !== null || flagNotes.length > 0 || unattributedTodoCount > 0
}

export function kindsInDisplayOrder(kinds: readonly ReviewKind[]): ReviewKind[] {
  return REVIEW_DISPLAY_ORDER.flatMap((section) => kinds.filter((kind) => kind.section === section))
}

/** The page opens on what waits for this person, or else on the first kind that has anything. */
export function initialKindOf(kinds: readonly ReviewKind[]): ReviewSection {
  const ordered = kindsInDisplayOrder(kinds)
  const kind =
    ordered.find(({ reviewableCount }) => reviewableCount > 0) ?? ordered.find(({ items }) => items.length > 0)
  return kind?.section ?? REVIEW_DISPLAY_ORDER[0]
}

/** Whether the agent pane shows a minute chip anywhere: on a pending or raised row, or on a next step. */
export function hasSelectableMinute(kinds: readonly ReviewKind[]): boolean {
  return kinds.some(({ pending, raised, approved }) =>
    [...pending, ...raised, ...nextStepsOf(approved)].some(({ moment }) => moment !== null),
  )
}
