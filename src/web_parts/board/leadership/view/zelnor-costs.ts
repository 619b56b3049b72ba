/*
 * Recasts a leadership board view for a budget sheet, whose costs come as totals. The sheet's
 * figures are attached under `zelnorBudget` with the commissions scaled, while the view's
 * waterfall rows and fixed cost lines get new labels. Rows whose money is already part of a total
 * keep their place but read "not counted", so that nobody adds them twice. The view and the
 * sheet's figures are copied, not changed in place.
 */
import { type Amount, mul } from '../model/arithmetic'
import { ZELNOR_COMMISSIONS_SCALE_DEFAULT } from '../overrides/override-fields'
import { type BoardFigure, figure } from './board-figures'
import type { BoardWaterfallRow, LeadershipBoardView } from './leadership-board-view'
import { moneyFigure } from './waterfall-section'
import type { ZelnorBudgetFigures } from './zelnor-budget'

/** A Zelnor Budget sheet has its costs in two totals. The rows that are part of them show no figure of their own. */

const ZELNOR_COST_LABELS = {
  accounts: 'Accounts on the Revenue tab',
  builds: 'Builds (part of the accounts)',
  salaries: 'Salaries (part of the totals)',
  cogs: 'Total COGS',
  netOpex: 'Net operating expense',
  opex: 'Total operating expense',
}
const NOT_COUNTED: BoardFigure = figure('not counted', null, 'muted')
const ZELNOR_COSTS_NOTE =
  'Costs are the budget sheet’s totals. Salaries, build costs and offshore costs are part of them, and aren’t counted again.'
const PROJECTED_COMMISSIONS_LINE = 'zelnor_commissions_projected'

/** The board of a budget sheet, with the sheet's own figures. `scalePct` is how much of the commissions counts. */
export function withZelnorBudget(
  view: LeadershipBoardView,
  zelnorBudget: ZelnorBudgetFigures,
  scalePct: number = ZELNOR_COMMISSIONS_SCALE_DEFAULT,
): LeadershipBoardView {
  const { commissionsForecast, waterfall } = zelnorBudget
  // The percent becomes a factor: a forecast of 2,000 at a scale of 50 counts as 1,000.
  const projected: Amount = mul(commissionsForecast, scalePct / 100)
  const lines = waterfall.lines.map((line) => {
    // An absent forecast leaves the sheet's own line as it is. A `null` one doesn't: the line's
    // figure is still replaced with the one made from `projected`.
    const isProjected = commissionsForecast !== undefined && line.key === PROJECTED_COMMISSIONS_LINE
    return isProjected ? { ...line, figure: moneyFigure(projected) } : line
  })
  // The order matters: the relabelled `waterfall` and `costs` have to come after `...view` to
  // replace its own.
  return {
    ...view,
    ...zelnorCostsWaterfall(view),
    zelnorBudget: {
      ...zelnorBudget,
      commissionsScalePct: scalePct,
      waterfall: { lines, notes: [ZELNOR_COSTS_NOTE, ...waterfall.notes] },
    },
  }
}

function zelnorCostsWaterfall({
  waterfall,
  costs,
}: LeadershipBoardView): Pick<LeadershipBoardView, 'waterfall' | 'costs'> {
  const { cogs, opex } = ZELNOR_COST_LABELS
  const labels = new Map([
    ['otherFixedCogs', cogs],
    ['fixedOpex', opex],
  ])
  // Lines are matched by key, and a key that isn't in the map keeps its label.
  const fixed = costs.fixed.map((line) => ({ ...line, label: labels.get(line.key) ?? line.label }))
  return { waterfall: waterfall.map(zelnorWaterfallRow), costs: { ...costs, fixed } }
}

function zelnorWaterfallRow(row: BoardWaterfallRow): BoardWaterfallRow {
  const { accounts, builds, salaries, cogs, netOpex } = ZELNOR_COST_LABELS
  switch (row.key) {
    case 'retainer':
      return { ...row, label: accounts }
    case 'builds':
      // Builds bring revenue, so that is the side blanked here; the salaries, build and offshore
      // cases below blank their cost. The change goes too, as it would belong to a figure that is
      // no longer shown.
      return { ...row, label: builds, revenue: NOT_COUNTED, change: null }
    case 'salaries':
      return { ...row, label: salaries, cost: NOT_COUNTED, change: null }
    case 'build_variable':
    case 'offshore':
      return { ...row, cost: NOT_COUNTED, change: null }
    case 'other_fixed_cogs':
      return { ...row, label: cogs }
    case 'fixed_opex':
      return { ...row, label: netOpex }
    default:
      return row
  }
}
