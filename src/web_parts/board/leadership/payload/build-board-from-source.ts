/*
 * Builds the leadership board from a sheet and the changes stored with it. For each month the
 * changes are applied first and the model is computed from the result, so totals include them. The
 * view is then built from both months, given its Zelnor costs if there is a budget, and turned
 * into the cockpit layout last, as that step copies the view it receives. In the cockpit, the
 * target section takes its totals from the waterfall, so the two agree.
 */
import type { AgencyModelInput } from '../model/agency-input'
import {
  type Amount,
  ceilAccountsForPositiveGap,
  divByPositive,
  hundredths,
  known,
  mul,
  roundTo,
  sub,
} from '../model/arithmetic'
import { cockpitAssumptionsOf } from '../model/assumptions'
import { computeCockpitModel, verdictsOf } from '../model/cockpit-model'
import type { CockpitWaterfallFigures } from '../model/cockpit-waterfall'
import { computeAgencyModel } from '../model/compute-agency-model'
import type { ModelMonth } from '../model/model-month'
import { requiredRevenueOf, usableTargetMarginPct } from '../model/profit-and-loss'
import { type AppliedOverrides, applyLeadershipOverrides, commissionsScalePct } from '../overrides/apply-overrides'
import type { LeadershipOverride, OverrideMark } from '../overrides/leadership-override'
import { type BoardRowKeys, isAddedOverrideKey, sheetRowKeys } from '../overrides/override-keys'
import { type BoardLine, boardLine, figure } from '../view/board-figures'
import { buildLeadershipBoardView } from '../view/build-board-view'
import { buildCockpitView, buildCockpitWaterfall, COCKPIT_NO_FIGURE } from '../view/cockpit-view'
import { formatCount } from '../view/figure-texts'
import type { LeadershipBoardView } from '../view/leadership-board-view'
import { marginToday } from '../view/model-sections'
import { moneyFigure } from '../view/waterfall-section'
import { withZelnorBudget } from '../view/zelnor-costs'
import type { LeadershipBoardSource } from './leadership-source'

type MonthSource = {
  readonly month: string
  readonly input: AgencyModelInput
  readonly overrides: readonly LeadershipOverride[]
  /**
   * Counts as an empty list when left out.
   */
  readonly defaulted?: readonly string[]
}

type BoardSource = Omit<LeadershipBoardSource, 'current' | 'previous' | 'notices'> & {
  readonly current: MonthSource
  readonly previous: MonthSource | null
  readonly notices: readonly string[]
}

/** The board of a sheet with the changes that were made on it, in the classic or in the cockpit layout. */
export function buildLeadershipBoardFromSource(
  source: BoardSource,
  { cockpit = false }: { readonly cockpit?: boolean } = {},
): LeadershipBoardView {
  // The marks and removed rows are kept for the current month alone. The previous one gets its
  // changes too, but lends just its figures.
  const { month: current, applied } = boardMonth(source.current)
  const previous = source.previous && boardMonth(source.previous).month
  const { notices, months, harvest, carriedFrom, carriedMonths, sheetRead, previousRefused, zelnorBudget } = source
  const { marks, removed } = applied
  // Takes the sheet's own input, not the changed one: a new name would otherwise give its row a
  // new key, and stored changes would no longer find it.
  const rowKeys = appliedRowKeys(source.current.input, applied)
  const ordinary = buildLeadershipBoardView({
    ...{ current, previous, notices, months, harvest, carriedFrom, carriedMonths, sheetRead, previousRefused },
    changes: { marks, removed, rowKeys },
  })
  // The scale is read straight from the current month's changes, not from the computed model.
  const view = zelnorBudget
    ? withZelnorBudget(ordinary, zelnorBudget, commissionsScalePct(source.current.overrides))
    : ordinary
  return cockpit ? asCockpit(view, current, previous) : view
}

function boardMonth({ month, input, overrides, defaulted = [] }: MonthSource): {
  readonly month: ModelMonth
  readonly applied: AppliedOverrides
} {
  const applied = applyLeadershipOverrides(input, overrides)
  return { month: { month, input: applied.input, result: computeAgencyModel(applied.input), defaulted }, applied }
}

/** The keys under which the changes of the shown rows are stored. A changed name doesn't change them. */
export function appliedRowKeys(input: AgencyModelInput, { marks }: Pick<AppliedOverrides, 'marks'>): BoardRowKeys {
  const keys = sheetRowKeys(input)
  return {
    roster: rowKeysOf(keys.roster, 'roster', marks),
    production: rowKeysOf(keys.production, 'production', marks),
    leadership: rowKeysOf(keys.leadership, 'leadership', marks),
  }
}

/** Goes through the marks as `applyLeadershipOverrides` went through the changes: both are in one order. */
function rowKeysOf(
  sourceKeys: readonly string[],
  entity: keyof BoardRowKeys,
  marks: readonly OverrideMark[],
): string[] {
  // Stale and orphaned changes altered no row. A removal among them must not drop a key, nor an
  // addition add one.
  const applied = marks.filter((mark) => mark.entity === entity && mark.state === 'applied')
  const added = applied.filter(({ field, key }) => field === 'added' && isAddedOverrideKey(key)).map(({ key }) => key)
  const keys = [...sourceKeys, ...added]
  // Works by position, after the added keys are appended, so an added row can be removed as well.
  // With the keys noor, idris, added-1, a removal of noor gives position 0 and leaves the other
  // two. A key that isn't found gives -1, which matches no position.
  const removedRows = new Set(applied.filter(({ field }) => field === 'removed').map(({ key }) => keys.indexOf(key)))
  return keys.filter((_key, index) => !removedRows.has(index))
}

function asCockpit(view: LeadershipBoardView, current: ModelMonth, previous: ModelMonth | null): LeadershipBoardView {
  const { input, result } = current
  // Last month's verdicts include the changes made on that month. Without a previous month,
  // `undefined` is passed.
  const model = computeCockpitModel(input, previous ? verdictsOf(previous.input) : undefined)
  const waterfall = buildCockpitWaterfall(current, previous)
  // Keyed by row, so that the totals can pick revenue and profit by name. A row that is missing
  // ends up as `null` there.
  const figures = Object.fromEntries(waterfall.rows.map(({ key, monthly }) => [key, monthly.value]))
  const totals = cockpitTotalsFromWaterfall(figures)
  // The target margin and the average retainer still come from the computed model, while revenue
  // and costs come from the waterfall.
  const { targetOperatingMarginPct, avgRetainer } = result.target
  return {
    ...view,
    target: {
      targetMargin: view.target.targetMargin,
      today: marginToday(totals.marginTodayPct),
      lines: cockpitTargetLines({
        totals,
        targetMarginPercent: targetOperatingMarginPct,
        averageRetainer: avgRetainer,
      }),
    },
    cockpit: true,
    cockpitView: {
      ...buildCockpitView(model, cockpitAssumptionsOf(input)),
      waterfall,
    },
  }
}

type CockpitTotals = {
  readonly monthlyCosts: Amount
  readonly revenue: Amount
  readonly marginTodayPct: Amount
}

/**
 * Costs are what lies between revenue and profit: revenue 10,000 with a profit of 1,500 gives
 * costs of 8,500 and a margin of 15. With a loss, the costs exceed the revenue.
 */
function cockpitTotalsFromWaterfall({
  total_revenue: revenue = null,
  operating_profit: profit = null,
}: CockpitWaterfallFigures): CockpitTotals {
  return {
    revenue,
    monthlyCosts: hundredths(sub(revenue, profit)),
    marginTodayPct: roundTo(mul(divByPositive(profit, revenue), 100), 4),
  }
}

type RequiredRevenueRequest = {
  readonly monthlyCosts: Amount
  /** In points. */
  readonly targetMarginPercent: Amount
  readonly currentMonthlyRevenue: Amount
  readonly averageRetainer: Amount
}

type RequiredRevenue = {
  readonly requiredMonthly: Amount
  readonly requiredAnnual: Amount
  /**
   * Not below zero: a month that earns more than it needs has a gap of 0.
   */
  readonly monthlyGap: Amount
  readonly accountsToAdd: Amount
}

/**
 * If 10,625 a month is required and revenue is 10,000, the gap is 625 and the year needs 127,500.
 * At a revenue of 12,000 the gap is 0, and so are the accounts to add.
 */
export function requiredRevenue(request: RequiredRevenueRequest): RequiredRevenue {
  const targetMargin = usableTargetMarginPct(request.targetMarginPercent)
  // The gap and the annual figure both start from this value, so they agree with the monthly line
  // on the board.
  const requiredMonthly = hundredths(requiredRevenueOf(known(request.monthlyCosts), targetMargin))
  const gap = sub(requiredMonthly, request.currentMonthlyRevenue)
  // `Math.max(0, null)` is 0 in JavaScript, so an unknown gap has to be caught first or it would
  // read as a target that is met.
  const monthlyGap = gap === null ? null : hundredths(Math.max(0, gap))
  // With no gap the answer is 0 whatever the average retainer is, even if that is unknown.
  const accountsToAdd = monthlyGap === 0 ? 0 : ceilAccountsForPositiveGap(monthlyGap, request.averageRetainer)
  return { requiredMonthly, requiredAnnual: hundredths(mul(requiredMonthly, 12)), monthlyGap, accountsToAdd }
}

type TargetLinesRequest = {
  readonly totals: CockpitTotals
  readonly targetMarginPercent: Amount
  readonly averageRetainer: Amount
}

function cockpitTargetLines({ totals, targetMarginPercent, averageRetainer }: TargetLinesRequest): BoardLine[] {
  const { monthlyCosts, revenue } = totals
  const required = requiredRevenue({
    ...{ monthlyCosts, targetMarginPercent, averageRetainer },
    currentMonthlyRevenue: revenue,
  })
  const { requiredMonthly, requiredAnnual, monthlyGap, accountsToAdd } = required
  // Compares with `null`, because 0 accounts is a real answer and has to be shown as a number, not
  // as a missing figure.
  const accounts = accountsToAdd === null ? COCKPIT_NO_FIGURE : formatCount(accountsToAdd)
  const accountsFigure = figure(accounts, accountsToAdd, accountsToAdd === null ? 'muted' : 'plain')
  return [
    boardLine('monthly_costs', 'Monthly costs', moneyFigure(monthlyCosts)),
    boardLine('required_monthly_revenue', 'Required monthly revenue', moneyFigure(requiredMonthly), { emphasis: true }),
    boardLine('annual_revenue', 'Required annual revenue', moneyFigure(requiredAnnual)),
    boardLine('monthly_gap', 'Monthly gap', moneyFigure(monthlyGap), { emphasis: true }),
    boardLine('accounts_to_add', 'Accounts to add', accountsFigure, { total: true }),
  ]
}
