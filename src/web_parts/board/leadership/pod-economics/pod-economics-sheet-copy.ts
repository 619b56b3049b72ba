import { counted } from '../../../../bridge/counted'

/** A blank cell of the sheet. A zero is written as one. */
export const BLANK_CELL = '—'

/** What the pod economics cockpit says of its linked sheet. */
export const POD_ECONOMICS_SHEET_COPY = {
  cannotRead: 'The linked sheet can’t be read.',
  plTotal: 'The sheet’s P+L tab has no total for August.',
  strategist: 'The Pod Economics tab names no strategists.',
  clientEconomics: 'The Pod Economics tab names no strategists, so that column is blank.',
  pricingFloors: 'The sheet has no pricing floors.',
  revenueAtRisk: 'The sheet doesn’t list former brands, so only active ones are shown.',
  unitEconomics: 'The sheet has no unit economics.',
  scenarios: 'The sheet has no planned scenarios.',
  hideNotInTab: (brands: number) => `Hide ${counted(brands, 'brand')} not in the tab`,
  notInTabGroup: (brands: number) => `Not in the tab · ${brands}`,
}
