import { z } from 'zod'
import { readableList } from '../../../../bridge/readable-list'
import type { Amount } from '../../leadership/model/arithmetic'
import { servedNumber, servedText } from '../shared/served-values'

// An agency's month as its linked sheet has it. Money is in dollars a month, percentages go from 0 to 100, and null is
// a blank cell, which is never a zero.

/** "fixture": sample figures, until a sheet is linked. */
export const DATA_SOURCES = ['sheet', 'fixture'] as const

/** What the unit economics table compares, in its order: each is a field of its rows. */
export const COMBO_KEYS = ['talent', 'assisted', 'agent'] as const
export type ComboKey = (typeof COMBO_KEYS)[number]

const totalsSchema = z.object({
  revenue: servedNumber,
  talentCost: servedNumber,
  /** At the sheet's own agent rate. */
  agentCost: servedNumber,
  idleCost: servedNumber,
  activeCustomers: servedNumber,
  /** The active customers who pay $5K and more. */
  bigRetainers: servedNumber,
})

const assumptionsSchema = z.object({
  agentRate: servedNumber,
  softwarePerMonth: servedNumber,
  targetMarginPct: servedNumber,
})

const snapshotSchema = z.object({
  id: z.string(),
  name: z.string(),
  caption: z.string().catch(''),
  /** It stands for today. */
  live: z.boolean().catch(false),
  revenue: servedNumber,
  contribution: servedNumber,
  contributionPct: servedNumber,
})

const brandSchema = z.object({
  name: z.string(),
  revenue: servedNumber,
  variable: servedText,
  netTerms: servedText,
  strategist: servedText,
  deliverables: readableList(z.string()).catch([]),
  talentCost: servedNumber,
  /** At the sheet's own agent rate. */
  agentCost: servedNumber,
  /** Out of 5. */
  churnRisk: servedNumber,
})

const goneBrandSchema = z.object({
  name: z.string(),
  status: z.string(),
  revenue: servedNumber,
  variable: servedText,
  netTerms: servedText,
  churnRisk: servedNumber,
})

const personSchema = z.object({
  name: z.string(),
  role: servedText,
  payBasis: servedText,
  monthlyCost: servedNumber,
  /** On how many brands the person works. */
  brands: servedNumber,
  conceptsPerWeek: servedNumber,
  capacityPerWeek: servedNumber,
  utilisationPct: servedNumber,
  absorbed: servedNumber,
  idlePerMonth: servedNumber,
  /** Which of the person's inputs are blank in the sheet. Whatever other word says it, some are. */
  missing: z
    .enum(['some', 'all'])
    .nullish()
    .catch('some')
    .transform((missing) => missing ?? null),
  note: servedText,
  /** Concepts a week on each brand, in the order of the brands. */
  conceptsByBrand: z.array(servedNumber).catch([]),
  /** What the person costs each brand. */
  costByBrand: z.array(servedNumber).catch([]),
})

const revenueAtRiskSchema = z.object({
  brand: z.string(),
  status: z.string(),
  detail: servedText.optional(),
  revenue: servedNumber,
  source: servedText,
  churnRisk: servedNumber,
  outsideActive: z.boolean().catch(false),
})

/** "none": the deliverable isn't made this way. */
const unitEconomicsCellSchema = z
  .union([z.object({ cost: z.number(), profit: z.number(), profitPct: z.number() }), z.literal('none')])
  .nullable()
  .catch(null)

const unitEconomicsRowSchema = z.object({
  deliverable: z.string(),
  note: z.string().catch(''),
  price: servedNumber,
  talent: unitEconomicsCellSchema,
  assisted: unitEconomicsCellSchema,
  agent: unitEconomicsCellSchema,
})

const sentViewSchema = z.object({
  workspaceName: z.string(),
  dataSource: z.enum(DATA_SOURCES),
  /** The agent costs of totals and brands were worked out at this rate. */
  sheetAgentRate: z.number(),
  totals: totalsSchema,
  /** As the sheet states them. */
  assumptions: assumptionsSchema,
  /** What three tabs of the sheet say the revenue is. */
  sheetTotals: z.object({ podEconomics: servedNumber, clientReport: servedNumber, plAugust: servedNumber }),
  snapshots: readableList(snapshotSchema),
  people: readableList(personSchema),
  brands: z.array(brandSchema.nullable().catch(null)),
  goneBrands: readableList(goneBrandSchema),
  revenueAtRisk: readableList(revenueAtRiskSchema),
  pricingFloors: readableList(z.string()),
  unitEconomics: readableList(unitEconomicsRowSchema),
  /** The sections that the sheet doesn't supply. */
  notFromSheet: readableList(z.string()),
})

/** What people do stands in the order of the brands, so that for a brand which can't be read goes with it. */
export const podEconomicsViewSchema = sentViewSchema.transform(({ brands, people, ...view }) => {
  const ofReadBrands = <Value>(values: readonly Value[]) => values.filter((_, place) => brands[place] !== null)
  return {
    ...view,
    brands: brands.filter((brand) => brand !== null),
    people: people.map(({ conceptsByBrand, costByBrand, ...person }) => {
      return { ...person, conceptsByBrand: ofReadBrands(conceptsByBrand), costByBrand: ofReadBrands(costByBrand) }
    }),
  }
})

export type PodEconomicsView = z.infer<typeof podEconomicsViewSchema>
export type PodEconomicsTotals = z.infer<typeof totalsSchema>
export type PodEconomicsAssumptions = Readonly<z.infer<typeof assumptionsSchema>>
export type PodEconomicsSnapshot = z.infer<typeof snapshotSchema>
export type PodEconomicsBrand = z.infer<typeof brandSchema>
export type PodEconomicsGoneBrand = z.infer<typeof goneBrandSchema>
export type PodEconomicsPerson = z.infer<typeof personSchema>
export type RevenueAtRiskRow = z.infer<typeof revenueAtRiskSchema>
export type UnitEconomicsCell = z.infer<typeof unitEconomicsCellSchema>
export type UnitEconomicsRow = z.infer<typeof unitEconomicsRowSchema>

/** The month's figures at the assumptions that are being tried. What follows from a blank is blank too. */
export type PodEconomicsModel = {
  readonly revenue: Amount
  readonly talentCost: Amount
  readonly agentCost: Amount
  readonly contribution: Amount
  readonly contributionPct: Amount
  readonly idleCost: Amount
  readonly software: Amount
  readonly operatingMargin: Amount
  readonly operatingMarginPct: Amount
  readonly targetMarginPct: Amount
}
