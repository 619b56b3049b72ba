/*
 * Describes the figures computed from one month of an agency, as read-only data without behaviour.
 * `AgencyModel` is the root, and the other types are its sections: clients, roster, production,
 * builds, profit, target and staffing. Figures typed `Amount` may be `null` for unknown, which
 * differs from a known 0, while plain numbers are always there. Readers therefore have to test for
 * `null` and not for a falsy value.
 */
import type { ProductionPanel, RosterRole, ServiceMix } from './agency-input'
import type { Amount } from './arithmetic'

/** What `computeAgencyModel` works out of a month. */
export type AgencyModel = {
  readonly month: string
  readonly currency: string
  readonly book: BookSummary
  /**
   * Has an entry for each of the three mixes, even one without clients, so a reader can index it
   * without a check.
   */
  readonly mixes: Readonly<Record<ServiceMix, MixSummary>>
  readonly clientOverage: readonly ClientOverage[]
  readonly roster: RosterSummary
  /**
   * Both panels are required here too, so a panel nobody works in still needs its figures.
   */
  readonly production: Readonly<Record<ProductionPanel, ProductionPanelFigures>>
  readonly builds: BuildsFigures
  readonly pnl: PnlFigures
  readonly target: RevenueTargetFigures
  readonly roles: readonly RoleDemandRow[]
  /**
   * May be unknown while the supply beside it is a number, so the two can't be subtracted without
   * a check.
   */
  readonly fteDemand: Amount
  /** Everybody on the roster, whatever their role. */
  readonly fteSupply: number
  /**
   * Optional: a reader must handle a model without this part, apart from the case where it is
   * there and reports a problem.
   */
  readonly zelnorFte?: ZelnorFte
}

export type BookSummary = {
  readonly accounts: number
  readonly retainerAccounts: number
  readonly croAccounts: number
  readonly retentionAccounts: number
  readonly retainerPerMonth: Amount
  readonly annualRetainer: Amount
  readonly includedHours: Amount
  readonly actualHours: Amount
  readonly overageHours: Amount
  readonly overageBilling: Amount
}

export type MixSummary = { readonly mrr: Amount; readonly accounts: number; readonly avgRetainer: Amount }

/**
 * One client's hours beyond those included. `panel` holds a single value, so a client with the mix
 * 'both' is still assigned to one panel.
 */
export type ClientOverage = {
  readonly clientId: string
  readonly name: string
  readonly mix: ServiceMix
  readonly overageHours: Amount
  readonly overageBilling: Amount
  readonly panel: ProductionPanel
}

export type RosterSummary = {
  readonly people: number
  readonly salaries: Amount
  readonly accountsToday: Amount
  readonly accountsPlanned: Amount
  readonly revenueManaged: Amount
  readonly persons: readonly RosterPersonFigures[]
}

export type RosterPersonFigures = {
  readonly person: string
  /**
   * `null` as on the roster itself, where a row may have no role that the schema knows.
   */
  readonly role: RosterRole | null
  /** Unknown for roles that carry no clients of their own. */
  readonly accountsToday: Amount
  readonly accountsPlanned: Amount
  readonly capacityAccounts: Amount
  /** 1 is a full load. */
  readonly utilisationToday: Amount
  /**
   * A ratio like the one for today, so 0.5 is half a load. It is not in points, unlike the fields
   * that end in `Pct`.
   */
  readonly utilisationPlanned: Amount
  readonly revenueManaged: Amount
  readonly actualHours: Amount
}

export type ProductionPanelFigures = {
  readonly panel: ProductionPanel
  readonly persons: readonly string[]
  readonly demandAccounts: number
  readonly demandHours: Amount
  readonly capacityHours: Amount
  readonly inHouseHoursUsed: Amount
  /**
   * In points: a share of 96 in 100 reads 96 and not 0.96.
   */
  readonly inHouseUsedPct: Amount
  readonly inHouseSharePct: Amount
  readonly offshoreHours: Amount
  readonly offshoreCost: Amount
  readonly overageHours: Amount
  readonly overageBilling: Amount
}

/**
 * The same three figures for closed, projected and goal builds, so that the stages can be compared
 * side by side.
 */
export type BuildStage = { readonly builds: Amount; readonly revenue: Amount; readonly grossMarginPct: Amount }

export type BuildsFigures = {
  readonly revenue: Amount
  readonly designCostPerBuild: Amount
  readonly devCostPerBuild: Amount
  readonly contributionPerBuild: Amount
  readonly contributionPct: Amount
  readonly variableCost: Amount
  readonly closed: BuildStage
  readonly projected: BuildStage
  readonly goal: BuildStage
}

export type PnlFigures = {
  readonly retainerRevenue: Amount
  readonly overageRevenue: Amount
  readonly buildRevenue: Amount
  readonly revenue: Amount
  readonly salaries: Amount
  readonly buildVariableCost: Amount
  readonly offshoreCost: Amount
  readonly otherFixedCogs: Amount
  readonly grossProfit: Amount
  readonly grossMarginPct: Amount
  readonly fixedOpex: Amount
  readonly operatingProfit: Amount
  readonly operatingMarginPct: Amount
  /** All costs of the month. */
  readonly costBase: Amount
}

/**
 * Sets today's operating margin beside the wanted one, with the revenue and the accounts that go
 * with it. Each figure can be unknown by itself, so having a target doesn't mean that a gap is
 * known.
 */
export type RevenueTargetFigures = {
  readonly targetOperatingMarginPct: Amount
  readonly operatingMarginTodayPct: Amount
  readonly requiredMonthlyRevenue: Amount
  readonly requiredAnnualRevenue: Amount
  readonly gapPerMonth: Amount
  readonly gapPct: Amount
  readonly avgRetainer: Amount
  readonly moreAccountsNeeded: Amount
  readonly accountsNeeded: Amount
}

/**
 * `supply` is a plain number, but `demand` can be unknown, and then no gap can be worked out
 * either.
 */
export type RoleDemandRow = {
  readonly role: RosterRole
  readonly demand: Amount
  readonly supply: number
  readonly gap: Amount
}

/**
 * Reasons why the team's figures may be incomplete. The field holds one of them at a time, or
 * `null`.
 */
export type ZelnorFteProblem = 'roster_unread' | 'left_out_unread' | 'dates_unreadable' | 'no_team' | 'no_capacity'

/** The team on a Zelnor Budget sheet against the accounts it has to carry. */
export type ZelnorFte = {
  readonly supply: Amount
  readonly demand: Amount
  /** Accounts that one full-time person carries. */
  readonly capacity: Amount
  readonly people: number
  readonly accounts: number
  /** People whose dates couldn't be read. */
  readonly unreadable: number
  readonly problem: ZelnorFteProblem | null
  /**
   * Left out when there is nothing to tell, unlike `problem`, which is always present and may be
   * `null`.
   */
  readonly rosterProblem?: string
  readonly leftOutProblem?: string
}
