import type {
  PodEconomicsAssumptions,
  PodEconomicsBrand,
  PodEconomicsModel,
} from '../../cockpits/pod-economics/pod-economics-view'
import { type Amount, div, mul, sub } from '../model/arithmetic'

/** In dollars a month. The groups' titles name it. */
const BIG_RETAINER = 5000
/** In percent of the revenue. Less hardly pays for the company itself. */
const THIN_CONTRIBUTION_PCT = 30

export type ContributionTone = 'red' | 'amber' | 'green'

export function contributionTone(contributionPct: number): ContributionTone {
  if (contributionPct < 0) return 'red'
  return contributionPct < THIN_CONTRIBUTION_PCT ? 'amber' : 'green'
}

/** A brand, with its agent costs at the rate that is tried out. */
export type ClientEconomicsRow = Omit<PodEconomicsBrand, 'deliverables'> & {
  readonly deliverables: string | null
  readonly contribution: number | null
  readonly contributionPct: number | null
  readonly tone: ContributionTone | null
}

/** The sheet's agent costs at another rate. They stay as they are without one, and when they name none themselves. */
export function agentCostAt(agentRate: Amount, sheetAgentCost: Amount, sheetAgentRate: number): Amount {
  const isAtOtherRate = agentRate !== null && sheetAgentRate > 0
  return isAtOtherRate ? div(mul(sheetAgentCost, agentRate), sheetAgentRate) : sheetAgentCost
}

function brandRow(brand: PodEconomicsBrand, sheetAgentRate: number, agentRate: Amount): ClientEconomicsRow {
  const { revenue, talentCost, deliverables } = brand
  const agentCost = agentCostAt(agentRate, brand.agentCost, sheetAgentRate)
  const contribution = sub(sub(revenue, talentCost), agentCost)
  const contributionPct = contribution === null ? null : revenue && revenue > 0 ? (contribution / revenue) * 100 : 0
  return {
    ...brand,
    ...{ agentCost, contribution, contributionPct },
    deliverables: deliverables.length > 0 ? deliverables.join(' · ') : null,
    tone: contribution === null || contributionPct === null ? null : toneOf(contribution, contributionPct),
  }
}

/** A brand that pays nothing has a share of 0, and costs all the same. */
function toneOf(contribution: number, contributionPct: number): ContributionTone {
  return contribution < 0 ? 'red' : contributionTone(contributionPct)
}

export type ClientEconomicsGroup = {
  readonly key: 'big' | 'small' | 'blank'
  readonly label: string
  readonly revenue: number
  readonly rows: readonly ClientEconomicsRow[]
}

export type ClientEconomicsFigures = {
  readonly groups: readonly ClientEconomicsGroup[]
  /** The model's totals, which hold more than the listed brands. */
  readonly footer: Pick<
    PodEconomicsModel,
    'revenue' | 'talentCost' | 'agentCost' | 'contribution' | 'contributionPct'
  > & { readonly label: string; readonly annual: string | null }
}

type ClientEconomicsRequest = {
  readonly brands: readonly PodEconomicsBrand[]
  readonly sheetAgentRate: number
  readonly assumptions: PodEconomicsAssumptions
  readonly model: PodEconomicsModel
}

export function clientEconomics(request: ClientEconomicsRequest): ClientEconomicsFigures {
  const { brands, sheetAgentRate, assumptions, model } = request
  const rows = brands.map((brand) => brandRow(brand, sheetAgentRate, assumptions.agentRate))
  const blank = rows.filter(({ revenue }) => revenue === null)
  const paying = rows.filter(({ revenue }) => revenue !== null)
  const isBig = ({ revenue }: ClientEconomicsRow) => (revenue ?? 0) >= BIG_RETAINER
  const { revenue, talentCost, agentCost, contribution, contributionPct } = model
  return {
    groups: [
      groupOf('big', '$5K+ retainers', paying.filter(isBig)),
      groupOf(
        'small',
        'Under $5K',
        paying.filter((row) => !isBig(row)),
      ),
      ...(blank.length > 0 ? [groupOf('blank', 'Retainer blank in the sheet', blank)] : []),
    ],
    footer: {
      label: `${brands.length} active brands`,
      annual: revenue === null ? null : `Annual ${annualLabel(revenue)}`,
      ...{ revenue, talentCost, agentCost, contribution, contributionPct },
    },
  }
}

function groupOf(
  key: ClientEconomicsGroup['key'],
  title: string,
  rows: readonly ClientEconomicsRow[],
): ClientEconomicsGroup {
  const revenue = rows.reduce((total, row) => total + (row.revenue ?? 0), 0)
  return { key, label: `${title} · ${rows.length}`, revenue, rows }
}

/** A year at a month's revenue: "$1.23M". */
export function annualLabel(monthlyRevenue: number): string {
  return `$${((monthlyRevenue * 12) / 1_000_000).toFixed(2)}M`
}
