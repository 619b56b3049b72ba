/*
 * Puts the title of the board, its tag, the month pill, the age of the sheet and a status note in
 * one header. The month pill needs a selected month and the sheet line needs a read, so either can
 * be missing while the rest stays. The header holds no state; its one decision is which reason the
 * re-read button gets.
 */
import type { BoardMonth, MonthPill as MonthPillState } from '../../months/board-month'
import type { LeadershipBoardHeader } from '../../view/leadership-board-view'
import { LEADERSHIP_BOARD_SECTIONS } from '../panels/board-sections'
import { MonthPill } from './month-pill'
import { SheetReadLine } from './sheet-read-line'

type BoardHeaderProps = {
  readonly title: string
  readonly tag: string | null
  readonly pill: MonthPillState
  readonly note: string | null
  readonly sheetRead?: LeadershipBoardHeader['sheetRead']
  readonly reread?: BoardMonth['reread'] | null
  /** Why a re-read has to wait. */
  readonly rereadWaits?: string | null
}

export function BoardHeader(props: BoardHeaderProps) {
  const { title, tag, pill, note, sheetRead, reread = null, rereadWaits = null } = props
  // The reason to wait replaces the re-read's own reason, in a copy, so the caller's object stays
  // as it was. A re-read that is already running is passed on untouched and keeps showing its
  // progress.
  const shownReread =
    reread && rereadWaits !== null && !reread.busy ? { ...reread, disabledReason: rereadWaits } : reread
  // The status paragraph stays in the page with a null note too: screen readers announce a live
  // region reliably only if it was there before its text changed.
  return (
    <header data-parity-region={LEADERSHIP_BOARD_SECTIONS.header.region} className="grid min-w-0 gap-2">
      <div className="flex min-w-0 flex-wrap items-baseline gap-x-3 gap-y-1">
        <h1 dir="auto" className="wrap-anywhere min-w-0 type-page">
          {title}
        </h1>
        {tag !== null && (
          <span dir="auto" className="wrap-anywhere rounded-tick bg-subtle px-1.5 py-0.5 text-secondary type-caption">
            {tag}
          </span>
        )}
      </div>
      <div className="flex min-w-0 flex-wrap items-center gap-x-4 gap-y-2">
        {pill.selected && <MonthPill pill={pill} />}
        {sheetRead && <SheetReadLine read={sheetRead} reread={shownReread} />}
      </div>
      <p role="status" className={note === null ? 'sr-only' : 'measure wrap-anywhere text-secondary'}>
        {note}
      </p>
    </header>
  )
}
