/*
 * Checks when `listCalls` hands over the answer that `readCallsEarly` asked for, and when it asks
 * again. Each row changes one thing: the person, the workspace, the filters or the time that
 * passes. The two answers are told apart by identity.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import type { CallListAnswer, CallListQuery } from '../../../bridge/calls/call-list'
import { readScopeKey } from '../workspace/use-inbox-scope'
import { listCalls, readCallsEarly } from './early-calls'

const EARLY: CallListAnswer = { status: 'calls-off' }
const LATER: CallListAnswer = { status: 'signed-out' }
const HALL = { id: 'hall', name: 'Hall' }
const FIRST: CallListQuery = { tab: 'my', capture: null, month: null, tag: null, client: null, cursor: null }
const SCOPE = readScopeKey('maren', HALL.id)

afterEach(() => void vi.useRealTimers())

test.each([
  { who: 'the same person', scope: SCOPE, query: FIRST, answer: EARLY },
  { who: 'another person', scope: readScopeKey('ivo', HALL.id), query: FIRST, answer: LATER },
  { who: 'another workspace', scope: readScopeKey('maren', 'school'), query: FIRST, answer: LATER },
  { who: 'other calls', scope: SCOPE, query: { ...FIRST, tag: 'sales' }, answer: LATER },
  { who: 'a later visit', scope: SCOPE, query: FIRST, waitsMs: 60_000, answer: LATER },
])('the early answer for $who', async ({ scope, query, waitsMs = 0, answer }) => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  // The early request takes the first entry, so `listCalls` can return EARLY only by handing that
  // answer over. A fresh request gets LATER.
  const answers = [EARLY, LATER, LATER]
  const user = { id: 'maren', email: 'maren@example.com', name: null }
  fakeBridge({
    auth: { getState: async () => ({ status: 'signed-in', user }) },
    workspace: { getState: async () => ({ status: 'ready', chosen: HALL, options: [HALL] }) },
    calls: { list: async () => answers.shift() ?? LATER },
  })
  await readCallsEarly()
  // 60,000 ms is past the 10,000 ms after which the early answer is dropped, while 0 ms leaves it
  // waiting.
  vi.advanceTimersByTime(waitsMs)
  expect(await listCalls(scope, query)).toBe(answer)
  // This holds in the rows that don't match too, since `listCalls` clears the early answer even
  // when it doesn't use it.
  expect(await listCalls(SCOPE, FIRST)).toBe(LATER) // It is used once.
})
