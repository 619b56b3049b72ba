/**
 * Builds the arrays under which answers are cached, and checks that a key belongs to a given
 * workspace. The builders all go through one function, which puts "ws" and the workspace id ahead
 * of the parts that name the data. The check relies on that order, since it reads the first two
 * places only. Because the query library matches keys by their leading parts, a shorter key
 * reaches every longer one that begins with it.
 */
type KeyPart = string | null

/** "ws", the workspace, then what names the data. */
export type WorkspaceKey = readonly ['ws', string, ...KeyPart[]]

/**
 * Every key of the cache. A group key (`all`, `one` of the files, `searches`, `boardBoundAll`) is a prefix of its members' keys:
 * it invalidates, lists or trims them, and can't be read.
 */
export const queryKeys = {
  documents: {
    all: (workspaceId: string) => key(workspaceId, 'documents'),
    detail: (workspaceId: string, documentId: string) => key(workspaceId, 'documents', documentId),
  },
  documentFiles: {
    all: (workspaceId: string) => key(workspaceId, 'document-files'),
    // Leaves out the version, so it covers each cached version of one file: "d" takes in both "d",
    // "v1" and "d", "v2".
    one: (workspaceId: string, documentId: string) => key(workspaceId, 'document-files', documentId),
    source: (workspaceId: string, documentId: string, version: KeyPart) =>
      key(workspaceId, 'document-files', documentId, version),
  },
  pageLinks: {
    searches: (workspaceId: string) => key(workspaceId, 'page-links', 'search'),
    search: (workspaceId: string, currentPage: KeyPart, query: string) =>
      key(workspaceId, 'page-links', 'search', currentPage, query),
    names: (workspaceId: string, batch: string) => key(workspaceId, 'page-links', 'names', batch),
  },
  team: {
    roster: (workspaceId: string) => key(workspaceId, 'team', 'roster'),
  },
  briefs: {
    revisions: (workspaceId: string, placeKind: string, placeId: string) =>
      key(workspaceId, 'briefs', 'revisions', placeKind, placeId),
    // "revision" and "revisions" are different parts, and matching compares whole parts, so
    // invalidating a list of revisions leaves the single ones alone. A null id is replaced by a
    // string here, while other nullable parts stay null in their keys.
    revision: (workspaceId: string, placeKind: string, placeId: string, revisionId: KeyPart) =>
      key(workspaceId, 'briefs', 'revision', placeKind, placeId, revisionId ?? ''),
  },
  runs: {
    steps: (workspaceId: string, runId: string) => key(workspaceId, 'runs', 'steps', runId),
  },
  tasks: {
    one: (workspaceId: string, taskId: string) => key(workspaceId, 'tasks', taskId),
  },
  forms: {
    locations: (workspaceId: string) => key(workspaceId, 'forms', 'locations'),
  },
  dashboard: {
    board: (workspaceId: string, dashboardId: string) => key(workspaceId, 'dashboard', 'board', dashboardId),
    boardBoundAll: (workspaceId: string, dashboardId: string) => key(workspaceId, 'dashboard', 'bound', dashboardId),
    // The first four parts must stay the same as in boardBoundAll, or invalidating a whole board
    // would miss its parts.
    boardBound: (workspaceId: string, dashboardId: string, specBody: KeyPart, controlValues: KeyPart, part: KeyPart) =>
      key(workspaceId, 'dashboard', 'bound', dashboardId, specBody, controlValues, part),
  },
  cockpit: {
    rolePerformance: (workspaceId: string, facing: KeyPart) => key(workspaceId, 'cockpit', 'role-performance', facing),
    peopleReview: (workspaceId: string, facing: KeyPart, month: KeyPart) =>
      key(workspaceId, 'cockpit', 'people-review', facing, month),
  },
}

/** Throws unless the key belongs to the mounted workspace. Every access to the cache passes here. */
export function assertKeyInWorkspace(queryKey: unknown, workspaceId: string): void {
  // The parameter is unknown because callers can hand over arrays that were built by hand.
  // Something like "team", "north" stops here, before its second place is taken for a workspace.
  if (!Array.isArray(queryKey) || queryKey[0] !== 'ws' || typeof queryKey[1] !== 'string') {
    throw new Error('Not a cache key from queryKeys — build every key with queryKeys in src/lib/query/keys (VEM-8729)')
  }
  if (queryKey[1] !== workspaceId) {
    throw new Error(
      `Cache key belongs to another workspace ("${queryKey[1]}", mounted: "${workspaceId}") — build keys with queryKeys and useWorkspaceId() (VEM-8729)`,
    )
  }
}

function key(workspaceId: string, ...parts: KeyPart[]): WorkspaceKey {
  // Runs when the key is built, so a missing id fails before a query or a cache access can use it.
  if (typeof workspaceId !== 'string' || workspaceId === '') {
    throw new Error('queryKeys: a workspace id is required — every cache key is fenced to one workspace (VEM-8729)')
  }
  return ['ws', workspaceId, ...parts]
}
