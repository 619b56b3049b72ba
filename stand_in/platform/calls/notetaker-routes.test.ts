import { expect, test } from 'vitest'
import { createCompany } from '../company/create-company'
import { PEOPLE, type Person } from '../company/people'
import type { ProductRoute } from '../route'
import { createCallStore } from './call-store'
import { type NotetakerOptions, notetakerRoutes } from './notetaker-routes'

const SECOND_MS = 1000

function openMeeting() {
  let now = Date.parse('2026-03-11T12:00:00Z')
  const company = createCompany(now)
  const notetaker: NotetakerOptions = { pausing: 'stays' }
  const book = createCallStore(company, () => now, 1)
  const routes = notetakerRoutes(book, { now: () => now, notetaker })
  const id = book.all().find(({ live }) => live === 'recording')?.id ?? ''

  async function ask(action: string, { person = PEOPLE.maren, body = null, query = '' }: Asking = {}) {
    const route = routes.find(({ path }) => path.endsWith(`/${action}`)) as ProductRoute
    const answer = await route.answer({
      params: { id },
      query: new URLSearchParams(query),
      headers: {},
      bytes: Buffer.alloc(0),
      body,
      person,
      workspace: company.workspaces.tidewell,
      role: 'member',
    })
    return JSON.parse(String(answer.body))
  }
  const pass = (seconds: number) => {
    now += seconds * SECOND_MS
  }
  return { ask, notetaker, pass, call: () => book.find(id) }
}
type Asking = { person?: Person; body?: unknown; query?: string }

test('the notetaker hears nothing of a pause, and only those it records can silence it', async () => {
  const { ask, pass } = openMeeting()
  const { lines, ...before } = await ask('live')
  expect(before).toMatchObject({ state: 'recording', pausable: true, stoppable: true })
  const last = lines.at(-1).order

  expect(await ask('pause-recording', { person: PEOPLE.daniel })).toEqual({ error: 'not_recorded_member' })
  const { pauseStartedAt } = await ask('pause-recording')
  pass(60)
  expect(await ask('live', { query: `after=${last}` })).toMatchObject({ state: 'paused', pauseStartedAt, lines: [] })
  expect(await ask('resume-recording', { body: { pauseStartedAt: new Date(pauseStartedAt).toISOString() } })).toEqual({
    error: 'not_paused',
  })
  expect(await ask('resume-recording', { body: { pauseStartedAt } })).toEqual({ status: 'recording' })
  pass(30)
  const heard = await ask('live', { query: `after=${last}` })
  expect(heard.lines[0].order).toBeGreaterThan(last + 4)
})

test('a stopped recording becomes a call like any other', async () => {
  const { ask, pass, call } = openMeeting()
  expect(await ask('stop-recording')).toEqual({ status: 'stopped' })
  expect(await ask('stop-recording')).toEqual({ error: 'stopping' })
  pass(10)
  expect(await ask('stop-recording')).toEqual({ error: 'already_ended' })
  expect(await ask('live')).toMatchObject({ state: 'processing' })
  pass(20)
  expect(await ask('live')).toMatchObject({ state: 'finished' })
  expect(call()).toMatchObject({ live: null, notes: 'succeeded' })
})

test.each([
  { pausing: 'leaves', told: { status: 'left_for_pause' }, seen: { state: 'processing', leftForPause: true } },
  { pausing: 'unconfirmed', told: { error: 'pause_unconfirmed' }, seen: { state: 'failed' } },
] as const)('a notetaker that $pausing', async ({ pausing, told, seen }) => {
  const { ask, notetaker } = openMeeting()
  notetaker.pausing = pausing
  expect(await ask('pause-recording')).toEqual(told)
  expect(await ask('live')).toMatchObject(seen)
})
