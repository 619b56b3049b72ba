/*
 * Turns a computed agency model into the display data of the target, builds, roles and costs
 * sections, and into the bare numbers behind the headline tiles. The section functions share one
 * view context: they read the current result or input and, where a comparison is shown, find the
 * matching value of the previous model. Both values go to the context's `change` with a direction
 * and a formatter, and what it returns joins the current value, its text and its tone in one
 * figure. Nothing is kept here between calls, so the sections can be built in any order.
 */
import { monthShortName } from '../../contract/board-days'
import { type AgencyModelInput, isZelnorBudget, personKey } from '../model/agency-input'
import type { AgencyModel, BuildStage, RevenueTargetFigures } from '../model/agency-model'
import { type Amount, known } from '../model/arithmetic'
import { cockpitWaterfallFigures } from '../model/cockpit-waterfall'
import { leadershipOverrideKey } from '../overrides/override-keys'
import { assumptionLine } from './assumption-lines'
import type { BoardViewContext } from './board-comparison'
import { type BoardFigure, type BoardLine, boardLine, figure, toneOf } from './board-figures'
import {
  formatCount,
  formatFte,
  formatPct,
  formatPlain,
  formatSignedFte,
  formatUsd,
  NOT_AVAILABLE,
} from './figure-texts'
import type {
  BoardBuilds,
  BoardCosts,
  BoardHeadlineFigures,
  BoardRoles,
  BoardTarget,
  KpiKey,
} from './leadership-board-view'
import { WATERFALL_KEYS } from './leadership-board-view'
import { BOARD_DEMAND_ROLE_LABEL } from './role-labels'
import { moneyFigure, waterfallCompared } from './waterfall-section'

/** The sections that show the model as it is. */

export function targetSection({ current, previous, change }: BoardViewContext): BoardTarget {
  const { target } = current.result
  const prior = previous?.result.target
  // Reads the current and the previous target through the same `amountOf`, so a line can't compare
  // two different fields. Without a previous model the second value is undefined rather than 0,
  // which would pass for a real earlier amount.
  const moneyLine = (key: string, label: string, amountOf: (target: RevenueTargetFigures) => Amount, marks = {}) => {
    const amount = amountOf(target)
    const changed = change(amount, prior && amountOf(prior), 'neutral', formatUsd)
    return boardLine(key, label, moneyFigure(amount, changed), marks)
  }
  const { targetOperatingMarginPct, gapPerMonth, moreAccountsNeeded } = target
  const marginChange = change(targetOperatingMarginPct, prior?.targetOperatingMarginPct, 'neutral', marginText)
  // Bound to the previous model's percentage, so its text fits the previous gap alone. The current
  // gap is formatted apart from it, with `target.gapPct`.
  const gapText = (gap: Amount) => gapWithPct(gap, prior?.gapPct ?? null)
  // The gap is passed as 'down', the direction that costs get as well, while the other target
  // amounts are compared as 'neutral'.
  const gapChange = change(gapPerMonth, prior?.gapPerMonth, 'down', gapText)
  const averageRetainer = formatUsd(target.avgRetainer)
  return {
    targetMargin: figure(marginText(targetOperatingMarginPct), targetOperatingMarginPct, 'plain', marginChange),
    today: marginToday(target.operatingMarginTodayPct),
    lines: [
      moneyLine('required_monthly_revenue', 'Required monthly revenue', (of) => of.requiredMonthlyRevenue, {
        emphasis: true,
      }),
      moneyLine('annual_revenue', 'Annual revenue', (of) => of.requiredAnnualRevenue),
      boardLine(
        'gap_from_today',
        'Gap from today',
        figure(gapWithPct(gapPerMonth, target.gapPct), gapPerMonth, toneOf(gapPerMonth), gapChange),
        { emphasis: true },
      ),
      boardLine(
        'accounts_needed',
        `One way: more accounts at avg ${averageRetainer}`,
        figure(formatCount(moreAccountsNeeded), moreAccountsNeeded, toneOf(moreAccountsNeeded)),
        { total: true },
      ),
    ],
  }
}

/** Red below zero, green from there on. */
export function marginToday(margin: Amount): BoardFigure {
  return figure(formatPct(margin), margin, signTone(margin))
}

/**
 * Null has to be tested first: `null < 0` is false in JavaScript, so an unknown value would
 * otherwise come out as positive. The role gaps use this too: a gap of 0 is positive, one of -0.5
 * is negative.
 */
function signTone(value: Amount): BoardFigure['tone'] {
  if (value === null) return 'muted'
  return value < 0 ? 'negative' : 'positive'
}

/**
 * A missing target margin reads as 'Not set', because it is a choice still to be made. Today's
 * margin is a result, so `marginToday` leaves null to `formatPct`.
 */
function marginText(margin: Amount): string {
  return margin === null ? 'Not set' : formatPct(margin)
}

/**
 * A missing gap wins over a known percentage. A gap without a percentage is shown as money alone,
 * and with both the percentage follows in brackets.
 */
function gapWithPct(gap: Amount, gapPct: Amount): string {
  if (gap === null) return NOT_AVAILABLE
  return gapPct === null ? formatUsd(gap) : `${formatUsd(gap)} (${formatPct(gapPct)})`
}

export function buildsSection(context: BoardViewContext): BoardBuilds {
  const { closed, projected, goal } = context.current.result.builds
  // The order of these pairs is the order of the returned stages. Their figures become plain texts
  // without a comparison; just the inputs go through `assumptionLine` with the context.
  const stages: readonly (readonly [string, BuildStage])[] = [
    ['Closed', closed],
    ['Projected', projected],
    ['Goal', goal],
  ]
  return {
    inputs: [
      assumptionLine(context, 'buildsPerMonth', 'Builds shipped / month', 'up'),
      assumptionLine(context, 'avgBuildPrice', 'Avg build price ($)', 'up'),
      assumptionLine(context, 'designHoursPerBuild', 'Design hours', 'neutral'),
      assumptionLine(context, 'designRatePerHour', 'Design rate ($/hr)', 'down'),
      assumptionLine(context, 'costPerOffshoreDev', 'Cost per offshore dev', 'down'),
      // The budget sheet doesn't have them, so they are typed here.
      ...(isZelnorBudget(context.current.input)
        ? [assumptionLine(context, 'devsPerBuild', 'Offshore devs per build', 'neutral')]
        : []),
    ],
    stages: stages.map(([stage, { builds, revenue, grossMarginPct }]) => {
      return {
        stage,
        builds: formatPlain(builds),
        revenue: formatUsd(revenue),
        grossMargin: formatPct(grossMarginPct),
      }
    }),
  }
}

export function rolesSection(context: BoardViewContext): BoardRoles {
  const { current, previous, change } = context
  const targetLine = (key: TargetKey, role: keyof typeof BOARD_DEMAND_ROLE_LABEL): BoardLine =>
    assumptionLine(context, key, BOARD_DEMAND_ROLE_LABEL[role], 'neutral')
  return {
    compareLabel: compareLabelOf(context),
    rows: current.result.roles.map(({ role, demand, supply, gap }) => {
      // Matched by role and not by position, so a different row order in the previous model can't
      // pair two roles. A role that was absent there gives undefined. Demand alone is compared;
      // supply and gap show the current state.
      const prior = previous?.result.roles.find((row) => row.role === role)?.demand
      return {
        ...{ role, label: BOARD_DEMAND_ROLE_LABEL[role], supply: String(supply) },
        demand: figure(formatFte(demand), demand, toneOf(demand), change(demand, prior, 'neutral', formatFte)),
        gap: figure(formatSignedFte(gap), gap, signTone(gap)),
      }
    }),
    targets: [
      targetLine('accountsPerAccountManager', 'account_manager'),
      targetLine('accountsPerCroStrategist', 'cro_strategist'),
      targetLine('accountsPerRetentionStrategist', 'retention_strategist'),
    ],
  }
}

/**
 * Keeps `targetLine` to these three assumptions, so that no other key can end up under a role's
 * label.
 */
type TargetKey = 'accountsPerAccountManager' | 'accountsPerCroStrategist' | 'accountsPerRetentionStrategist'

export function costsSection(context: BoardViewContext): BoardCosts {
  const { current, previous, change, rowKeys } = context
  return {
    fixed: [
      assumptionLine(context, 'otherFixedCogs', 'Other fixed COGS', 'down'),
      assumptionLine(context, 'fixedOpex', 'Fixed OPEX', 'down'),
    ],
    compareLabel: compareLabelOf(context),
    leadership: current.input.leadership.map((row, index) => {
      const { person, role, pctOnDelivery } = row
      // Matched by `personKey` on both sides, without the role, so someone whose role changed is
      // still compared with their own earlier share. If two earlier rows have the same key, the
      // first one is used.
      const prior = previous?.input.leadership.find((other) => personKey(other.person) === personKey(person))
      const changed = change(pctOnDelivery, prior?.pctOnDelivery, 'neutral', formatPlain)
      // `rowKeys.leadership` is read by position and must stay in the order of `input.leadership`.
      // A row without an entry there gets a key derived from its own data.
      return {
        ...{ key: rowKeys.leadership[index] ?? leadershipOverrideKey(row), person, role },
        pctOnDelivery: figure(formatPlain(pctOnDelivery), pctOnDelivery, toneOf(pctOnDelivery), changed),
        pctOnRunningBusiness: formatPlain(row.pctOnRunningBusiness),
        hourlyRate: formatPlain(row.hourlyRate),
      }
    }),
  }
}

/**
 * Depends on the month alone, so the label is filled even when there is no previous model to
 * compare with.
 */
function compareLabelOf({ previousMonth }: BoardViewContext): string {
  return `vs ${monthShortName(previousMonth)}`
}

/**
 * The head count has no tile key of its own, so it is added here to be stored beside the tile
 * figures.
 */
export type HeadlineKpiKey = KpiKey | 'headcount'

/** The figures that the tiles show. The head count stands in the tip of the FTE tile. */
export const HEADLINE_KPI_OF: Readonly<Record<HeadlineKpiKey, (result: AgencyModel) => Amount>> = {
  accounts: ({ book }) => book.retainerAccounts,
  mrr: ({ pnl }) => pnl.revenue,
  fte: ({ fteDemand }) => fteDemand,
  gross_margin: ({ pnl }) => pnl.grossMarginPct,
  operating_margin: ({ pnl }) => pnl.operatingMarginPct,
  // The test is on the `zelnorFte` object and not on its supply: when the object is there, a
  // supply of 0 or null is kept and doesn't fall back to `fteSupply`.
  headcount: ({ zelnorFte, fteSupply }) => (zelnorFte ? zelnorFte.supply : fteSupply),
}

/** `cockpitInput` adds the figures of the cockpit's waterfall. */
export function headlineFiguresOf(result: AgencyModel, cockpitInput?: AgencyModelInput): BoardHeadlineFigures {
  // Both records are built from their key lists, so a new key appears here without a change to
  // this function. The waterfall values come from `waterfallCompared`, the same source that the
  // waterfall rows use for their changes. Without `cockpitInput` the spread adds nothing, and the
  // `cockpit` key is absent rather than undefined.
  return {
    kpis: Object.fromEntries(Object.entries(HEADLINE_KPI_OF).map(([key, amountOf]) => [key, known(amountOf(result))])),
    waterfall: Object.fromEntries(WATERFALL_KEYS.map((key) => [key, known(waterfallCompared(key, result))])),
    ...(cockpitInput && { cockpit: cockpitWaterfallFigures(cockpitInput, result) }),
  }
}
