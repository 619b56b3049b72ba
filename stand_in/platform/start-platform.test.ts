import { readFileSync } from 'node:fs'
import { request } from 'node:https'
import { buffer } from 'node:stream/consumers'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { LOCAL_PASSWORD, PEOPLE, type Person } from './company/people'
import type { Fault } from './faults'
import { type Platform, startPlatform } from './start-platform'

let platform: Platform
beforeEach(async () => {
  platform = await startPlatform()
})
afterEach(() => platform.stop())

/** Trusts the platform's own certificate and no other, as the app does. */
async function ask(address: string, headers: Record<string, string> = {}) {
  const ca = readFileSync(platform.env.NODE_EXTRA_CA_CERTS)
  const response = await new Promise<import('node:http').IncomingMessage>((resolve, reject) => {
    request(address, { ca, headers, agent: false }, resolve).on('error', reject).end()
  })
  const bytes = await buffer(response)
  const isJson = response.headers['content-type'] === 'application/json'
  return { status: response.statusCode, headers: response.headers, bytes, body: isJson && JSON.parse(String(bytes)) }
}

function askAs(person: Person, path: string) {
  return ask(platform.apiUrl + path, { authorization: `Bearer ${platform.tokens.issue(person, 'aal1')}` })
}

test('a person is told who they are, and their photo can be read in parts', async () => {
  const { body } = await askAs(PEOPLE.daniel, '/api/desktop/me')
  expect(body).toMatchObject({ name: 'Daniel Whitcombe', role: 'admin', timezone: 'Europe/London' })

  const whole = await ask(body.avatarUrl)
  expect(whole.headers['content-type']).toBe('image/png')
  const size = whole.bytes.length
  for (const { range, part } of [
    { range: 'bytes=8-15', part: whole.bytes.subarray(8, 16) },
    { range: `bytes=${size - 4}-`, part: whole.bytes.subarray(-4) },
    { range: 'bytes=-4', part: whole.bytes.subarray(-4) },
    { range: `bytes=0-${size * 2}`, part: whole.bytes },
  ])
    expect(await ask(body.avatarUrl, { range })).toMatchObject({ status: 206, bytes: part })
  expect(await ask(body.avatarUrl, { range: `bytes=${size}-` })).toMatchObject({ status: 416 })
})

test('only members get in, and only into a workspace that is open', async () => {
  const { tidewell, quietSchools, instruments } = platform.company.workspaces
  const asked = (person: Person, workspaceId?: string) =>
    askAs(person, `/api/desktop/me${workspaceId ? `?merchantId=${workspaceId}` : ''}`)

  expect(await ask(`${platform.apiUrl}/api/desktop/me`)).toMatchObject({ body: { error: 'unauthenticated' } })
  expect(await asked(PEOPLE.noor)).toMatchObject({ status: 401 }) // Her second factor is still to come.
  expect(await asked(PEOPLE.mateus)).toMatchObject({ body: { error: 'not_provisioned' } })
  expect(await asked(PEOPLE.maren)).toMatchObject({
    body: { error: 'workspace_required', workspaces: [{ id: tidewell.id }, { id: quietSchools.id }] },
  })
  expect(await asked(PEOPLE.maren, quietSchools.id)).toMatchObject({ body: { role: 'member' } })
  expect(await asked(PEOPLE.maren, instruments.id)).toMatchObject({ body: { error: 'workspace_archived' } })
  expect(await asked(PEOPLE.daniel, quietSchools.id)).toMatchObject({ status: 403, body: { error: 'forbidden' } })
})

test('a sign-in outlasts the platform it was made on', async () => {
  async function grant(kind: string, body: Record<string, string>) {
    const { backendUrl, stop } = await startPlatform({ plain: true })
    const headers = { 'content-type': 'application/json' }
    const address = `${backendUrl}/auth/v1/token?grant_type=${kind}`
    const reply = await fetch(address, { method: 'POST', headers, body: JSON.stringify(body) })
    const answer = await reply.json()
    await stop()
    return answer
  }
  const { refresh_token } = await grant('password', { email: PEOPLE.maren.email, password: LOCAL_PASSWORD })
  expect(await grant('refresh_token', { refresh_token })).toMatchObject({ user: { id: PEOPLE.maren.id } })
  expect(await grant('refresh_token', { refresh_token: 'invented' })).toMatchObject({ code: 'refresh_token_not_found' })
})

const busy = { kind: 'refuse', status: 503, code: 'busy', retryAfterSeconds: 7 } as const

test.each<{ name: string; fault: Fault; statuses: (number | undefined)[] }>([
  { name: 'for all, until cleared', fault: busy, statuses: [503, 503, 503] },
  { name: 'for the next two', fault: { ...busy, times: 2 }, statuses: [503, 503, 200] },
  { name: 'for one path', fault: { ...busy, path: '/api/' }, statuses: [503, 503, 503] },
  { name: 'for another path', fault: { ...busy, path: '/auth/' }, statuses: [200, 200, 200] },
])('a fault is met $name', async ({ fault, statuses }) => {
  platform.faults.add(fault)
  const met: unknown[] = []
  while (met.length < statuses.length) met.push((await askAs(PEOPLE.daniel, '/api/desktop/me')).status)
  expect(met).toEqual(statuses)

  platform.faults.clear()
  expect(await askAs(PEOPLE.daniel, '/api/desktop/me')).toMatchObject({ status: 200 })
})

test('trouble looks like the real thing', async () => {
  const meet = (fault: Fault) => {
    platform.faults.add({ ...fault, times: 1 })
    return askAs(PEOPLE.daniel, '/api/desktop/me')
  }
  expect(await meet(busy)).toMatchObject({ headers: { 'retry-after': '7' }, body: { error: 'busy' } })
  expect(await meet({ kind: 'nonsense' })).toMatchObject({ status: 200, body: false })
  await expect(meet({ kind: 'drop' })).rejects.toThrow('socket hang up')
  const askedAt = performance.now()
  expect(await meet({ kind: 'slow', ms: 150 })).toMatchObject({ status: 200 })
  expect(performance.now() - askedAt).toBeGreaterThan(145)

  const authorization = `Bearer ${platform.tokens.issue(PEOPLE.daniel, 'aal1')}`
  platform.tokens.expireAll()
  expect(await ask(`${platform.apiUrl}/api/desktop/me`, { authorization })).toMatchObject({ status: 401 })
})
