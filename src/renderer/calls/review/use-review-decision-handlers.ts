import { type RefObject, useLayoutEffect, useState } from 'react'
import { approveKindAnnouncement, type Decision, decisionAnnouncement } from './review-copy'
import { type ApprovableSection, isApprovableSection, type ReviewItem } from './review-items'
import type { ReviewDecisions } from './use-review-decisions'

/** The first of these rows that is still pending, or else the element with the fallback id. */
type FocusTarget = { readonly keys: readonly string[]; readonly fallbackId: string }

/** `seq` rises every time, so that the same text is spoken again. */
export type Announcement = { readonly text: string; readonly seq: number }

/** A decided row leaves its list. These handlers say so to screen readers, and move the focus on to the next row. */
export function useReviewDecisionHandlers(
  decisions: ReviewDecisions,
  rootRef: RefObject<HTMLElement | null>,
  pendingBlockId: (section: ApprovableSection) => string,
) {
  const [announcement, setAnnouncement] = useState<Announcement>({ text: '', seq: 0 })
  const [focusTarget, setFocusTarget] = useState<FocusTarget | null>(null)
  useLayoutEffect(() => {
    if (focusTarget) findTarget(rootRef.current, focusTarget)?.focus()
  }, [focusTarget, rootRef])

  const announce = (text: string) => setAnnouncement(({ seq }) => ({ text, seq: seq + 1 }))

  function decide(item: ReviewItem, decision: Decision) {
    if (!isApprovableSection(item.section)) return
    const target = pendingRowFocusTarget(rootRef.current, item.key, pendingBlockId(item.section))
    if (!decisions[decision](item)) return
    announce(decisionAnnouncement(decision, item.text))
    setFocusTarget(target)
  }

  return {
    onApprove: (item: ReviewItem) => decide(item, 'approve'),
    onReject: (item: ReviewItem) => decide(item, 'reject'),
    onApproveKind(section: ApprovableSection) {
      const count = decisions.approveKind(section)
      if (count === 0) return
      announce(approveKindAnnouncement(section, count))
      setFocusTarget({ keys: [], fallbackId: pendingBlockId(section) })
    },
    announce,
    announcement,
  }
}

/** The rows below this one in order, then those above it, nearest first. */
function pendingRowFocusTarget(root: HTMLElement | null, key: string, fallbackId: string): FocusTarget {
  const keys = [...pendingRows(root).keys()]
  const at = keys.indexOf(key)
  return { keys: at < 0 ? [] : [...keys.slice(at + 1), ...keys.slice(0, at).reverse()], fallbackId }
}

function findTarget(root: HTMLElement | null, { keys, fallbackId }: FocusTarget): HTMLElement | null {
  const rows = pendingRows(root)
  return keys.map((key) => rows.get(key)).find(Boolean) ?? document.getElementById(fallbackId)
}

function pendingRows(root: HTMLElement | null): ReadonlyMap<string, HTMLElement> {
  const rows = root?.querySelectorAll<HTMLElement>('[data-pending-list] > [data-item-key]') ?? []
  return new Map([...rows].map((row) => [row.dataset.itemKey ?? '', row]))
}
