/*
 * Builds the tables of the agency's budget sheet from the monthly budgets that budgetMonth derives
 * from the platform state. The entry's `table` param picks a builder from TABLES, and sheetSource
 * wraps the columns and rows it returns. Cells are matched to columns by position alone, so a
 * column that is added or moved needs the same change in the rows. The monthly table and the month
 * summary both take their costs from costsOf and their month from summaryMonth, which keeps their
 * figures in step.
 */
import type { DatasetCell } from '../../../../../src/web_parts/board/data/datasets/tabular-dataset'
import type { PlatformState } from '../../../state'
import { ACTUAL_MONTHS, BUDGET_MONTHS, BUDGET_YEAR, budgetMonth, summaryMonth } from '../../leadership/budget-months'
import { count, dollars, month, type SheetTable, sheetSource, text } from '../../leadership/sheet-table'

/** All of the agency's accounts are in the unit "Grow". */
const TABLES: Readonly<Record<string, (state: PlatformState) => SheetTable>> = {
  // Gives a row to each month of BUDGET_YEAR. The 14 cells of a row are spread over three lines
  // and must keep the order of the 14 columns.
  monthly: (state) => ({
    columns: [
      month(),
      dollars('grow_revenue', 'Grow revenue'),
      dollars('build_revenue', 'Build revenue'),
      dollars('corporate_revenue', 'Corporate revenue'),
      dollars('combined_revenue', 'Combined revenue'),
      dollars('grow_direct_personnel', 'Grow direct personnel'),
      dollars('build_direct_personnel', 'Build direct personnel'),
      dollars('grow_other_direct_costs', 'Grow other direct costs'),
      dollars('build_other_direct_costs', 'Build other direct costs'),
      dollars('grow_contribution', 'Grow contribution'),
      dollars('build_contribution', 'Build contribution'),
      dollars('administrative', 'Administrative'),
      dollars('operating_contribution', 'Operating contribution'),
      text('source', 'Source'),
    ],
    rows: BUDGET_YEAR.map((each) => {
      // Revenue is filled in for every month, while the costs and contributions show only in the
      // summary month.
      const { revenue, personnel, otherCosts, grossProfit, fixedOpex, operatingProfit } = costsOf(state, each)
      const isSummary = each === summaryMonth(state)
      // The cell is null in other months, since a 0 would read as a cost of nothing. Build's cost
      // cells also go through here, so they are 0 in the summary month and null elsewhere.
      const inSummary = (amount: DatasetCell) => (isSummary ? amount : null)
      return [
        ...[each, revenue, 0, 0, revenue, inSummary(personnel), inSummary(0), inSummary(otherCosts), inSummary(0)],
        ...[inSummary(grossProfit), inSummary(0), inSummary(fixedOpex), inSummary(operatingProfit)],
        isSummary ? 'Consensed Monthly Summary' : 'Revenue',
      ]
    }),
  }),

  // Turns the summary month on its side, with one row for each line of the statement.
  month_summary(state) {
    const costs = costsOf(state, summaryMonth(state))
    const { revenue, personnel, otherCosts, grossProfit, fixedOpex, operatingProfit } = costs
    // Gives a percentage of revenue, so 2,000 of 8,000 is 25. A null amount, or revenue that is
    // null or 0, gives null and avoids a division by zero.
    const share = (amount: number | null) => (amount === null || !revenue ? null : (amount / revenue) * 100)
    // The place in this list becomes the `order` cell, counted from 1. A label that ends in "%"
    // marks a percentage, and the rows below rely on that ending.
    const lines: readonly (readonly [string, number | null])[] = [
      ['Revenue', revenue],
      ['Direct personnel', personnel],
      ['Direct personnel %', share(personnel)],
      ['Other direct costs', otherCosts],
      ['Contribution', grossProfit],
      ['Contribution %', share(grossProfit)],
      ['Administrative', fixedOpex],
      ['Operating contribution', operatingProfit],
      ['Operating contribution %', share(operatingProfit)],
    ]
    // Build is 0 for amounts but null for percentages, as it has no revenue to take a share of.
    // Grow and combined are therefore the same amount.
    return {
      columns: [
        text('line', 'Line'),
        count('grow', 'Grow'),
        count('build', 'Build'),
        count('combined', 'Combined'),
        count('order', 'Order'),
      ],
      rows: lines.map(([line, amount], index) => [line, amount, line.endsWith('%') ? null : 0, amount, index + 1]),
    }
  },

  // Lists the clients of the summary month only. A client who is in the budget of other months but
  // not in this one gets no row.
  clients: (state) => ({
    columns: [
      text('client_id', 'Client ID'),
      text('client', 'Client'),
      text('group', 'Group'),
      text('service_line', 'Service line'),
      text('business_unit', 'Business unit'),
      count('included_hours', 'Included hours'),
      dollars('retainer_this_month', 'Retainer this month'),
      dollars('retainer_total', 'Retainer, whole year'),
    ],
    rows: budgetMonth(state, summaryMonth(state)).input.clients.map((client) => {
      // `zelnor` may be absent, and then the group, service line and business unit are null.
      const { clientId, name, zelnor, includedHours, retainerPerMonth } = client
      const serviceLine = zelnor?.serviceLine ?? null
      // Each month's budget has its own client list, so the client is looked up again by id. A
      // month without the client adds 0 to the yearly total.
      const year = BUDGET_YEAR.map((each) => {
        return (
          budgetMonth(state, each).input.clients.find((other) => other.clientId === clientId)?.retainerPerMonth ?? 0
        )
      })
      const total = year.reduce((sum, amount) => sum + amount, 0)
      // The service line fills two cells, first as the group and then as the service line itself.
      return [
        clientId,
        name,
        serviceLine,
        serviceLine,
        zelnor?.businessUnit ?? null,
        includedHours,
        retainerPerMonth,
        total,
      ]
    }),
  }),

  // Runs over BUDGET_MONTHS, where the monthly table runs over BUDGET_YEAR.
  commissions: (state) => ({
    columns: [
      month(),
      dollars('commissions_actual', 'Commissions, actual'),
      dollars('commissions_forecast', 'Commissions, forecast'),
      text('kind', 'Kind'),
    ],
    rows: BUDGET_MONTHS.map((each) => {
      const { commissions } = budgetMonth(state, each)
      // The amount goes into just one of the two columns and the other stays null, so actual and
      // forecast months can be drawn as separate series.
      return ACTUAL_MONTHS.has(each) ? [each, commissions, null, 'actual'] : [each, null, commissions, 'forecast']
    }),
  }),
}

/**
 * Splits `otherFixedCogs` into a fixed 900 of other direct costs and the rest, which is personnel:
 * 10,000 becomes 900 and 9,100. If the figure is null, personnel is null too, while the other
 * costs remain 900. The remaining fields of the month's `pnl` pass through unchanged.
 */
function costsOf(state: PlatformState, of: string) {
  const { pnl } = budgetMonth(state, of)
  const otherCosts = 900
  return { ...pnl, otherCosts, personnel: pnl.otherFixedCogs === null ? null : pnl.otherFixedCogs - otherCosts }
}

/** The totals of the agency's budget sheet. */
export const SOURCE = sheetSource('agency.zelnor_budget', ({ state, params }) => TABLES[String(params.table)]?.(state))
