/*
 * Checks the question that is asked before blocked tasks are completed: how the tasks are sent in
 * batches, when the person is asked, and how the blockers are worded. The network is replaced by
 * one mock, respond.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { askAboutBlockers, blockedCompletionPrompt, normalizeBlockersPayload } from './blocked-completion'

/**
 * vi.mock is moved above the imports, so what its factory uses must be hoisted as well.
 */
const respond = vi.hoisted(() => vi.fn<(path: string, init: { body: string }) => Promise<Response>>())
vi.mock('../../runtime/relay/web-fetch', () => ({ webFetch: respond }))

const task = (id: string) => ({ id, status: 'open' })

// Vitest runs a function returned from beforeEach as cleanup, and a spy is a function, so void
// drops it.
beforeEach(() => void vi.spyOn(console, 'warn').mockImplementation(() => {}))
afterEach(() => vi.restoreAllMocks())

test('each blocker is named once, and a batch that fails blocks nothing', async () => {
  const late = { id: 'late', title: 'Late echo' }
  respond
    .mockResolvedValueOnce(Response.json({ t0: [late, { id: 7 }], t1: [late], t2: [] }))
    .mockResolvedValueOnce(Response.json({ error: 'gone' }, { status: 404 }))
  const confirm = vi.fn(async () => false)
  // 101 tasks make batches of 100 and 1. The second fails, so the two blocked tasks come from the
  // first.
  const tasks = Array.from({ length: 101 }, (_, at) => task(`t${at}`))
  expect(await askAboutBlockers(tasks, 120, confirm)).toBe(false)
  expect(respond.mock.calls.map(([, { body }]) => JSON.parse(body).issueIds.length)).toEqual([100, 1])
  expect(confirm).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ description: '2 of the 120 selected tasks are still waiting on “Late echo”.' }),
  )
})

test('without blockers nobody is asked', async () => {
  respond.mockResolvedValue(Response.json({}))
  const confirm = vi.fn(async () => false)
  expect(await askAboutBlockers([task('t')], 1, confirm)).toBe(true)
  expect(confirm).not.toHaveBeenCalled()
})

test.each([
  [['A'], 'This task is still waiting on “A”.'],
  [['A', 'B'], 'This task is still waiting on “A” and “B”.'],
  [['A', 'B', 'C', 'D', 'E'], 'This task is still waiting on “A”, “B”, “C” and 2 more.'],
])('%o are named', (blockerTitles, description) => {
  expect(blockedCompletionPrompt({ blockedCount: 1, totalCount: 1, blockerTitles }).description).toBe(description)
})

test.each([[null], [[]], [7]])('%o is no answer', (payload) => {
  expect(() => normalizeBlockersPayload(payload)).toThrow('unexpected blockers payload')
})
