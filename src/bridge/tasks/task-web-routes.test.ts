/*
 * Checks which requests of the embedded task pages get a target on the product API and which get
 * null. Each table row is one string, "METHOD address", that the test splits at the blank and
 * hands to `taskWebTargetOf`. The accepted rows also pin the rewritten path and the query, the
 * refused rows expect null, and a last test covers the length limit.
 */
import { expect, test } from 'vitest'
import { taskWebTargetOf } from './task-web-routes'

const SPACE = '0f3a9c1e-7b2d-4a58-b6c0-e9f1a2d3c4b5'
const LIST = '1a3a9c1e-7b2d-4a58-b6c0-e9f1a2d3c4b5'
/**
 * The path puts ids in lower case while the query keeps its values as written. Rows that send this
 * form show both: the card's id comes back as `LIST`, the `listId` of the runs as `UPPER`.
 */
const UPPER = LIST.toUpperCase()
const VIEW = '/api/views/workload'
const RUNS = `/api/task-automations/${LIST}/runs`

// A row holds the request, the route's name, the path after "/api/desktop/tasks" and the query.
// "/projects" turning into "/lists" shows a route whose two paths differ.
test.each([
  ['GET /api/forms', 'forms-list', '/forms', {}],
  [
    `PATCH /api/spaces/${SPACE}/overview/cards/${UPPER}`,
    'space-card-change',
    `/spaces/${SPACE}/overview/cards/${LIST}`,
    {},
  ],
  [`PATCH /api/issues/${LIST}`, 'task-change', `/${LIST}`, {}],
  ['POST /api/projects', 'list-create', '/lists', {}],
  [`POST /api/lists/${LIST}/tasks`, 'list-task-create', `/lists/${LIST}/tasks-wire`, {}],
  [
    `GET /api/task-automations/runs?limit=100&listId=${UPPER}`,
    'automation-location-runs',
    '/task-automations/runs',
    { listId: UPPER, limit: '100' },
  ],
  [`GET ${RUNS}`, 'automation-runs', `/task-automations/${LIST}/runs`, {}],
  [
    `GET ${VIEW}?spaceId=${SPACE}&weekStart=2026-03-02`,
    'workload-view',
    '/views/workload',
    { spaceId: SPACE, weekStart: '2026-03-02' },
  ],
])('%s is the route %s', (line, route, path, query) => {
  const [method = '', address = ''] = line.split(' ')
  expect(taskWebTargetOf(method, address)).toEqual({ route, method, path: `/api/desktop/tasks${path}`, query })
})

// Besides unknown routes, these cover known routes with a wrong query: a repeated key, two places
// where one is due, a limit of 101, and `weekStart` on a view that doesn't take it.
test.each([
  'PUT /api/forms',
  'GET /api/forms?all=1',
  'GET https://elsewhere.test/api/forms',
  'GET /api/forms/../spaces',
  `GET /api/spaces/${SPACE}/views/`,
  `GET /api/spaces/${SPACE}%2Fviews/views`,
  `PATCH /api/issues/${LIST}/../../projects`,
  'GET /api/task-automations',
  `GET /api/task-automations?listId=${LIST}&spaceId=${SPACE}`,
  `GET /api/task-automations?listId=${LIST}&listId=${LIST}`,
  `GET ${RUNS}?limit=101`,
  `GET ${RUNS}?outcome=Lost`,
  `GET ${VIEW}?listId=${LIST}`,
  `GET ${VIEW}?spaceId=${SPACE}&listId=${LIST}&folderId=${LIST}`,
  `GET ${VIEW}?spaceId=${SPACE}&weekStart=soon`,
  `GET /api/views/table?spaceId=${SPACE}&weekStart=2026-03-02`,
])('%s leaves the app nowhere', (line) => {
  const [method = '', address = ''] = line.split(' ')
  expect(taskWebTargetOf(method, address)).toBeNull()
})

test('an address has at most 2048 characters', () => {
  const address = `${RUNS}?cursor=`
  const long = address + 'a'.repeat(2049 - address.length)
  expect(taskWebTargetOf('GET', long)).toBeNull()
  // 63 characters of path, the "?" and 1984 ampersands make exactly 2048. Empty pieces between
  // ampersands yield no parameters, so the query counts as empty and the route accepts it.
  const padded = `${RUNS}?${'&'.repeat(2048 - RUNS.length - 1)}`
  expect([padded.length, taskWebTargetOf('GET', padded)?.route]).toEqual([2048, 'automation-runs'])
})
