/*
 * Picks the sentence that explains why a board can't be changed. The checks run from the broadest
 * reason to the narrowest and the first match wins: with no dashboard id and a viewer who may not
 * edit, the answer is the unsaved text.
 */
import { LEADERSHIP_BOARD_VIEWER_TOOLTIP } from '../../editing/create-override-saves'

const LEADERSHIP_BOARD_UNSAVED_TOOLTIP = 'Save this board as a dashboard to change it.'
const LEADERSHIP_BOARD_CARRIED_MONTH_TOOLTIP =
  'This month isn’t on the sheet yet. Its rows can be changed in the month that they come from.'
const LEADERSHIP_BOARD_CARRIED_MONTH_UNREADABLE_TOOLTIP =
  'This month isn’t on the sheet yet, and the changes made on the board couldn’t be read.'
const LEADERSHIP_BOARD_CHANGES_UNREADABLE_TOOLTIP =
  'The changes made on this board couldn’t be read, so nothing can be changed for now.'
/** The server puts it among the notices of a board. */
export const LEADERSHIP_OVERRIDES_UNREADABLE_NOTICE =
  'The changes made on this board couldn’t be read, so it shows the sheet’s values.'

/** Why the board's cells can't be changed. Every control that could change them says so. */
export function readOnlyReason(
  dashboardId: string | null,
  notices: readonly string[],
  viewerMayEdit: boolean,
  carriedFrom: string | undefined,
): string {
  if (!dashboardId) return LEADERSHIP_BOARD_UNSAVED_TOOLTIP
  if (!viewerMayEdit) return LEADERSHIP_BOARD_VIEWER_TOOLTIP
  // Compares whole notices, so the notice has to be this very constant; a reworded copy would not
  // be found.
  const isUnreadable = notices.includes(LEADERSHIP_OVERRIDES_UNREADABLE_NOTICE)
  if (carriedFrom) {
    return isUnreadable ? LEADERSHIP_BOARD_CARRIED_MONTH_UNREADABLE_TOOLTIP : LEADERSHIP_BOARD_CARRIED_MONTH_TOOLTIP
  }
  // The viewer text is also the fallback when no other reason applies, so callers get a sentence
  // in every case.
  return isUnreadable ? LEADERSHIP_BOARD_CHANGES_UNREADABLE_TOOLTIP : LEADERSHIP_BOARD_VIEWER_TOOLTIP
}
