/*
 * Tells how long ago the sheet was read, and offers to read it again when the caller passes a
 * re-read. The short age follows a minute clock, so it moves on while the page stays open; the
 * exact moment stands in a tooltip and in hidden text. Both wordings start from the same `read.at`
 * and each has its own answer for a time that can't be parsed.
 */
import { RotateCw } from 'lucide-react'
import { Button } from '../../../../../renderer/shared/controls/button'
import { clock24, shortDay } from '../../../../../renderer/shared/dates/local-labels'
import { makeIcon } from '../../../../kit/icons/make-icon'
import { Tooltip } from '../../../../kit/overlays/tooltip'
import { useMinuteClock } from '../../../../kit/use-minute-clock'
import type { BoardMonth } from '../../months/board-month'
import type { LeadershipBoardHeader } from '../../view/leadership-board-view'

const SHEET_REREAD_LABEL = 'Read the sheet again'
const SHEET_REREADING_LABEL = 'Reading the sheet…'
const MINUTE_MS = 60_000

const RereadIcon = makeIcon(RotateCw)

type SheetRead = NonNullable<LeadershipBoardHeader['sheetRead']>
type Reread = NonNullable<BoardMonth['reread']>

type SheetReadLineProps = { readonly read: SheetRead; readonly reread: Reread | null }

/** How old the figures of the sheet are. */
export function SheetReadLine({ read, reread }: SheetReadLineProps) {
  // Used in the tooltip and in the hidden text alike, which is why the tooltip isn't announced as
  // a description too.
  const exact = sheetReadExact(read)
  return (
    <span className="flex flex-wrap items-center gap-2 text-secondary type-caption">
      <Tooltip label={exact} tapToOpen describesTrigger={false}>
        {/* biome-ignore lint/a11y/noNoninteractiveTabindex: its tooltip must be reachable by keyboard. */}
        <span tabIndex={0}>
          {sheetReadAgo(read.at, useMinuteClock())}
          <span className="sr-only">. {exact}</span>
        </span>
      </Tooltip>
      {reread && <RereadButton reread={reread} />}
    </span>
  )
}

/**
 * While the re-read runs, its reason for being disabled is held back, so the button shows progress
 * and not an obstacle.
 */
function RereadButton({ reread: { busy, disabledReason, run } }: { readonly reread: Reread }) {
  return (
    <Button variant="quiet" size="small" busy={busy} disabledReason={busy ? null : disabledReason} onClick={run}>
      <RereadIcon size={14} />
      {busy ? SHEET_REREADING_LABEL : SHEET_REREAD_LABEL}
    </Button>
  )
}

/**
 * Each unit is rounded down from the one before: 59 minutes stay minutes, 125 minutes are "2
 * hours", and 1,500 minutes make 25 hours and so "1 day".
 */
export function sheetReadAgo(at: string, now: number): string {
  const minutes = Math.floor((now - Date.parse(at)) / MINUTE_MS)
  // Has to come before the comparisons, since each of them is false for NaN and the text would end
  // as "NaN days ago".
  if (Number.isNaN(minutes)) return 'Sheet read time unknown'
  // Also catches a read that lies ahead of `now`, where the minutes are negative, as when two
  // clocks differ a little.
  if (minutes < 1) return 'Sheet read just now'
  if (minutes < 60) return `Sheet read ${minutes} min ago`
  const hours = Math.floor(minutes / 60)
  if (hours < 24) return `Sheet read ${hours} ${hours === 1 ? 'hour' : 'hours'} ago`
  const days = Math.floor(hours / 24)
  return `Sheet read ${days} ${days === 1 ? 'day' : 'days'} ago`
}

function sheetReadExact({ at, kept }: SheetRead): string {
  const moment = new Date(at)
  // An unreadable time gives an invalid date instead of an error, so it is caught here before its
  // parts are formatted.
  if (Number.isNaN(moment.getTime())) return 'The time of the read is missing.'
  const read = `Read on ${shortDay(moment)}, ${moment.getFullYear()} at ${clock24(moment)}.`
  return kept ? `${read} The board shows what it kept of that read.` : read
}
