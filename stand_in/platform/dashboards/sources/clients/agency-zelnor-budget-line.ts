/*
 * Gives a table of either commissions or active build projects, with the sheet's tab named in each
 * row. Only 'commissions_paid' gets the first; whatever else `params.line` holds gets the second.
 * The two run over different lists of months.
 */
import { BUDGET_MONTHS, BUDGET_YEAR, budgetMonth } from '../../leadership/budget-months'
import { count, dollars, month, sheetSource, text } from '../../leadership/sheet-table'

/** One line of the budget sheet, month by month. */
export const SOURCE = sheetSource('agency.zelnor_budget_line', ({ state, params }) => {
  if (params.line === 'commissions_paid') {
    return {
      columns: [month(), dollars('value', 'Commissions paid'), text('tab', 'Tab')],
      rows: BUDGET_MONTHS.map((each) => [each, budgetMonth(state, each).commissions, 'Monthly Summary']),
    }
  }
  return {
    columns: [month(), count('value', 'Active build projects'), text('tab', 'Tab')],
    rows: BUDGET_YEAR.map((each) => {
      // Taken from the month's assumptions, not counted from projects.
      return [each, budgetMonth(state, each).input.assumptions.buildsPerMonth, 'Build Contribution Margin']
    }),
  }
})
