import {
  type AgencyModelInput,
  type LeadershipSheetRow,
  PRODUCTION_PANELS,
  type ProductionRow,
  personKey,
  ROSTER_ROLES,
  type RosterMember,
} from '../model/agency-input'

/** The keys under which the changes of a row are stored. */

export const KEY_MAX = 200
export const ADDED_KEY_PREFIX = 'added-'
export const ZELNOR_ADDED_KEY_PREFIX = 'zelnor-added-'

const ZELNOR_ROSTER_KEY_PREFIX = 'zelnor:'
const ADDED_KEY = /^(zelnor-)?added-[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i

/** A row that was added on the board. */
export function isAddedOverrideKey(key: string): boolean {
  return ADDED_KEY.test(key)
}

/** A sheet that gives no role that the board knows, as the Zelnor Budget, tells people apart by their name alone. */
export function rosterOverrideKey({ role, person }: Pick<RosterMember, 'role' | 'person'>): string {
  return role ? `${role}:${personKey(person)}` : ZELNOR_ROSTER_KEY_PREFIX + personKey(person)
}

export function productionOverrideKey({ panel, person }: Pick<ProductionRow, 'panel' | 'person'>): string {
  return `${panel}:${personKey(person)}`
}

export function leadershipOverrideKey({ person }: Pick<LeadershipSheetRow, 'person'>): string {
  return personKey(person)
}

export function isRosterOverrideKey(key: string): boolean {
  return isPrefixedPersonKey(key, ROSTER_ROLES)
}

export function isZelnorRosterOverrideKey(key: string): boolean {
  return key.startsWith(ZELNOR_ROSTER_KEY_PREFIX) && isPersonKey(key.slice(ZELNOR_ROSTER_KEY_PREFIX.length))
}

export function isProductionOverrideKey(key: string): boolean {
  return isPrefixedPersonKey(key, PRODUCTION_PANELS)
}

export function isPersonKey(key: string): boolean {
  return key !== '' && key.length <= KEY_MAX && key === personKey(key)
}

function isPrefixedPersonKey(key: string, prefixes: readonly string[]): boolean {
  const colon = key.indexOf(':')
  return prefixes.includes(key.slice(0, Math.max(0, colon))) && isPersonKey(key.slice(colon + 1))
}

/** By row of the board, in order. */
export type BoardRowKeys = {
  readonly roster: readonly string[]
  readonly production: readonly string[]
  readonly leadership: readonly string[]
}

export function sheetRowKeys(input: Pick<AgencyModelInput, 'roster' | 'production' | 'leadership'>): BoardRowKeys {
  return {
    roster: input.roster.map(rosterOverrideKey),
    production: input.production.map(productionOverrideKey),
    leadership: input.leadership.map(leadershipOverrideKey),
  }
}
