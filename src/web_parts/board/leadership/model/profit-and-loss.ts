/*
 * Turns the figures of the book, the roster, the builds and the assumptions into a monthly profit
 * and loss, by one of two routes: one adds up the parts of the cost, the other starts from the
 * cost totals of a sheet. Both end in the same margin step, which also works out the cost base.
 * The revenue target then reads that cost base, revenue and margin from the finished result, so it
 * has to run after one of the two routes and works the same for either.
 */
import type { BookSummary, BuildsFigures, PnlFigures, RevenueTargetFigures, RosterSummary } from './agency-model'
import { type Amount, add, ceilAccountsForPositiveGap, div, known, mul, pct, roundWhole, sub } from './arithmetic'
import type { AgencyAssumptions } from './assumptions'

export function pnlResult(
  book: BookSummary,
  rosterTotals: Pick<RosterSummary, 'salaries'>,
  builds: Pick<BuildsFigures, 'revenue' | 'variableCost'>,
  offshoreCost: Amount,
  assumptions: AgencyAssumptions,
): PnlFigures {
  const otherFixedCogs = known(assumptions.otherFixedCogs)
  const fixedOpex = known(assumptions.fixedOpex)
  const revenue = add(book.retainerPerMonth, book.overageBilling, builds.revenue)
  const deliveryCost = add(rosterTotals.salaries, builds.variableCost, offshoreCost, otherFixedCogs)
  // Gross profit leaves out `fixedOpex`, which comes off only in the operating profit below.
  const grossProfit = sub(revenue, deliveryCost)
  return {
    retainerRevenue: book.retainerPerMonth,
    overageRevenue: book.overageBilling,
    buildRevenue: builds.revenue,
    salaries: rosterTotals.salaries,
    buildVariableCost: builds.variableCost,
    ...{ offshoreCost, otherFixedCogs, fixedOpex },
    ...marginsOf(revenue, grossProfit, sub(grossProfit, fixedOpex)),
  }
}

type RosterTotals = { readonly board: Amount; readonly sheet: Amount }

/** A Zelnor Budget sheet gives its total costs: delivery in `otherFixedCogs`, everything else in `fixedOpex`. */
export function zelnorSheetTotalsPnl(
  book: BookSummary,
  assumptions: AgencyAssumptions,
  rosterTotals: RosterTotals,
): PnlFigures {
  const otherFixedCogs = known(assumptions.otherFixedCogs)
  // If pay on the board totals 42,000 against 40,000 on the sheet, fixed costs grow by 2,000. That
  // lowers operating profit and leaves gross profit alone.
  const fixedOpex = add(assumptions.fixedOpex, zelnorRosterAdjustment(rosterTotals))
  // A null overage counts as 0 in the sum, yet `overageRevenue` below keeps the null, so unknown
  // and zero stay apart for the reader.
  const revenue = add(book.retainerPerMonth, book.overageBilling ?? 0)
  const grossProfit = sub(revenue, otherFixedCogs)
  return {
    retainerRevenue: book.retainerPerMonth,
    overageRevenue: book.overageBilling,
    ...{ buildRevenue: null, salaries: null, buildVariableCost: null, offshoreCost: null },
    ...{ otherFixedCogs, fixedOpex },
    ...marginsOf(revenue, grossProfit, sub(grossProfit, fixedOpex)),
  }
}

/** Pay that was changed on the board moves the sheet's total. A board that shows no pay moves nothing. */
function zelnorRosterAdjustment({ board, sheet }: RosterTotals): number {
  return sub(board, sheet) ?? 0
}

/**
 * The cost base is worked backwards: revenue of 100 with an operating profit of 20 gives 80. This
 * way both routes get it from the same step, whichever cost parts they know.
 */
function marginsOf(revenue: Amount, grossProfit: Amount, operatingProfit: Amount) {
  return {
    ...{ revenue, grossProfit, operatingProfit },
    grossMarginPct: pct(grossProfit, revenue),
    operatingMarginPct: pct(operatingProfit, revenue),
    costBase: sub(revenue, operatingProfit),
  }
}

/** The revenue at which today's costs leave the margin that is aimed at. */
export function revenueTarget(
  pnl: PnlFigures,
  book: BookSummary,
  assumptions: AgencyAssumptions,
): RevenueTargetFigures {
  const target = usableTargetMarginPct(assumptions.targetOperatingMarginPct)
  // Rounded before anything else is derived, so the gap, the yearly figure and the accounts needed
  // agree with the monthly figure that is shown.
  const requiredMonthlyRevenue = roundWhole(requiredRevenueOf(pnl.costBase, target))
  const gapPerMonth = sub(requiredMonthlyRevenue, pnl.revenue)
  const avgRetainer = div(book.retainerPerMonth, book.accounts)
  const moreAccountsNeeded = moreAccountsFor(gapPerMonth, avgRetainer)
  return {
    targetOperatingMarginPct: target,
    operatingMarginTodayPct: pnl.operatingMarginPct,
    requiredMonthlyRevenue,
    requiredAnnualRevenue: mul(requiredMonthlyRevenue, 12),
    ...{ gapPerMonth, gapPct: pct(gapPerMonth, pnl.revenue), avgRetainer, moreAccountsNeeded },
    accountsNeeded: add(book.accounts, moreAccountsNeeded),
  }
}

/** From 0 up to, and not including, 100: no revenue leaves everything. */
export function usableTargetMarginPct(target: unknown): Amount {
  const margin = known(target)
  return margin !== null && margin >= 0 && margin < 100 ? margin : null
}

/**
 * Costs of 80,000 at a target of 20 need 80,000 / 0.8 = 100,000. A target of 100 would make the
 * divisor 0, so pass the target through `usableTargetMarginPct` first.
 */
export function requiredRevenueOf(costs: Amount, targetMarginPct: Amount): Amount {
  return targetMarginPct === null ? null : div(costs, 1 - targetMarginPct / 100)
}

function moreAccountsFor(gap: Amount, avgRetainer: Amount): Amount {
  if (gap === null || avgRetainer === null) return null
  // A target that is already met asks for no more accounts, and never for a negative number of
  // them.
  return gap <= 0 ? 0 : ceilAccountsForPositiveGap(gap, avgRetainer)
}
