/*
 * Builds a complete pod economics view with fixed figures, in new objects on each call, so a test
 * can change one result without touching the next. The amounts agree with each other: the brands'
 * revenue of 12,000 and 8,000 makes the 20,000 total, and that less 8,000 talent and 1,000 agent
 * cost is today's contribution of 11,000, or 55%. Two people share a name, and one brand has null
 * revenue, to stand for rows that can't be told apart by name and for blank figures.
 */
import type { PodEconomicsPerson, PodEconomicsView } from './pod-economics-view'

/** For tests. */
export function samplePodEconomics(): PodEconomicsView {
  // Spread into the three brands, which therefore share one deliverables array.
  const brand = { variable: null, netTerms: null, strategist: null, deliverables: ['4 ads'], churnRisk: 2 }
  return {
    workspaceName: 'Tidewell',
    dataSource: 'sheet',
    sheetAgentRate: 10,
    totals: {
      ...{ revenue: 20_000, talentCost: 8_000, agentCost: 1_000, idleCost: 500 },
      ...{ activeCustomers: 3, bigRetainers: 2 },
    },
    assumptions: { agentRate: 10, softwarePerMonth: 1_500, targetMarginPct: 40 },
    sheetTotals: { podEconomics: 20_000, clientReport: 20_000, plAugust: null },
    snapshots: [
      {
        ...{ id: 'now', name: 'Today', caption: 'As it is', live: true },
        ...{ revenue: 20_000, contribution: 11_000, contributionPct: 55 },
      },
      {
        ...{ id: 'planned', name: 'More retainers', caption: 'Two new brands', live: false },
        ...{ revenue: 28_000, contribution: 15_000, contributionPct: 53.6 },
      },
    ],
    people: [samplePerson('Ada'), samplePerson('Ada')],
    brands: [
      { ...brand, name: 'Harbour Hall', revenue: 12_000, talentCost: 5_000, agentCost: 600 },
      { ...brand, name: 'Sundial Hotels', revenue: 8_000, talentCost: 3_000, agentCost: 400 },
      { ...brand, name: 'Museum of Tides', revenue: null, talentCost: 0, agentCost: 0 },
    ],
    goneBrands: [
      { name: 'Old Mill', status: 'Left', revenue: null, variable: null, netTerms: 'Net 30', churnRisk: null },
    ],
    ...{ revenueAtRisk: [], pricingFloors: ['$5K'], unitEconomics: [], notFromSheet: [] },
  }
}

/**
 * The figures follow from each other: 6 of 8 concepts is 75%, so 3,000 of the 4,000 is absorbed
 * and 1,000 idle.
 */
export function samplePerson(name: string): PodEconomicsPerson {
  return {
    ...{ name, role: 'Strategist', payBasis: 'Retainer', monthlyCost: 4_000, brands: 2 },
    ...{ conceptsPerWeek: 6, capacityPerWeek: 8, utilisationPct: 75, absorbed: 3_000, idlePerMonth: 1_000 },
    ...{ missing: null, note: null, conceptsByBrand: [4, 2, null], costByBrand: [2_000, 1_000, null] },
  }
}
