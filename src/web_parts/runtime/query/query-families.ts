import type { QueryKey } from '@tanstack/react-query'

const SECOND = 1_000
const MINUTE = 60 * SECOND

export type FamilyRule = {
  /** What follows the workspace in the key. A token that begins with ":" matches any text or null. */
  readonly shape: readonly string[]
  /** How long an answer is used without reading again, in milliseconds. */
  readonly freshFor: number
  /** How long an answer that nothing shows stays in the cache, in milliseconds. */
  readonly keepFor: number
  /** Whether a stale answer is read again when the person returns to the window. */
  readonly tabReturn: 'never' | 'when-stale'
  /** Marks a kept screen: the screen writes the data itself, and it is never fetched. */
  readonly keeps?: true
}

/** A new kind of data gets its key in `queryKeys` and its family here. The first matching shape wins. */
const QUERY_FAMILIES: Readonly<Record<string, FamilyRule>> = {
  document: { shape: ['documents', ':id'], freshFor: 30 * SECOND, keepFor: 5 * MINUTE, tabReturn: 'never' },
  documentFile: {
    shape: ['document-files', ':id', ':version'],
    freshFor: Number.POSITIVE_INFINITY, // A version never changes.
    keepFor: 5 * MINUTE,
    tabReturn: 'never',
  },
  pageSearch: {
    shape: ['page-links', 'search', ':currentPage', ':query'],
    freshFor: 10 * SECOND,
    keepFor: MINUTE,
    tabReturn: 'never',
  },
  pageNames: {
    shape: ['page-links', 'names', ':batch'],
    freshFor: 30 * SECOND,
    keepFor: 5 * MINUTE,
    tabReturn: 'when-stale',
  },
  roster: { shape: ['team', 'roster'], freshFor: 5 * MINUTE, keepFor: 30 * MINUTE, tabReturn: 'when-stale' },
  briefRevisions: {
    shape: ['briefs', 'revisions', ':kind', ':placeId'],
    freshFor: 30 * SECOND,
    keepFor: 5 * MINUTE,
    tabReturn: 'never',
  },
  briefRevision: {
    shape: ['briefs', 'revision', ':kind', ':placeId', ':revisionId'],
    freshFor: Number.POSITIVE_INFINITY,
    keepFor: 5 * MINUTE,
    tabReturn: 'never',
  },
  formLocations: { shape: ['forms', 'locations'], freshFor: 30 * SECOND, keepFor: 5 * MINUTE, tabReturn: 'when-stale' },
  // A failed read would take the place of the answer on screen, and nothing would try again.
  cockpitRolePerformance: {
    shape: ['cockpit', 'role-performance', ':facing'],
    freshFor: 5 * MINUTE,
    keepFor: 30 * MINUTE,
    tabReturn: 'never',
  },
  cockpitPeopleReview: {
    shape: ['cockpit', 'people-review', ':facing', ':month'],
    freshFor: 5 * MINUTE,
    keepFor: 30 * MINUTE,
    tabReturn: 'never',
  },
  boardBound: {
    shape: ['dashboard', 'bound', ':dashboardId', ':specBody', ':controls', ':part'],
    freshFor: 5 * MINUTE,
    keepFor: 30 * MINUTE,
    tabReturn: 'when-stale',
  },
  runSteps: { shape: ['runs', 'steps', ':runId'], freshFor: 30 * SECOND, keepFor: 5 * MINUTE, tabReturn: 'never' },
}

/** The rule by which the key is read. Throws for a key that can't be read. */
export function familyRuleFor(queryKey: QueryKey, hookName: string): FamilyRule {
  const rule = Object.values(QUERY_FAMILIES).find(({ shape }) => hasShape(queryKey, shape))
  if (!rule) {
    throw new Error(
      `${hookName}: this key matches no family in src/lib/query/families — a prefix key names many entries and cannot be read; a new kind of data gets its family first (VEM-8824)`,
    )
  }
  if (rule.keeps) {
    throw new Error(
      `${hookName}: a kept screen is written by its own screen and read with readKeptScreen; it is never fetched (VEM-8691)`,
    )
  }
  return rule
}

function hasShape([prefix, workspaceId, ...parts]: QueryKey, shape: readonly string[]): boolean {
  if (prefix !== 'ws' || typeof workspaceId !== 'string' || parts.length !== shape.length) return false
  return parts.every((part, at) =>
    shape[at]?.startsWith(':') ? typeof part === 'string' || part === null : part === shape[at],
  )
}
