/*
 * Holds the fixed wording of the field picker and words a field's other uses in two ways: a short
 * count to show and a full list to read out.
 */
import { counted } from '../../../../bridge/counted'
import { listNames } from '../../resolver/reasons'

export const DRAWER_COPY = {
  rebindSearchLabel: 'Search fields',
  rebindSearchPlaceholder: 'Search fields…',
  rebindTitle: 'Bind to a different field',
  manualPickGroupHeading: 'Manually',
  handleItPick: "I'll handle it",
  spotSuggestionsGroupHeading: 'Suggested for this spot',
  brandTokenGroupHeading: 'Report & client details',
  humanSlotGroupHeading: 'Written by a person each report',
  lockedBadge: 'Not connected yet',
  sourcelessBadge: 'No connector yet',
}

export const NO_MATCH = 'No fields match your search.'

/** Beside a field that other finds are bound to. */
export function claimedByCountLabel(finds: readonly string[]): string {
  return `Fills ${counted(finds.length, 'other text', 'other texts')}`
}

/**
 * Each find is quoted before the names are joined, so the single find 20,861 gives: already fills
 * "20,861".
 */
export function claimedByLabel(finds: readonly string[]): string {
  return `already fills ${listNames(finds.map((find) => `"${find}"`))}`
}
