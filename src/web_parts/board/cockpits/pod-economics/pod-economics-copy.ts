/*
 * Holds the fixed texts, column headers and small text builders of the cockpit, apart from the
 * logic that chooses between them. Most are plain constants; the functions put a limit, a count, a
 * source or a rate into a sentence. Some of the words are matched by code as well as read:
 * `clientEconomicsHeaders` drops a column by comparing its text, and the model puts `MINUS_SIGN`
 * before a change that goes down.
 */
import { counted } from '../../../../bridge/counted'
import type { ComboKey } from './pod-economics-view'

// The words of the cockpit. What speaks of the linked sheet is in `POD_ECONOMICS_SHEET_COPY`.

export const POD_ECONOMICS_TITLE = 'Pod economics'

/** The one that amounts have here too. */
export const MINUS_SIGN = '-'

export const POD_ECONOMICS_ENTITIES = [
  { value: 'agency', label: 'Agency' },
  { value: 'group', label: 'Whole group' },
] as const
export const POD_ECONOMICS_ENTITY_COPY = {
  group: 'Company',
  comingLater: 'The figures of the whole group come later.',
}

export const POD_ECONOMICS_FIXTURE_COPY = {
  title: 'Sample figures',
  body: 'These show what the cockpit looks like. Your own figures stand here once your Pod Economics sheet is linked.',
}

export const POD_ECONOMICS_BOARD_NOTES = {
  unreadable: 'These figures can’t be read. Open the dashboard in Vemra on the web to see them.',
  notAvailable: 'Pod economics isn’t available for this workspace.',
}

export const POD_ECONOMICS_SECTION_TITLES = { kpis: 'Key figures', waterfall: 'From revenue to operating margin' }

/**
 * The legends and `scenarioHeaders` are positional, with no key beside each word, so their order
 * carries the meaning. Both legends have five steps, from nothing upwards.
 */
export const POD_ECONOMICS_SECTIONS_COPY = {
  assumptions: 'Assumptions',
  sources: 'Where these come from',
  sourcesText:
    'They begin with what the sheet says. What you type here changes the figures on this page alone: it isn’t saved, and nobody else sees it.',
  reset: 'Reset to the sheet',
  notAnAmount: 'Type an amount of 0 or more.',
  targetTooHigh: (limitPct: number) => `Type a target of ${limitPct}% at most.`,
  targetNotKnown: 'The sheet lacks a figure that the required revenue follows from.',
  // The revenue target panel passes `MAX_TARGET_PCT` and shows this in place of the required
  // revenue once the target is above it. A target of exactly 95 still gets its figures.
  noRevenueForTarget: (limitPct: number) => `There is a required revenue only for targets of up to ${limitPct}%.`,

  modeSwitch: 'Figures',
  today: 'Today',
  planned: 'Planned',
  notInSnapshot: 'Not in this plan',

  revenueTarget: 'Revenue target',
  targetLabel: 'Target operating margin',
  todayLabel: 'Operating margin today',
  pricingFloors: 'Pricing floors',
  revenueAtRisk: 'Revenue at risk',

  scenarios: 'Scenarios',
  scenarioHeaders: ['Scenario', 'Contribution', 'Operating margin', 'Idle cost'],
  live: 'Live',
  saveScenario: 'Save scenario',
  saveComingLater: 'Scenarios can’t be saved yet.',

  brandByPerson: 'Who works for whom',
  viewSwitch: 'Show',
  concepts: 'Concepts',
  money: 'Cost',
  touchesRow: 'Concepts a week',
  talentRow: 'Talent a month',
  conceptLegend: ['None', 'Under 2', 'From 2', 'From 4', 'From 8'],
  moneyLegend: ['None', 'Lowest', 'Lower', 'Higher', 'Highest'],
  conceptLegendNote: 'Concepts a week by each person for each brand.',
  moneyLegendNote: 'What a person costs a brand, beside the highest cost on this map.',

  unitEconomics: 'Unit economics',
  noCombo: 'Not made this way',
}

/**
 * An empty cell can have different reasons, and each has its own text: the sheet left it blank, or
 * the person is paid by the concept and so has no capacity or utilization to state.
 */
export const POD_ECONOMICS_TABLE_COPY = {
  clientEconomics: 'Client economics',
  netTerms: 'Net terms',
  hideGone: (count: number) => `Hide ${counted(count, 'former client')}`,
  goneGroup: (count: number) => `No longer clients · ${count}`,
  notLive: 'No cost: no longer live',
  legendNegative: 'Loses money',
  legendWarning: 'Thin contribution',

  talentRoster: 'Talent roster',
  salaryBlank: 'The salary is blank in the sheet.',
  blank: 'Blank in the sheet.',
  perConceptNoCapacity: 'Paid by the concept, so without a capacity.',
  perConceptNoUtilisation: 'Paid by the concept, so without a utilization.',
  touches: 'a week, each concept once per person',
  underLegend: 'Under',
  underLegendText: 'has time for more work',
  overLegend: 'Over',
  overLegendText: 'works more than the capacity',

  spareCapacity: 'Spare capacity',
  suggestionLater: 'Suggestions come later.',
}

/**
 * Named once because the header list and the filter below must hold the very same text for the
 * column to be found.
 */
const NET_TERMS_HEADER = 'Net terms'
const CLIENT_ECONOMICS_HEADERS = [
  'Brand',
  'Revenue / mo',
  'Variable',
  NET_TERMS_HEADER,
  'Strategist',
  'Deliverables',
  'Brand-direct talent',
  'Agent costs',
  'Contribution',
  'Contribution %',
  'Churn risk',
] as const

/** The net terms are shown on demand. */
export function clientEconomicsHeaders(showTerms: boolean): readonly string[] {
  // With `showTerms` false, ten of the eleven headers remain, in the same order. The cells of a
  // row have to be left out on the same condition, or they would stand under the wrong headers.
  return CLIENT_ECONOMICS_HEADERS.filter((header) => showTerms || header !== NET_TERMS_HEADER)
}

export const TALENT_ROSTER_HEADERS = [
  'Person',
  'Role',
  'Pay basis',
  'Monthly cost',
  'Brands',
  'Concepts / wk',
  'Capacity / wk',
  'Utilization',
  'Absorbed',
  'Idle',
] as const

export const SPARE_CAPACITY_HEADERS = ['Person', 'Free / wk', 'Idle / mo', 'Suggestion'] as const

/**
 * The panel names its numeric column by the text 'Revenue / mo', so a rewording here has to be
 * made in its `NUMERIC_HEADERS` too.
 */
export const REVENUE_AT_RISK_HEADERS = ['Brand', 'Status', 'Revenue / mo'] as const

/** How a deliverable is made: by people, by people with agents, or by agents. */
export const COMBOS: readonly { readonly key: ComboKey; readonly label: string }[] = [
  { key: 'talent', label: 'Talent' },
  { key: 'assisted', label: 'Talent with agents' },
  { key: 'agent', label: 'Agents' },
]

/** What shows where in the sheet a figure stands. */
export const podEconomicsSourceLabel = (source: string) => `From the sheet: ${source}`

export function agentRateNote(sheetAgentRate: number, isFromSheet: boolean): string {
  const whose = isFromSheet ? 'The sheet’s' : 'The sample’s'
  // A rate of 0 or less counts as no rate named, since costs can't be scaled from it. A rate of 2
  // gives the first sentence, with the 2 in it.
  return sheetAgentRate > 0
    ? `${whose} agent costs were worked out at ${sheetAgentRate}. They follow this rate.`
    : `${whose} agent costs name no rate, so they stay as they are.`
}
