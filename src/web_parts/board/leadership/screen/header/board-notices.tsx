/*
 * Lists what a reader should know about the figures, with the warning about an unfinished month
 * ahead of the notices that come with the view.
 */
import { CallIcon } from '../../../../../renderer/shared/icons/call-icon'
import { useNewYorkMonth } from '../../../cockpits/v10/cockpit-months'
import { monthLabel } from '../../../contract/board-days'
import type { LeadershipBoardView } from '../../view/leadership-board-view'

const monthNotOver = (month: string) => `${monthLabel(month)} is not over yet, so its costs and margins will change.`

type BoardNoticesProps = { readonly view: Pick<LeadershipBoardView, 'header' | 'notices' | 'zelnorBudget'> }

/** What the figures of the board were worked out without. */
export function BoardNotices({ view: { header, notices, zelnorBudget } }: BoardNoticesProps) {
  // The costs of a budget sheet are its own, and follow nobody's hours.
  const isRunning = useNewYorkMonth() <= header.month && !zelnorBudget
  // Months compare as text: for a board of 2026-03 the warning shows while New York is in 2026-03
  // and goes in 2026-04. The set drops repeated notices, which also keeps the list keys unique,
  // and it preserves their order.
  const shown = new Set(isRunning ? [monthNotOver(header.month), ...notices] : notices)
  // With nothing to say there is no list at all, so no empty one is left in the layout or
  // announced.
  if (shown.size === 0) return null
  return (
    <ul data-board-notices="" className="grid gap-1 text-secondary">
      {[...shown].map((notice) => (
        <li key={notice} className="flex items-start gap-2">
          <CallIcon name="info" className="mt-0.5 size-4 shrink-0" />
          <span className="measure wrap-anywhere">{notice}</span>
        </li>
      ))}
    </ul>
  )
}
