/*
 * Builds the sentences that tell who changed, added or removed something, and what the source says
 * now. Gaps in the data are bridged so that a sentence still reads whole: a missing name becomes
 * "Someone", an empty text becomes "nothing", and an unreadable date is left out. The times depend
 * on the reader's time zone and clock.
 */
import { clock24, shortDay } from '../../../../../renderer/shared/dates/local-labels'
import type { BoardRemovedRow } from '../../overrides/leadership-override'
import type { BoardCellMark } from '../../view/leadership-board-view'

/** What the marks of a cell or a row say about who changed it. */

export const CHANGED_LABEL = 'Changed on this board'
export const ADDED_LABEL = 'Added'
export const STALE_CHIP_LABEL = 'The source has changed'

const SOMEONE = 'Someone'

/** "on Mar 7 at 09:05", in local time, with the year when it isn't this one. */
function when(iso: string): string {
  const at = new Date(iso)
  if (Number.isNaN(at.getTime())) return ''
  const year = at.getFullYear() === new Date().getFullYear() ? '' : `, ${at.getFullYear()}`
  return ` on ${shortDay(at)}${year} at ${clock24(at)}`
}

/**
 * Adds no quotation marks. It only fills in for an empty text, as in "from nothing to 12".
 */
const quoted = (text: string) => text || 'nothing'

export function changedTip({ by, at, text, previousText }: BoardCellMark): string {
  return `${by ?? SOMEONE} changed this from ${quoted(previousText)} to ${quoted(text)}${when(at)}.`
}

export function staleSourceLine({ sourceText }: BoardCellMark): string {
  return `The source now says ${quoted(sourceText)}.`
}

export function staleChangeLine({ by, at, text }: BoardCellMark): string {
  return `${by ?? SOMEONE} had changed it to ${quoted(text)}${when(at)}.`
}

export function addedTip({ by, at }: BoardCellMark): string {
  return `${by ?? SOMEONE} added this on the board${when(at)}.`
}

/**
 * Unlike the sentences above, it ends without a full stop.
 */
export function removedLine({ updatedByName, updatedAt }: BoardRemovedRow): string {
  return `Removed by ${updatedByName ?? 'someone'}${when(updatedAt)}`
}
