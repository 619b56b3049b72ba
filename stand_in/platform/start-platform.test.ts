/*
 * Runs the platform on real local ports and checks what a client sees: profiles and photos,
 * workspace access, refresh tokens and faults. Each test gets a new platform from `beforeEach`, so
 * faults and expired tokens don't reach the next test. Requests mostly go through `getAs`, which
 * issues a new `aal1` token and hands over to `get`. The refresh test starts platforms of its own,
 * with plain HTTP and a clock that it can move.
 */
import { readFileSync } from 'node:fs'
import { request } from 'node:https'
import { buffer } from 'node:stream/consumers'
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest'
import { LOCAL_PASSWORD, PEOPLE, type Person } from './company/people'
import type { Fault } from './faults'
import { type Platform, startPlatform } from './start-platform'

let platform: Platform
beforeEach(async () => {
  platform = await startPlatform()
})
afterEach(() => platform.stop())

/** Trusts the platform's own certificate and no other, as the app does. */
async function get(address: string, headers: Record<string, string> = {}) {
  const ca = readFileSync(platform.env.NODE_EXTRA_CA_CERTS)
  const response = await new Promise<import('node:http').IncomingMessage>((resolve, reject) => {
    // `agent: false` gives each request its own connection, so one that a fault has cut isn't used
    // again.
    request(address, { ca, headers, agent: false }, resolve).on('error', reject).end()
  })
  const bytes = await buffer(response)
  // For anything but JSON, `body` is false; the test of the `nonsense` fault relies on that.
  const isJson = response.headers['content-type'] === 'application/json'
  return { status: response.statusCode, headers: response.headers, bytes, body: isJson && JSON.parse(String(bytes)) }
}

function getAs(person: Person, path: string) {
  return get(platform.apiUrl + path, { authorization: `Bearer ${platform.tokens.issue(person, 'aal1')}` })
}

test('a person gets their profile, and their photo supports range requests', async () => {
  const { body } = await getAs(PEOPLE.daniel, '/api/desktop/me')
  expect(body).toMatchObject({ name: 'Daniel Whitcombe', role: 'admin', timezone: 'Europe/London' })

  const whole = await get(body.avatarUrl)
  expect(whole.headers['content-type']).toBe('image/png')
  const size = whole.bytes.length
  // Both ends of a byte range are included, while `subarray` leaves out its end: 8-15 is
  // `subarray(8, 16)`. An end beyond the file is cut to its size.
  for (const { range, part } of [
    { range: 'bytes=8-15', part: whole.bytes.subarray(8, 16) },
    { range: `bytes=${size - 4}-`, part: whole.bytes.subarray(-4) },
    { range: 'bytes=-4', part: whole.bytes.subarray(-4) },
    { range: `bytes=0-${size * 2}`, part: whole.bytes },
  ])
    expect(await get(body.avatarUrl, { range })).toMatchObject({ status: 206, bytes: part })
  // The last byte is at `size - 1`, so this range starts just past the file and can't be
  // satisfied.
  expect(await get(body.avatarUrl, { range: `bytes=${size}-` })).toMatchObject({ status: 416 })
})

test('only members get in, and only into a workspace that is open', async () => {
  const { tidewell, quietSchools, instruments } = platform.company.workspaces
  const profileOf = (person: Person, workspaceId?: string) =>
    getAs(person, `/api/desktop/me${workspaceId ? `?merchantId=${workspaceId}` : ''}`)

  expect(await get(`${platform.apiUrl}/api/desktop/me`)).toMatchObject({ body: { error: 'unauthenticated' } })
  expect(await profileOf(PEOPLE.noor)).toMatchObject({ status: 401 }) // Her second factor is still to come.
  expect(await profileOf(PEOPLE.mateus)).toMatchObject({ body: { error: 'not_provisioned' } })
  // With two open workspaces to choose from, the request must name one; the answer lists them,
  // without the archived one.
  expect(await profileOf(PEOPLE.maren)).toMatchObject({
    body: { error: 'workspace_required', workspaces: [{ id: tidewell.id }, { id: quietSchools.id }] },
  })
  expect(await profileOf(PEOPLE.maren, quietSchools.id)).toMatchObject({ body: { role: 'member' } })
  expect(await profileOf(PEOPLE.maren, instruments.id)).toMatchObject({ body: { error: 'workspace_archived' } })
  expect(await profileOf(PEOPLE.daniel, quietSchools.id)).toMatchObject({ status: 403, body: { error: 'forbidden' } })
})

test('a refresh token survives a restart, and its first use as long as the next one is unused', async () => {
  // The platforms read this variable through `now`, so adding to it moves their clock without
  // waiting.
  let time = Date.now()
  let plain = await startPlatform({ plain: true, now: () => time })
  // Reads `plain` when the test ends, so it stops the second platform; the first is stopped below.
  onTestFinished(() => plain.stop())
  async function grant(kind: string, body: Record<string, string>) {
    const headers = { 'content-type': 'application/json' }
    const address = `${plain.backendUrl}/auth/v1/token?grant_type=${kind}`
    return (await fetch(address, { method: 'POST', headers, body: JSON.stringify(body) })).json()
  }
  const refresh = (refresh_token: string) => grant('refresh_token', { refresh_token })
  const first = await grant('password', { email: PEOPLE.maren.email, password: LOCAL_PASSWORD })
  await plain.stop()
  // A new platform with no memory of the first; the refresh token must carry all that is needed to
  // accept it.
  plain = await startPlatform({ plain: true, now: () => time })

  const second = await refresh(first.refresh_token)
  expect(second).toMatchObject({ user: { id: PEOPLE.maren.id }, expires_at: Math.floor(time / 1000) + 3600 })
  // Well past the 10 seconds of the reuse window, so the next repeat passes only because `second`
  // is still unused.
  time += 60_000
  expect(await refresh(first.refresh_token)).toMatchObject({ refresh_token: second.refresh_token })
  // Uses up the successor. From here on the first token is refused, as its first use lies 60
  // seconds back.
  await refresh(second.refresh_token)
  expect(await refresh(first.refresh_token)).toMatchObject({ code: 'refresh_token_already_used' })
  expect(await refresh('invented')).toMatchObject({ code: 'refresh_token_not_found' })
})

/**
 * `as const` keeps `kind` a literal, which the `Fault` type needs.
 */
const busy = { kind: 'refuse', status: 503, code: 'busy', retryAfterSeconds: 7 } as const

test.each<{ name: string; fault: Fault; statuses: (number | undefined)[] }>([
  { name: 'for all, until cleared', fault: busy, statuses: [503, 503, 503] },
  { name: 'for the next two', fault: { ...busy, times: 2 }, statuses: [503, 503, 200] },
  { name: 'for one path', fault: { ...busy, path: '/api/' }, statuses: [503, 503, 503] },
  { name: 'for another path', fault: { ...busy, path: '/auth/' }, statuses: [200, 200, 200] },
])('a fault applies $name', async ({ fault, statuses }) => {
  platform.faults.add(fault)
  const received: unknown[] = []
  // One request after another, because a fault with `times: 2` must hit the first two and spare
  // the third.
  while (received.length < statuses.length) received.push((await getAs(PEOPLE.daniel, '/api/desktop/me')).status)
  expect(received).toEqual(statuses)

  platform.faults.clear()
  expect(await getAs(PEOPLE.daniel, '/api/desktop/me')).toMatchObject({ status: 200 })
})

test('each kind of fault looks like the real failure', async () => {
  const withFault = (fault: Fault) => {
    // With `times: 1` each fault is spent on the one request that follows, so the cases don't mix.
    platform.faults.add({ ...fault, times: 1 })
    return getAs(PEOPLE.daniel, '/api/desktop/me')
  }
  expect(await withFault(busy)).toMatchObject({ headers: { 'retry-after': '7' }, body: { error: 'busy' } })
  // The status alone looks like success; only the content type shows that the API didn't answer.
  expect(await withFault({ kind: 'nonsense' })).toMatchObject({ status: 200, body: false })
  await expect(withFault({ kind: 'drop' })).rejects.toThrow('socket hang up')
  const startedAt = performance.now()
  expect(await withFault({ kind: 'slow', ms: 150 })).toMatchObject({ status: 200 })
  // Leaves 5 ms of slack below the 150, since timer and clock needn't agree exactly.
  expect(performance.now() - startedAt).toBeGreaterThan(145)

  // Issued before `expireAll` and sent through `get`, because `getAs` would issue a new token
  // afterwards.
  const authorization = `Bearer ${platform.tokens.issue(PEOPLE.daniel, 'aal1')}`
  platform.tokens.expireAll()
  expect(await get(`${platform.apiUrl}/api/desktop/me`, { authorization })).toMatchObject({ status: 401 })
})
