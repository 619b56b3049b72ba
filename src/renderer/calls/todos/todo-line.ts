import { collapseWhiteSpace } from '../../../bridge/collapse-white-space'
import { dueDayOf } from '../review/due-day'
import { dueText } from '../review/review-copy'
import type { ReviewItem } from '../review/review-items'

/** A to-do as one line of plain text: "Send the link (Maren · Due Mar 5)". */
export function todoLine(item: ReviewItem, callUtcYear: number | null): string {
  const due = dueDayOf(item, callUtcYear)
  const details = [item.owner, due && dueText(due.shown)].filter(Boolean).join(' · ')
  const text = collapseWhiteSpace(item.text)
  return details ? `${text} (${details})` : text
}
