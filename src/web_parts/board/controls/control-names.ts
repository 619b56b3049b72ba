/*
 * Gives a declared control the label that its picker and the history show. Filters are named after
 * their dimension, other controls after their kind. Both tables are full records, so a new kind or
 * dimension doesn't compile until it has a name.
 */
import type { Ga4FilterDimension } from '../contract/control-values'
import type { DeclaredControl } from '../contract/declared-controls'

const DIMENSION_NAMES: Readonly<Record<Ga4FilterDimension, string>> = {
  sessionDefaultChannelGroup: 'Channel',
  deviceCategory: 'Device',
  country: 'Country',
}

const KIND_NAMES: Readonly<Record<Exclude<DeclaredControl['kind'], 'filter'>, string>> = {
  dateRange: 'Dates',
  weekRange: 'Weeks',
  compare: 'Compared with',
  store: 'Store',
  client: 'Client',
  view: 'View',
  source: 'Source',
  attributionModel: 'Attribution model',
  account: 'Account',
}

/** What people call a control. Its declaration has no name. */
export function controlName(declared: DeclaredControl): string {
  if (declared.kind === 'filter') return DIMENSION_NAMES[declared.dimension]
  const name = KIND_NAMES[declared.kind]
  // `America/New_York` becomes "Dates (New York time)".
  const zone = declared.kind === 'dateRange' && declared.timeZone?.split('/').at(-1)?.replaceAll('_', ' ')
  return zone ? `${name} (${zone} time)` : name
}
