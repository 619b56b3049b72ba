/*
 * Checks what the app reads about calls against a running platform. The first test follows the
 * cursor through the team's list and parses each page with the app's schemas, then parses the page
 * of every call in the store, built directly with callPageOf. The second adds a call and compares
 * what the list answers before and after. Each test starts a platform of its own and has it
 * stopped at the end.
 */
import { expect, onTestFinished, test } from 'vitest'
import { callListPage } from '../../../src/bridge/calls/call-list'
import { callPage } from '../../../src/bridge/calls/call-record'
import { PEOPLE } from '../company/people'
import { requestAs } from '../request-as'
import { startPlatform } from '../start-platform'
import { callPageOf } from './call-answers'
import { callStore } from './call-store'

test("every list page and every call passes the app's schemas", async () => {
  const platform = await startPlatform({ plain: true, now: () => Date.parse('2026-03-11T12:00:00Z') })
  onTestFinished(platform.stop)
  // The schemas accept only https addresses, and this platform speaks plain HTTP.
  const asHttps = (value: unknown) => JSON.parse(JSON.stringify(value).replaceAll('http://', 'https://'))
  // Another platform may leave out of a list what would be null.
  const withoutNulls = (sent: unknown) => JSON.parse(JSON.stringify(sent, (_, value) => value ?? undefined))

  // Ids are collected in a Set, so a call that came up on two pages would count once towards the
  // total.
  const seen = new Set<string>()
  let cursor: string | null = '0'
  while (cursor !== null) {
    const path: string = `/api/desktop/calls?tab=team&cursor=${cursor}`
    const page = asHttps(await requestAs(platform, PEOPLE.maren, 'GET', path))
    const { result } = callListPage.parse(withoutNulls(page))
    for (const { id } of result.items) seen.add(id)
    cursor = result.nextCursor
  }
  expect(seen.size).toBeGreaterThan(300)
  for (const call of callStore(platform).all()) {
    callPage.parse(asHttps({ ...callPageOf(call, PEOPLE.maren, platform), callTags: null })) // The route adds the tags.
  }
})

test('a new call pushes none out of the later pages', async () => {
  const platform = await startPlatform({ plain: true })
  onTestFinished(platform.stop)
  const read = async (more = '') => {
    const page = await requestAs(platform, PEOPLE.maren, 'GET', `/api/desktop/calls?tab=team${more}`)
    return callListPage.parse(page).result
  }
  const { nextCursor } = await read()
  const later = await read(`&cursor=${nextCursor}`)
  const store = callStore(platform)
  // The new call is a copy of the first one under another id, so it has the same start. An empty
  // store fails the test here instead of adding half a call.
  store.add({ ...(store.all()[0] ?? expect.unreachable()), id: 'new' })
  expect((await read()).nextCursor).not.toBe(nextCursor) // The app reads its later pages again.
  expect((await read(`&cursor=${nextCursor}`)).items).toEqual(later.items)
})
