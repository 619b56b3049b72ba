/*
 * Works out a month's figures in one pass, leaving the sums themselves to the modules for clients,
 * production, team and profit. The order follows the data: clients give the overage, both give the
 * book, and the book feeds profit, roles, panels and target. Budget sheets take their own way
 * through the sum rule, the profit and loss and the team's FTE.
 */
import { type AgencyModelInput, isZelnorBudget } from './agency-input'
import type { AgencyModel } from './agency-model'
import { sumKnown } from './arithmetic'
import { bookSummary, clientOverage, clientSumOf, mixSummary, withCountedHours } from './client-book'
import { buildsResult, offshoreCostFor, productionPanel } from './production'
import { pnlResult, revenueTarget, zelnorSheetTotalsPnl } from './profit-and-loss'
import { roleDemandSupply, rosterSummary } from './team-roster'
import { zelnorMonthFte } from './zelnor-fte'

/** The figures of a month. Nothing is kept between calls: the board works them out on every step of a slider. */
export function computeAgencyModel(input: AgencyModelInput): AgencyModel {
  const { assumptions, production } = input
  // Has to come before the overage and the book, so that both see the same hours. `input.clients`
  // keeps its blanks.
  const clients = input.clients.map(withCountedHours)
  const overage = clients.map((client) => clientOverage(client, assumptions.overageRatePerHour))
  const sum = clientSumOf(input)
  const book = bookSummary(clients, overage, sum)
  const roster = rosterSummary(input, assumptions)
  const builds = buildsResult(assumptions)
  const offshoreCosts = production.map((row) => offshoreCostFor(row, assumptions.offshoreRatePerHour))
  // A month without production rows has an unknown offshore cost, not one of 0.
  const offshoreCost = production.length > 0 ? sumKnown(offshoreCosts) : null
  const isZelnor = isZelnorBudget(input)
  // The sheet's way takes neither builds nor offshore cost. It gets two salary totals instead, the
  // board's and the sheet's.
  const pnl = isZelnor
    ? zelnorSheetTotalsPnl(book, assumptions, { board: roster.salaries, sheet: input.zelnorSheetRosterTotal ?? null })
    : pnlResult(book, roster, builds, offshoreCost, assumptions)
  const roles = roleDemandSupply(book, input.roster, assumptions)
  const zelnorFte = isZelnor
    ? zelnorMonthFte(
        input.roster,
        input.month,
        book.retainerAccounts,
        input.zelnorLeftOutTeam,
        input.zelnorRosterUnread,
      )
    : undefined
  // A budget sheet's demand is used even when it is null: it doesn't fall back on the sum over the
  // roles. For other months the `zelnorFte` key is left out altogether.
  return {
    month: input.month,
    currency: input.currency,
    book,
    mixes: {
      cro: mixSummary(clients, 'cro', sum),
      retention: mixSummary(clients, 'retention', sum),
      both: mixSummary(clients, 'both', sum),
    },
    clientOverage: overage,
    roster,
    production: {
      cro_ux: productionPanel('cro_ux', production, overage, book, assumptions),
      retention: productionPanel('retention', production, overage, book, assumptions),
    },
    ...{ builds, pnl, roles },
    target: revenueTarget(pnl, book, assumptions),
    fteDemand: zelnorFte ? zelnorFte.demand : sumKnown(roles.map(({ demand }) => demand)),
    fteSupply: input.roster.length,
    ...(zelnorFte && { zelnorFte }),
  }
}
