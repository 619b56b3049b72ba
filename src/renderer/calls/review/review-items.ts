import type { CallDetail, SectionStatus, StructuredItem } from '../../../bridge/calls/call-record'
import { formatPlaybackClock } from '../recording/playback-clock'

export const REVIEW_SECTIONS = ['actionItems', 'decisions', 'blockers', 'questions'] as const
export type ReviewSection = (typeof REVIEW_SECTIONS)[number]
export type ApprovableSection = 'actionItems' | 'decisions'

const REVIEW_STATUSES = ['pending', 'approved', 'applied', 'rejected'] as const
export type ReviewStatus = (typeof REVIEW_STATUSES)[number]

export type ItemMoment = { readonly startMs: number; readonly label: string }

/** A to-do, decision, blocker or question that the agent found in a call. */
export type ReviewItem = {
  /** The section and the item's place in it. Two items may have the same text. */
  readonly key: string
  readonly section: SectionStatus['section']
  readonly text: string
  readonly speaker: string | null
  readonly moment: ItemMoment | null
  readonly owner: string | null
  readonly ownerPicture: string | null
  readonly dueDate: string | null
  /** The agent's action that waits, or waited, for a decision. */
  readonly review: {
    readonly actionId: string
    readonly status: ReviewStatus
    readonly heldWithoutList: boolean
  } | null
  /** Of to-dos from before there were actions. They can only be decided in the inbox. */
  readonly legacyReviewState: string | null
  readonly applyFailed: boolean
}

export function toReviewItems(structuredItems: CallDetail['structuredItems']): ReviewItem[] {
  const counts = new Map<string, number>()
  return structuredItems.map((item) => {
    const place = counts.get(item.section) ?? 0
    counts.set(item.section, place + 1)
    return toReviewItem(item, `${item.section}:${place}`)
  })
}

function toReviewItem(item: StructuredItem, key: string): ReviewItem {
  const { section, text, anchor } = item
  const todo = item.section === 'actionItems' ? item : null
  const review = item.section === 'actionItems' || item.section === 'decisions' ? item.review : null
  const startMs = anchor?.startMs ?? null
  return {
    key,
    section,
    text,
    speaker: anchor?.speaker ?? null,
    moment: startMs === null ? null : { startMs, label: anchor?.timestampLabel || formatPlaybackClock(startMs) },
    owner: todo?.ownerName?.trim() || null,
    ownerPicture: todo?.ownerPicture ?? null,
    dueDate: todo?.dueDate ?? null,
    review: review
      ? { actionId: review.actionId, status: review.status, heldWithoutList: review.heldWithoutList === true }
      : null,
    legacyReviewState: todo?.reviewState ?? null,
    applyFailed: (review ? review.applyFailed : todo?.reviewApplyFailed) === true,
  }
}

export function isApprovableSection(section: string): section is ApprovableSection {
  return section === 'actionItems' || section === 'decisions'
}

/** Null for an item that was never staged for approval. */
export function reviewStatusOf({ review, legacyReviewState }: ReviewItem): ReviewStatus | null {
  return review?.status ?? REVIEW_STATUSES.find((status) => status === legacyReviewState) ?? null
}

export function canReview({ review }: ReviewItem, viewerMayReview: boolean): boolean {
  return viewerMayReview && review?.status === 'pending'
}

export function canApprove(item: ReviewItem, viewerMayReview: boolean): boolean {
  return canReview(item, viewerMayReview) && !item.review?.heldWithoutList
}

/** The to-dos that still stand. */
export function nextStepsOf(items: readonly ReviewItem[]): ReviewItem[] {
  return items.filter((item) => item.section === 'actionItems' && reviewStatusOf(item) !== 'rejected')
}
