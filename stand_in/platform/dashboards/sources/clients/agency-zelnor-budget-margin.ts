/*
 * Sets the gross margin of each budget month beside a fixed target and gives the distance in
 * points. The build columns stay null in every row, and the basis note, if there is one, is
 * repeated in each.
 */
import { BUDGET_YEAR, budgetMonth } from '../../leadership/budget-months'
import { count, month, points, sheetSource, text } from '../../leadership/sheet-table'

/**
 * In percent like the margin, so the two can be subtracted directly.
 */
const TARGET_PCT = 20

/** The contribution margin of each month, against its target. */
export const SOURCE = sheetSource('agency.zelnor_budget_margin', ({ state, params }) => {
  const note = typeof params.basis_note === 'string' ? params.basis_note : null
  return {
    columns: [
      month(),
      points('grow_contribution_margin_pct', 'Grow contribution margin'),
      points('build_contribution_margin_pct', 'Build contribution margin'),
      points('target_pct', 'Target'),
      count('grow_gap_pts', 'Grow gap, in points'),
      count('build_gap_pts', 'Build gap, in points'),
      text('basis_note', 'Basis'),
    ],
    rows: BUDGET_YEAR.map((each) => {
      const margin = budgetMonth(state, each).pnl.grossMarginPct
      // A margin of 26 gives a gap of 6, one of 17 gives -3. The check for null is needed because
      // null would count as 0 and show a gap of -20.
      return [each, margin, null, TARGET_PCT, margin === null ? null : margin - TARGET_PCT, null, note]
    }),
    notices: note === null ? ['No basis note is set.'] : [],
  }
})
