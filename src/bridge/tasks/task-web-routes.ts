/*
 * Turns a method and a web address into a request for the product API, or into null. The table of
 * routes is built once, when the module loads: `route` compiles the web path into a pattern
 * through `at` and keeps a function that writes the desktop path. `taskWebTargetOf` looks for the
 * entry that fits method and path, has `queryOf` check the parameters, and fills the captured ids
 * into the desktop path. The path constants have to stand above the table, since building it reads
 * them.
 */
import { isUuid } from '../is-uuid'

/** A request of the embedded task pages, which take themselves for pages of the web app. */
export type TaskPageRequest = {
  readonly method: TaskWebMethod
  /** "/api/…", with the query. */
  readonly path: string
  /** JSON text. */
  readonly body: string | null
}

/** One key alone: the most specific that the place has. */
export type AutomationPlace = { readonly spaceId: string } | { readonly folderId: string } | { readonly listId: string }

/**
 * The query stays apart from `path`, so whoever sends the request has to add it. Its values are
 * already decoded.
 */
export type TaskWebTarget = {
  readonly route: TaskWebRouteName
  readonly method: TaskWebMethod
  /** On the product API. */
  readonly path: string
  readonly query: Readonly<Record<string, string>>
}

export const TASK_WEB_METHODS = ['GET', 'POST', 'PUT', 'PATCH', 'DELETE'] as const
type TaskWebMethod = (typeof TASK_WEB_METHODS)[number]

/**
 * Derived from the keys of `QUERY_KEYS`, so a route can only name a kind that has a list of keys
 * there.
 */
type QueryKind = keyof typeof QUERY_KEYS
/**
 * A union of the literal names, which survive because `route` takes its name and method as `const`
 * type parameters.
 */
export type TaskWebRouteName = (typeof TASK_WEB_ROUTES)[number]['name']
/** The routes that can send a body. */
export type TaskWebWriteName = Extract<
  (typeof TASK_WEB_ROUTES)[number],
  { readonly method: 'POST' | 'PUT' | 'PATCH' }
>['name']

/**
 * Counts the whole address, query included.
 */
const ADDRESS_MAX = 2048
const WEB_BASE = '/api'
const DESKTOP_BASE = '/api/desktop/tasks'
const AUTOMATIONS = '/task-automations'
const SPACE_CARDS = '/spaces/{id}/overview/cards'
const FOLDER_CARDS = '/folders/{id}/overview/cards'

/**
 * A tuple of literals, used both to build the key lists below and to find the places in a query.
 */
const LOCATION_KEYS = ['spaceId', 'folderId', 'listId'] as const
const RUN_KEYS = ['outcome', 'limit', 'cursor']
const QUERY_KEYS = {
  /** One place, under one key. */
  location: LOCATION_KEYS,
  'location-runs': [...LOCATION_KEYS, ...RUN_KEYS],
  runs: RUN_KEYS,
  /** A place under its space. */
  place: LOCATION_KEYS,
  'view-scope': [...LOCATION_KEYS, 'weekStart'],
}
const OUTCOMES = ['Succeeded', 'Skipped', 'Failed']
/**
 * 1 to 100 without a leading zero: "7" and "100" pass, "0", "07" and "101" don't.
 */
const LIMIT = /^(?:[1-9]\d?|100)$/
/**
 * 1 to 200 letters, digits, underscores or hyphens.
 */
const CURSOR = /^[\w-]{1,200}$/
/**
 * Looks at the shape alone: four, two and two digits.
 */
const DAY = /^\d{4}-\d{2}-\d{2}$/

/** All that the task pages can ask for. What isn't here never leaves the app. */
export const TASK_WEB_ROUTES = [
  route('forms-list', 'GET', '/forms'),
  route('form-create', 'POST', '/forms'),

  route('automations-list', 'GET', AUTOMATIONS, { query: 'location' }),
  route('automation-create', 'POST', AUTOMATIONS),
  route('automation-context', 'GET', `${AUTOMATIONS}/context`),
  route('automation-catalog', 'GET', `${AUTOMATIONS}/catalog`),
  route('automation-date-fields', 'GET', `${AUTOMATIONS}/date-fields`, { query: 'location' }),
  route('automation-tags-field', 'GET', `${AUTOMATIONS}/tags-field`, { query: 'location' }),
  route('automation-tags-field-create', 'POST', `${AUTOMATIONS}/tags-field`),
  route('automation-location-runs', 'GET', `${AUTOMATIONS}/runs`, { query: 'location-runs' }),
  route('automation-draft', 'POST', `${AUTOMATIONS}/draft`),
  route('automation-read', 'GET', `${AUTOMATIONS}/{id}`),
  route('automation-change', 'PATCH', `${AUTOMATIONS}/{id}`),
  route('automation-delete', 'DELETE', `${AUTOMATIONS}/{id}`),
  route('automation-duplicate', 'POST', `${AUTOMATIONS}/{id}/duplicate`),
  route('automation-runs', 'GET', `${AUTOMATIONS}/{id}/runs`, { query: 'runs' }),

  route('views-list', 'GET', '/spaces/{id}/views'),
  route('view-create', 'POST', '/spaces/{id}/views'),
  route('view-change', 'PATCH', '/saved-views/{id}'),
  route('view-delete', 'DELETE', '/saved-views/{id}'),
  route('view-duplicate', 'POST', '/saved-views/{id}/duplicate'),
  route('view-pin', 'POST', '/saved-views/{id}/pin'),

  route('workload-view', 'GET', '/views/workload', { query: 'view-scope' }),
  route('workload-capacity', 'PUT', '/spaces/{id}/workload/capacity'),

  route('overview-space', 'GET', '/spaces/{id}/overview'),
  route('overview-folder', 'GET', '/folders/{id}/overview'),
  route('overview-space-layout', 'POST', '/spaces/{id}/overview/layout'),
  route('overview-folder-layout', 'POST', '/folders/{id}/overview/layout'),
  route('space-card-create', 'POST', SPACE_CARDS),
  route('folder-card-create', 'POST', FOLDER_CARDS),
  route('space-card-change', 'PATCH', `${SPACE_CARDS}/{id}`),
  route('folder-card-change', 'PATCH', `${FOLDER_CARDS}/{id}`),
  route('space-card-delete', 'DELETE', `${SPACE_CARDS}/{id}`),
  route('folder-card-delete', 'DELETE', `${FOLDER_CARDS}/{id}`),
  route('space-card-reorder', 'POST', `${SPACE_CARDS}/{id}/reorder`),
  route('folder-card-reorder', 'POST', `${FOLDER_CARDS}/{id}/reorder`),

  route('list-create', 'POST', '/projects', { desktop: '/lists' }),
  route('list-task-create', 'POST', '/lists/{id}/tasks', { desktop: '/lists/{id}/tasks-wire' }),
  route('list-field-create', 'POST', '/lists/{id}/fields'),
  route('list-sibling-fields', 'GET', '/lists/{id}/sibling-fields'),
  route('table-view', 'GET', '/views/table', { query: 'place' }),
  route('task-reorder', 'POST', '/issues/{id}/reorder', { desktop: '/{id}/reorder' }),
  route('task-read', 'GET', '/issues/{id}', { desktop: '/{id}' }),
  route('task-change', 'PATCH', '/issues/{id}', { desktop: '/{id}' }),

  route('recurring-read', 'GET', '/recurring-tasks'),
  route('recurring-cadence', 'PATCH', '/inbox/recurring-tasks/{id}'),
  route('agent-status', 'POST', '/agents/{id}/status'),
]

/** Null for a request that the task pages don't make. Pages and main both ask here. */
export function taskWebTargetOf(method: string, address: string): TaskWebTarget | null {
  // The slash after the base matters: it refuses "/apix" as well as a full address with a scheme
  // and host.
  if (address.length > ADDRESS_MAX || !address.startsWith(`${WEB_BASE}/`)) return null
  // The first "?" ends the path. A later one belongs to the query.
  const queryAt = address.indexOf('?')
  const path = queryAt < 0 ? address : address.slice(0, queryAt)
  const queryText = queryAt < 0 ? '' : address.slice(queryAt + 1)
  // The order of the table doesn't decide between "/task-automations/context" and
  // "/task-automations/{id}", because an id has to look like a UUID and "context" doesn't.
  for (const known of TASK_WEB_ROUTES) {
    // The patterns carry no `g` flag, so `exec` keeps no position between calls and the shared
    // table can be asked again and again.
    const match = known.method === method ? known.path.exec(path) : null
    if (!match) continue
    const query = queryOf(known.query, new URLSearchParams(queryText))
    // Group 0 is the whole match. The rest are the ids from left to right, the order in which
    // `desktop` expects them.
    const ids = match.slice(1).map((id) => id.toLowerCase())
    // An empty query is an object and so passes. A null one makes the whole answer null, without
    // trying later routes.
    return query && { route: known.name, method: known.method, path: known.desktop(ids), query }
  }
  return null
}

/** Null for a query that a route of this kind doesn't take. */
function queryOf(kind: QueryKind | null, params: URLSearchParams): Readonly<Record<string, string>> | null {
  // For a repeated key this keeps only the last value, which is why the list of keys is compared
  // with its set below.
  const query = Object.fromEntries(params)
  const keys = [...params.keys()]
  // A route without a kind takes no keys at all, so "/forms?all=1" is refused.
  const allowed: readonly string[] = kind === null ? [] : QUERY_KEYS[kind]
  if (new Set(keys).size < keys.length || !keys.every((key) => allowed.includes(key))) return null

  const places = LOCATION_KEYS.filter((key) => params.has(key))
  // Passes when no place is given. Whether one is needed depends on the kind and is settled next.
  if (!places.every((key) => isUuid(query[key]))) return null
  if ((kind === 'location' || kind === 'location-runs') && places.length !== 1) return null
  if (kind === 'place' || kind === 'view-scope') {
    // The space is required, alone or with one of folder and list. All three together are refused,
    // as is a list without its space.
    if (!params.has('spaceId') || places.length === LOCATION_KEYS.length) return null
  }

  // Each default passes its own check below, so a key that is absent can't fail the query. The
  // defaults stay local: the result is `query`, with just the keys that were sent.
  const { weekStart = '2000-01-01', outcome = 'Failed', limit = '1', cursor = 'none' } = query
  const isReadable = DAY.test(weekStart) && OUTCOMES.includes(outcome) && LIMIT.test(limit) && CURSOR.test(cursor)
  return isReadable ? query : null
}

/**
 * Without `query`, a route refuses every parameter. Without `desktop`, both paths have the same
 * tail.
 */
type RouteOptions = { readonly query?: QueryKind; readonly desktop?: string }

/** Both paths are written with "{id}" for each id. The product API's is the same one, unless `desktop` names another. */
function route<const Name extends string, const Method extends TaskWebMethod>(
  name: Name,
  method: Method,
  tail: string,
  { query, desktop = tail }: RouteOptions = {},
) {
  // "/lists/{id}/tasks-wire" becomes "/lists/" and "/tasks-wire": always one part more than there
  // are ids.
  const parts = desktop.split('{id}')
  return {
    name,
    method,
    path: at(tail),
    query: query ?? null,
    // Each part after the first gets the id before it, so part 1 takes `ids[0]`. `desktop` must
    // not hold more "{id}" than `tail`, or "undefined" would end up in the path.
    desktop: (ids: readonly string[]) =>
      DESKTOP_BASE + parts.map((part, index) => (index === 0 ? part : `${ids[index - 1]}${part}`)).join(''),
  }
}

function at(tail: string): RegExp {
  // One capturing group for each id. The inner group must stay non-capturing, or its text would
  // shift the ids that `taskWebTargetOf` reads.
  const id = '([0-9a-fA-F]{8}(?:-[0-9a-fA-F]{4}){3}-[0-9a-fA-F]{12})'
  // Anchored at both ends, so "/api/forms/../spaces" can't pass as "/api/forms". The tail goes in
  // unescaped and therefore must hold no characters that are special in a pattern.
  return new RegExp(`^${WEB_BASE}${tail.replaceAll('{id}', id)}$`)
}
