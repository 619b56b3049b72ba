/*
 * Works out what production and website builds cost and bring in. Hours and costs that go offshore
 * are settled row by row, and a panel's figures then add up its own rows and the overage of the
 * clients assigned to it. Builds don't use the production rows: they are priced from the
 * assumptions alone, for the current month and two later stages.
 */
import type { ProductionPanel, ProductionRow } from './agency-input'
import type { BookSummary, BuildStage, BuildsFigures, ClientOverage, ProductionPanelFigures } from './agency-model'
import { type Amount, add, hundredths, known, mul, pct, roundWhole, sub, sumKnown } from './arithmetic'
import type { AgencyAssumptions } from './assumptions'

/** Demand that isn't worked in house goes offshore. */
export function offshoreHoursFor({ demandHours, inHouseHoursUsed }: ProductionRow): Amount {
  const hours = hundredths(sub(demandHours, inHouseHoursUsed))
  // 120 hours of demand with 90 in house send 30 offshore, while 80 with 90 send 0. The null check
  // matters because `Math.max(0, null)` is 0, which would pass an unknown off as no hours.
  return hours === null ? null : Math.max(0, hours)
}

/**
 * Rounded for each row. Panel totals and the month's total both add up these rounded amounts, so
 * they agree.
 */
export function offshoreCostFor(row: ProductionRow, offshoreRatePerHour: Amount): Amount {
  return roundWhole(mul(offshoreHoursFor(row), offshoreRatePerHour))
}

export function productionPanel(
  panel: ProductionPanel,
  production: readonly ProductionRow[],
  overage: readonly ClientOverage[],
  book: BookSummary,
  assumptions: AgencyAssumptions,
): ProductionPanelFigures {
  const rows = production.filter((row) => row.panel === panel)
  const panelOverage = overage.filter((row) => row.panel === panel)
  // Null for a panel without rows, to tell it from one whose hours add up to 0.
  const totalOf = (amountOf: (row: ProductionRow) => Amount) => (rows.length > 0 ? sumKnown(rows.map(amountOf)) : null)
  const demandHours = totalOf((row) => row.demandHours)
  const capacityHours = totalOf((row) => row.capacityHours)
  const inHouseHoursUsed = totalOf((row) => row.inHouseHoursUsed)
  // Offshore hours are added up by row, so spare hours of one person don't cancel another's
  // demand: rows of 120 against 90 and 80 against 90 give 30, not the 20 between the totals.
  // Overage is summed outside `totalOf`, since it comes from clients and can be known without
  // production rows.
  return {
    panel,
    persons: rows.map(({ person }) => person),
    demandAccounts: panel === 'cro_ux' ? book.accounts : book.retentionAccounts,
    ...{ demandHours, capacityHours, inHouseHoursUsed },
    inHouseUsedPct: pct(inHouseHoursUsed, capacityHours),
    inHouseSharePct: pct(inHouseHoursUsed, demandHours),
    offshoreHours: totalOf(offshoreHoursFor),
    offshoreCost: totalOf((row) => offshoreCostFor(row, assumptions.offshoreRatePerHour)),
    overageHours: sumKnown(panelOverage.map(({ overageHours }) => overageHours)),
    overageBilling: sumKnown(panelOverage.map(({ overageBilling }) => overageBilling)),
  }
}

/** Website builds: what the month's bring in, and what they would at the next stages. */
export function buildsResult(assumptions: AgencyAssumptions): BuildsFigures {
  const { buildsPerMonth, avgBuildPrice, designRatePerHour, devsPerBuild, costPerOffshoreDev } = assumptions
  const designCostPerBuild = mul(assumptions.designHoursPerBuild, designRatePerHour)
  const devCostPerBuild = mul(devsPerBuild, costPerOffshoreDev)
  // 10 design hours at 50 and 2 developers at 750 make 500 + 1,500 = 2,000 a build. At a price of
  // 5,000 that leaves a contribution of 3,000.
  const unitCost = add(designCostPerBuild, devCostPerBuild)
  const contributionPerBuild = sub(avgBuildPrice, unitCost)
  // The projected stage scales only the design hours. The goal stage has design hours of its own
  // and scales the developer cost instead.
  const projectedHours = mul(assumptions.designHoursPerBuild, assumptions.projectedDesignHoursFactor)
  const goalDevCost = mul(devsPerBuild, mul(costPerOffshoreDev, assumptions.goalDevCostFactor))
  // The projected stage is one build more than the month's, so 4 become 5. Price and design rate
  // are the same in all three stages.
  return {
    revenue: mul(buildsPerMonth, avgBuildPrice),
    ...{ designCostPerBuild, devCostPerBuild, contributionPerBuild },
    contributionPct: pct(contributionPerBuild, avgBuildPrice),
    variableCost: mul(buildsPerMonth, unitCost),
    closed: buildStage(known(buildsPerMonth), avgBuildPrice, unitCost),
    projected: buildStage(
      add(buildsPerMonth, 1),
      avgBuildPrice,
      add(mul(projectedHours, designRatePerHour), devCostPerBuild),
    ),
    goal: buildStage(
      known(assumptions.goalBuilds),
      avgBuildPrice,
      add(mul(assumptions.goalDesignHours, designRatePerHour), goalDevCost),
    ),
  }
}

function buildStage(builds: Amount, price: Amount, unitCost: Amount): BuildStage {
  // Without builds there is no margin to show. An unknown number of builds still gets one, because
  // the margin depends only on price and unit cost.
  const hasBuilds = builds !== 0
  return {
    builds,
    revenue: mul(builds, price),
    grossMarginPct: hasBuilds ? pct(sub(price, unitCost), price) : null,
  }
}
