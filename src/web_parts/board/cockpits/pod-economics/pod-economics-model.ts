/*
 * Turns the sheet's totals and the assumptions being tried into the numbers and texts that the
 * cockpit shows. `podEconomicsModel` comes first: it rescales the agent cost and derives
 * contribution and operating margin, and the waterfall, key figures, revenue target and scenario
 * rows read its result. Production load and revenue at risk are summed from people and brand rows
 * instead. The functions keep no state between calls and leave their inputs unchanged, so a model
 * can be worked out again for each new assumption. A blank stays null in the model, and
 * `revenueTarget` gives nothing while one is left.
 */
import { formatMetricValue } from '../../contract/figure-format'
import { type Amount, sub } from '../../leadership/model/arithmetic'
import { agentCostAt, annualLabel } from '../../leadership/pod-economics/client-economics'
import { formatPlain, formatUsd } from '../../leadership/view/figure-texts'
import { MINUS_SIGN } from './pod-economics-copy'
import type {
  PodEconomicsAssumptions,
  PodEconomicsModel,
  PodEconomicsPerson,
  PodEconomicsSnapshot,
  PodEconomicsTotals,
  RevenueAtRiskRow,
} from './pod-economics-view'

// The figures of the cockpit, worked out anew for every assumption that is tried. Percentages go from 0 to 100.

/** So that a tiny cost still shows. */
const WATERFALL_MIN_BAR_PCT = 0.5
/** At 100 % no revenue would be enough. */
export const MAX_TARGET_PCT = 95
/**
 * The lowest churn risk that counts: 4 does, 3 doesn't. The footer of the revenue at risk panel
 * says "churn risk 4+" in fixed words, so the two have to change together.
 */
const AT_RISK_CHURN = 4
/**
 * Matches anywhere in the role and in either case, so "Creative lead" counts as well as
 * "Strategist".
 */
const PRODUCTION_ROLE = /strategist|creative/i

/**
 * `AssumptionKey` and the comparison in `editedAssumptionKeys` both come from this list.
 * `reseedAssumptions` names its fields one by one, so a new assumption has to be added there too.
 */
export const ASSUMPTION_KEYS = ['agentRate', 'softwarePerMonth', 'targetMarginPct'] as const
export type AssumptionKey = (typeof ASSUMPTION_KEYS)[number]

/** A share of nothing is 0, and one of what isn't known isn't known. */
function shareOf(part: number, whole: number): number
/**
 * The overload for two known numbers lets callers use the result without a null check.
 */
function shareOf(part: Amount, whole: Amount): Amount
function shareOf(part: Amount, whole: Amount): Amount {
  if (part === null || whole === null) return null
  // A whole of 0 or less gives 0, so there is no division by zero and no share whose sign a
  // negative whole has turned.
  return whole > 0 ? (part / whole) * 100 : 0
}
/**
 * Keeps a bar or a knob inside its track: -12 becomes 0 and 130 becomes 100.
 */
export const clampPct = (value: number) => Math.min(100, Math.max(0, value))

export function formatPct(value: number, decimals = 1): string {
  return formatMetricValue(value, 'percent', null, decimals)
}

/** What the last binary digits add to a difference must not decide a comparison, nor be rounded up. */
const withoutNoise = (value: number) => Math.round(value * 1e6) / 1e6 + 0

/**
 * A margin of 6.9999999999 against a limit of 7 differs by less than the six decimals that are
 * kept, so it isn't below.
 */
const isBelow = (value: number, limit: number) => withoutNoise(value - limit) < 0

export function podEconomicsModel(
  { revenue, talentCost, agentCost: sheetAgentCost, idleCost }: PodEconomicsTotals,
  sheetAgentRate: number,
  { agentRate, softwarePerMonth: software, targetMarginPct }: PodEconomicsAssumptions,
): PodEconomicsModel {
  // Scales the agent cost from the rate it was worked out at to the assumed one: 10 at a rate of 2
  // becomes 15 at 3.
  const agentCost = agentCostAt(agentRate, sheetAgentCost, sheetAgentRate)
  const contribution = sub(sub(revenue, talentCost), agentCost)
  // Idle cost and software come off after the contribution, so trying another software cost moves
  // the operating margin and leaves the contribution as it is.
  const operatingMargin = sub(sub(contribution, idleCost), software)
  return {
    ...{ revenue, talentCost, agentCost, contribution, idleCost, software, operatingMargin, targetMarginPct },
    contributionPct: shareOf(contribution, revenue),
    operatingMarginPct: shareOf(operatingMargin, revenue),
  }
}

export type WaterfallStep = {
  readonly key: string
  readonly label: string
  /** Costs are negative. */
  readonly amount: Amount
  /**
   * A cost hangs between two figures, while the start and the totals stand on zero.
   */
  readonly kind: 'start' | 'cost' | 'total'
  /**
   * Where the bar begins, in percent of revenue. It is 0, like the width, when the step has no
   * bar.
   */
  readonly offsetPct: number
  readonly widthPct: number
  readonly source: string
  /**
   * The share of revenue, for the two totals; null for revenue itself and for costs.
   */
  readonly pct: number | null
}

/** A cost's bar ends where the figure stood before it. */
export function marginWaterfall(model: PodEconomicsModel): readonly WaterfallStep[] {
  const { revenue, talentCost, agentCost, contribution, idleCost, software, operatingMargin } = model
  // Subtracting from 0 makes the cost negative for display. The width is taken from its absolute
  // value further down.
  const cost = (amount: Amount) => ({ kind: 'cost', amount: sub(0, amount), pct: null }) as const
  const total = (amount: Amount, pct: Amount) => ({ kind: 'total', amount, pct, from: 0 }) as const
  const start = { kind: 'start', amount: revenue, pct: null, from: 0 } as const
  // `from` is where a bar begins. For a cost this is what is left after it: revenue of 100 and
  // talent of 40 give a bar from 60 to 100. Agent cost and software begin at contribution and
  // operating margin, which already are the figures after those costs, so each bar meets the total
  // that follows it.
  const steps = [
    { ...{ key: 'revenue', label: 'Revenue', row: 'TOTAL REV' }, ...start },
    {
      ...{ key: 'talent', label: 'Brand-direct talent', row: 'BRAND-DIRECT TALENT (at standard rate)' },
      ...cost(talentCost),
      from: sub(revenue, talentCost),
    },
    {
      ...{ key: 'agent', label: 'Agent / AI-gen', row: 'AGENT COSTS (AI generation)' },
      ...cost(agentCost),
      from: contribution,
    },
    {
      ...{ key: 'contribution', label: 'Brand contribution', row: 'BRAND CONTRIBUTION ($)' },
      ...total(contribution, model.contributionPct),
    },
    {
      ...{ key: 'idle', label: 'Unabsorbed idle', row: 'UNABSORBED RETAINER CAPACITY (idle)' },
      ...cost(idleCost),
      from: sub(contribution, idleCost),
    },
    {
      ...{ key: 'software', label: 'Software and tools', row: 'SOFTWARE & TOOLS (input)' },
      ...cost(software),
      from: operatingMargin,
    },
    {
      ...{ key: 'operating', label: 'Operating margin', row: 'OPERATING MARGIN ($)' },
      ...total(operatingMargin, model.operatingMarginPct),
    },
  ]
  // `row` and `from` serve this step alone and are left out of the result.
  return steps.map(({ row, from, ...step }) => {
    const offset = shareOf(from, revenue)
    const width = shareOf(step.amount, revenue)
    // Both places must be known for a bar. A blank therefore has a width of 0, while a known cost
    // of 0 still gets the minimum of 0.5. A bar that would begin below zero is moved to 0 by the
    // clamp.
    const hasBar = offset !== null && width !== null
    return {
      ...step,
      offsetPct: hasBar ? clampPct(offset) : 0,
      widthPct: hasBar ? Math.min(100, Math.max(WATERFALL_MIN_BAR_PCT, Math.abs(width))) : 0,
      source: `Pod Economics · ${row}`,
    }
  })
}

export type ChangeChipValue = { readonly text: string; readonly direction: 'up' | 'down' | 'flat' | 'none' }

export function changeChip(delta: number | null, format: (amount: number) => string): ChangeChipValue {
  if (delta === null || !Number.isFinite(delta)) return { text: '—', direction: 'none' }
  // The test is on whole units: -0.5 rounds to -0, which equals 0, and is flat, while 0.5 rounds
  // to 1 and goes up.
  if (Math.round(delta) === 0) return { text: '±0', direction: 'flat' }
  if (delta > 0) return { text: `+${format(delta)}`, direction: 'up' }
  // `format` gets the positive amount, so the sign comes from here and stands before a currency
  // symbol.
  return { text: `${MINUS_SIGN}${format(-delta)}`, direction: 'down' }
}

export type ProductionLoad = { readonly demand: number; readonly capacity: number; readonly usedPct: number }

/** Of the people who make concepts and whose figures aren't blank. */
export function productionLoad(people: readonly PodEconomicsPerson[]): ProductionLoad {
  let demand = 0
  let capacity = 0
  for (const { role, capacityPerWeek, conceptsPerWeek } of people) {
    // A person with one blank figure is left out of both sums. Counting the capacity without the
    // concepts would make the team look less busy than is known. A zero isn't a blank and counts.
    if (capacityPerWeek === null || conceptsPerWeek === null || !PRODUCTION_ROLE.test(role ?? '')) continue
    demand += conceptsPerWeek
    capacity += capacityPerWeek
  }
  // The share is taken of the sums, not averaged over people: 4 of 10 and 18 of 10 make 22 of 20,
  // or 110 %. It isn't capped at 100, and it is 0 when nobody counts.
  return { demand, capacity, usedPct: Math.round(shareOf(demand, capacity)) }
}

export type PodEconomicsKpi = {
  readonly key: string
  readonly label: string
  /** Null is a blank. */
  readonly value: string | null
  /**
   * Names the place in the sheet that the value belongs to.
   */
  readonly source: string
  readonly detail: string | null
  readonly detailSource: string | null
  readonly tone: 'neutral' | 'warning' | 'positive'
  /**
   * Null where no comparison is made. One that was tried with a blank is a chip with a dash
   * instead.
   */
  readonly change: ChangeChipValue | null
}

/** With a planned snapshot, what it doesn't hold is blank. */
export function podEconomicsKpis(
  { activeCustomers, bigRetainers }: PodEconomicsTotals,
  people: readonly PodEconomicsPerson[],
  model: PodEconomicsModel,
  planned?: PodEconomicsSnapshot | null,
): readonly PodEconomicsKpi[] {
  // A live snapshot stands for today, so it is treated like none: the values come from the model
  // and there are no changes.
  const plan = planned && !planned.live ? planned : null
  const { revenue, contribution, contributionPct } = plan ?? model
  const { demand, capacity, usedPct } = productionLoad(people)
  const bigShare = shareOf(bigRetainers, activeCustomers)
  const plain = { detail: null, detailSource: null, tone: 'neutral', change: null } as const
  // Gives null without a plan. With one, the change is the plan minus today: 130 against 100 is
  // +$30.
  const planChange = (before: Amount, after: Amount) => plan && changeChip(sub(after, before), formatUsd)
  // A snapshot has no field for operating margin or idle cost, so these go blank under a plan.
  // Customers and concepts don't pass through here and keep today's values.
  const today = (text: string | null) => (plan ? null : text)
  const usd = (amount: Amount) => (amount === null ? null : formatUsd(amount))
  return [
    {
      ...plain,
      key: 'customers',
      label: 'Active customers',
      value: activeCustomers === null ? null : formatPlain(activeCustomers),
      source: 'Pod Economics · Number of Active Customers',
      detail: bigShare === null ? null : `${bigRetainers} / ${activeCustomers} on $5K+ (${Math.round(bigShare)}%)`,
      detailSource: 'Pod Economics · $5K+ Retainers',
    },
    {
      ...plain,
      key: 'revenue',
      label: 'Revenue / mo',
      value: usd(revenue),
      source: 'Pod Economics · TOTAL REV',
      detail: revenue === null ? null : `annual ${annualLabel(revenue)}`,
      detailSource: 'Pod Economics · annualised revenue',
      change: planChange(model.revenue, revenue),
    },
    {
      ...plain,
      key: 'contribution',
      label: 'Brand contribution',
      value: usd(contribution),
      source: 'Pod Economics · BRAND CONTRIBUTION ($) and (%)',
      detail: contribution === null || contributionPct === null ? null : formatPct(contributionPct, 2),
      change: planChange(model.contribution, contribution),
    },
    {
      ...plain,
      key: 'operating',
      label: 'Operating margin',
      value: today(usd(model.operatingMargin)),
      source: 'Pod Economics · OPERATING MARGIN ($) and (%)',
      detail: today(marginDetail(model)),
      tone: marginTone(model),
    },
    {
      ...plain,
      key: 'concepts',
      label: 'Concepts / wk, demand vs capacity',
      value: `${formatPlain(demand)} / ${formatPlain(capacity)}`,
      source: 'Pod Economics · Total Weekly Concepts and Capacity / wk, retainer strategists and creatives',
      detail: `${usedPct}% used`,
    },
    {
      ...plain,
      key: 'idle',
      label: 'Idle retainer cost',
      value: today(usd(model.idleCost)),
      source: 'Pod Economics · UNABSORBED RETAINER CAPACITY (idle)',
      detail: today(model.idleCost === null ? null : '/ mo'),
    },
  ]
}

/**
 * A blank target drops only the comparison; a blank margin drops the whole text.
 */
function marginDetail({ operatingMarginPct, targetMarginPct }: PodEconomicsModel): string | null {
  if (operatingMarginPct === null) return null
  const target = targetMarginPct === null ? '' : ` vs ${formatPlain(targetMarginPct)}% target`
  return formatPct(operatingMarginPct, 2) + target
}

/**
 * A margin equal to the target counts as met. With either one blank there is nothing to judge.
 */
function marginTone({ operatingMarginPct, targetMarginPct }: PodEconomicsModel) {
  if (operatingMarginPct === null || targetMarginPct === null) return 'neutral'
  return isBelow(operatingMarginPct, targetMarginPct) ? 'warning' : 'positive'
}

type Known<Figures> = { readonly [Key in keyof Figures]: number }

/**
 * Looks at each field of the model, so one blank is enough to withhold the revenue target. Once it
 * passes, the type has plain numbers and the arithmetic needs no null checks.
 */
function isKnown(model: PodEconomicsModel): model is Known<PodEconomicsModel> {
  return Object.values(model).every((figure) => figure !== null)
}

export type RevenueTargetFigures = NonNullable<ReturnType<typeof revenueTarget>>

/** What revenue would have to be for today's costs to leave the target margin. Null while one of the figures is blank. */
export function revenueTarget(model: PodEconomicsModel, activeCustomers: Amount) {
  if (!isKnown(model) || activeCustomers === null) return null
  const { revenue, operatingMargin, operatingMarginPct, contributionPct, targetMarginPct, idleCost, software } = model
  // The cap keeps the divisor below at 0.05 or more. `targetPct` is returned without the cap.
  const target = Math.min(targetMarginPct, MAX_TARGET_PCT) / 100
  // Revenue minus operating margin is the sum of the costs, which are held fixed here. Costs of 62
  // at a target of 20 % need 62 / 0.8 = 77.5.
  const required = (revenue - operatingMargin) / (1 - target)
  // Without the rounding, a margin that meets its target could leave a tiny gap, which `Math.ceil`
  // below would turn into a whole extra brand.
  const gap = withoutNoise(required - revenue)
  // Without customers the average is 0, and `extraBrands` then stays 0 instead of dividing by it.
  const averageRetainer = activeCustomers > 0 ? revenue / activeCustomers : 0
  // Extra brands are rounded up: a gap of 24 at a retainer of 10 is 2.4, so 3, and a negative gap
  // needs none. `contributionNeededPct` leaves revenue as it is and asks what must remain before
  // idle cost and software: at a target of 50 % of 100, with 5 and 2 to cover, that is 57.
  return {
    targetPct: targetMarginPct,
    todayPct: operatingMarginPct,
    todayTone: marginTone(model),
    ...{ revenue, operatingMargin, contributionPct, required, gap, averageRetainer },
    gapPct: Math.round(shareOf(gap, revenue)) + 0,
    extraBrands: averageRetainer > 0 ? Math.max(0, Math.ceil(withoutNoise(gap / averageRetainer))) : 0,
    /** New brands bring the margin nearer to today's contribution share, and never above it. */
    reachableByVolume: isBelow(targetMarginPct, contributionPct),
    contributionNeededPct: shareOf(target * revenue + idleCost + software, revenue),
  } as const
}

export type RevenueAtRiskFigures = ReturnType<typeof revenueAtRisk>

/** Those outside the active customers pay nothing that could be lost. */
export function isCountedAtRisk({ outsideActive, churnRisk }: RevenueAtRiskRow): boolean {
  // A blank churn risk is taken as 0, so it doesn't count.
  return !outsideActive && (churnRisk ?? 0) >= AT_RISK_CHURN
}

export function revenueAtRisk(
  rows: readonly RevenueAtRiskRow[],
  { revenue, activeCustomers: activeCount }: PodEconomicsTotals,
) {
  // A blank revenue adds 0 here; the panel counts such rows and says so beside the sum.
  const atRisk = rows.filter(isCountedAtRisk).reduce((sum, row) => sum + (row.revenue ?? 0), 0)
  return { rows, atRisk, atRiskPct: shareOf(atRisk, revenue), activeCount } as const
}

export type ScenarioRow = Pick<PodEconomicsSnapshot, 'id' | 'name' | 'caption' | 'live' | 'contribution'> & {
  readonly change: ChangeChipValue | null
  /**
   * Null for a planned row, as are the two fields below: snapshots don't hold them.
   */
  readonly operatingMargin: number | null
  readonly operatingMarginPct: number | null
  readonly idleCost: number | null
}

/** The live row follows the assumptions. */
export function scenarioRows(
  snapshots: readonly PodEconomicsSnapshot[],
  model: PodEconomicsModel,
): readonly ScenarioRow[] {
  return snapshots.map(({ id, name, caption, live, contribution }) => {
    const row = { id, name, caption, live }
    // The contribution stored in the live snapshot is passed over for the model's, so the row
    // moves with what is typed.
    if (live) {
      const { operatingMargin, operatingMarginPct, idleCost } = model
      return {
        ...row,
        ...{ contribution: model.contribution, change: null, operatingMargin, operatingMarginPct, idleCost },
      }
    }
    // A blank contribution gets no chip here, unlike in the key figures, where it shows a dash.
    const change = contribution === null ? null : changeChip(sub(contribution, model.contribution), formatUsd)
    return { ...row, contribution, change, operatingMargin: null, operatingMarginPct: null, idleCost: null }
  })
}

/** What the person changed stays; the rest is the sheet's. */
export function reseedAssumptions(
  current: PodEconomicsAssumptions,
  sheet: PodEconomicsAssumptions,
  edited: ReadonlySet<AssumptionKey>,
): PodEconomicsAssumptions {
  const valueOf = (key: AssumptionKey) => (edited.has(key) ? current : sheet)[key]
  return {
    agentRate: valueOf('agentRate'),
    softwarePerMonth: valueOf('softwarePerMonth'),
    targetMarginPct: valueOf('targetMarginPct'),
  }
}

export function editedAssumptionKeys(
  current: PodEconomicsAssumptions,
  sheet: PodEconomicsAssumptions,
): ReadonlySet<AssumptionKey> {
  // Compares values, so an assumption typed back to what the sheet says no longer counts as
  // edited, and a reseed with this set lets it follow the sheet again.
  return new Set(ASSUMPTION_KEYS.filter((key) => current[key] !== sheet[key]))
}
