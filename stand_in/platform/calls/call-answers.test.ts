import { expect, test } from 'vitest'
import { callListPage } from '../../../src/bridge/calls/call-list'
import { callPage } from '../../../src/bridge/calls/call-record'
import { createAccessTokens } from '../access-tokens'
import { createCompany } from '../company/create-company'
import { PEOPLE } from '../company/people'
import type { ProductRoute } from '../route'
import { callRoutes } from './call-routes'
import { createRecordingLinks } from './recording/recording-routes'

const NOON = Date.parse('2026-03-11T12:00:00Z')
const company = createCompany(NOON)
const backendUrl = 'https://127.0.0.1:1'
const routes = callRoutes({
  company,
  recordings: createRecordingLinks({ backendUrl, now: () => NOON, lifeMs: 1 }),
  tokens: createAccessTokens({ now: () => NOON }),
  now: () => NOON,
  backendUrl,
  apiUrl: 'https://127.0.0.1:2',
  callCopies: 1,
  transcriptLines: 0,
  notetaker: { pausing: 'stays' },
})

async function ask(path: string, { query = '', ...params }: Record<string, string> = {}) {
  const route = routes.find((candidate) => candidate.path === path) as ProductRoute
  const answer = await route.answer({
    params,
    query: new URLSearchParams(query),
    headers: {},
    bytes: Buffer.alloc(0),
    body: null,
    person: PEOPLE.maren,
    workspace: company.workspaces.tidewell,
    role: 'owner',
  })
  return JSON.parse(String(answer.body))
}

test('the app can read every call of the year, page by page', async () => {
  const seen = new Set<string>()
  let cursor: string | null = '0'
  while (cursor !== null) {
    const { result } = callListPage.parse(await ask('/api/desktop/calls', { query: `tab=team&cursor=${cursor}` }))
    for (const { id } of result.items) {
      seen.add(id)
      callPage.parse(await ask('/api/desktop/calls/:id', { id }))
    }
    cursor = result.nextCursor
  }
  expect(seen.size).toBeGreaterThan(300)
})
